/*
 * Draws the form of one question and hosts the older panel for its answers. `_load` keeps the
 * question in `itemProps` and passes it to the panel, if there is one. An edit in the sections
 * goes through `handleEdit`, which makes a new question from the old, loads it and tells the owner
 * by an event. Another type is only reported to the owner and leaves `itemProps` as it is.
 */
import type { ReactNode } from 'react'
import { ViewSlot } from '#ui-kit/legacy/core/ViewSlot.tsx'
import { ASSESSMENT_CONSTANTS } from '../../model/ASSESSMENT_CONSTANTS.ts'
import type { Question } from '../../model/Question.ts'
import { isOlderPanel, QuestionEditorRegistry } from '../answers/QuestionEditorRegistry.ts'
import { QuestionFormBase } from '../detail/QuestionFormBase.tsx'
import { QuestionSections } from '../detail/QuestionSections.tsx'
import { sharedTexts, typeName } from '../texts.ts'
import { BuilderPropertyPanel } from './BuilderPropertyPanel.ts'
import { bankPickers } from './bankPickers.tsx'
import type { LegacyQuestionPanel } from './LegacyQuestionPanel.tsx'

/** The form of a question whose answers have an older panel. Only here can a question get another type. */
export class ItemDetailView extends BuilderPropertyPanel<Question> {
  /** Replaced by every change. */
  declare itemProps?: Question
  /**
   * Unset until the slot has mounted, so a question can be loaded before there is a panel.
   */
  declare currentActivity?: LegacyQuestionPanel

  override get EVENTS() {
    return { ...super.EVENTS, ACTIVITY_TYPE_CHANGE: 'activity-type:changed' }
  }

  override get elementCls(): string {
    return ''
  }

  override _load(question: Question): void {
    this.itemProps = question
    // Without this the panel would go on with the question as it was before the change.
    this.currentActivity?.load(question)
  }

  override _tplContent(): ReactNode {
    const { itemProps: item } = this
    const TypePicker = bankPickers['ov-activity-type-combobox']
    return (
      item && (
        <QuestionFormBase
          title={this.lang.assessment.builder.forms.questionProperties.headerTxt}
          aside={
            <TypePicker
              aria-label={sharedTexts().questionTypeLbl}
              placeholder={typeName(item.activityType?.id)}
              disabled={item.isProtected}
              value=""
              onChange={(id) => this._onActivityTypeChanged(String(id))}
            />
          }
        >
          <QuestionSections item={item} onEdit={this.proxy(this.handleEdit)}>
            <ViewSlot onMount={this.proxy(this._loadActivity)} />
          </QuestionSections>
        </QuestionFormBase>
      )
    )
  }

  /** Every type that is offered has a newer editor, so the owner takes over. */
  private _onActivityTypeChanged(id: string): void {
    const data = { id, activityName: typeName(id), activityType: ASSESSMENT_CONSTANTS.ACTIVITY_TYPE_MAPS[id] }
    this.trigger(this.EVENTS.ACTIVITY_TYPE_CHANGE, { src: this, data })
  }

  private _loadActivity(container: HTMLElement): () => void {
    const Panel = QuestionEditorRegistry.fromTypeId(this.itemProps?.activityType?.id)
    // A type without a panel, or with a newer editor, leaves the slot empty. The slot still gets a
    // function to call when it goes.
    if (!Panel || !isOlderPanel(Panel) || !this.itemProps) return () => {}
    const panel = new Panel()
    this.currentActivity = panel
    this.bubble(panel.EVENTS.PROMPT, panel)
    // Loaded before it is rendered, so that its first drawing has the question.
    panel.load(this.itemProps)
    void panel.render(container)
    return () => panel.destroy()
  }

  private handleEdit(change: (question: Question) => Question): void {
    if (!this.itemProps) return
    // Comes before the event, so that a listener that reads `itemProps` finds the changed
    // question.
    this._load(change(this.itemProps))
    this.trigger(this.EVENTS.ITEM_CHANGED)
  }
}
