import './quick-add.css'
import type { KeyboardEvent, ReactNode } from 'react'
import { PanelFrame } from '#drive/PanelFrame.tsx'
import { clearNotices, showNotice } from '#foundation/notices/showNotice.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { mapOptions, optionsOf } from '#question-types/rules/options.ts'
import { toHtml } from '#question-types/rules/plainText.ts'
import { Field } from '#ui-kit/elements/form/Field.tsx'
import { PromptablePanel } from '#ui-kit/legacy/windows/PromptablePanel.tsx'
import type { Question } from '../../model/Question.ts'
import type { CopyTarget } from '../../services/ActivityController.ts'
import { AssessmentPropertiesService } from '../services/AssessmentPropertiesService.ts'
import { QuickAddParser } from './QuickAddParser.ts'

/** Stores a multiple-choice question that is typed as plain text, and stays open for the next. */
export class QuickAddPanel extends PromptablePanel {
  declare title: string
  declare assessmentSectionId?: string
  declare text: string
  declare previousKey?: string
  declare isAdding?: boolean

  override get EVENTS() {
    return { ...super.EVENTS, SAVE: 'saved:item' }
  }

  /** Where the questions go. */
  get target(): CopyTarget | undefined {
    const { assessmentSectionId } = this
    return assessmentSectionId ? { assessmentSectionId } : undefined
  }

  override init(options: object): void {
    super.init({ title: this.texts.headerTxt, text: '', ...options })
  }

  override isDirty(): boolean {
    return this.text.trim() !== ''
  }

  /** The second Enter in a row adds the question. */
  _checkQuestion(event: KeyboardEvent): void {
    if (event.nativeEvent.isComposing) return
    const isTwice = event.key === 'Enter' && this.previousKey === 'Enter'
    this.previousKey = event.key
    if (!isTwice || !this.isDirty()) return
    event.preventDefault()
    void this._addActivity(this.text.trim())
  }

  async _addActivity(text: string): Promise<void> {
    if (this.isAdding) return
    const { saved, error: failed } = this.lang.assessment.builder.toasters.quickAdd
    const refuse = () => showNotice({ type: 'error', text: failed, timeout: 5000 })
    const { target } = this
    const question = QuickAddParser.parseActivity(text)
    clearNotices()
    if (!target || !question?.instructions || optionsOf(question).length < 2) return void refuse()
    this.isAdding = true
    try {
      const data = await AssessmentPropertiesService.saveProperties({ ...toRichText(question), ...target })
      this.text = ''
      this.trigger(this.EVENTS.SAVE, { target: this, data })
      showNotice({ type: 'success', text: saved, timeout: 1000 })
      this.element?.querySelector('textarea')?.focus()
    } catch (error) {
      ErrorLog.warn('QuickAddPanel -> _addActivity', error)
      refuse()
    } finally {
      this.isAdding = false
    }
  }

  override _tplContent(): ReactNode {
    const { quickAdd, actions } = this.lang.bank
    return (
      <PanelFrame
        title={this.title}
        focusesField
        submitText={actions.save}
        canSubmit={this.isDirty()}
        isBusy={this.isAdding}
        cancelText={this.lang.assessment.close}
        onSubmit={() => this._addActivity(this.text.trim())}
        onCancel={() => this.cancelItemClick()}
      >
        <Field label={quickAdd.label}>
          {({ id }) => (
            <textarea
              id={id}
              className="form-control"
              dir="auto"
              rows={8}
              placeholder={this.texts.textAreaPlaceholder}
              readOnly={this.isAdding}
              value={this.text}
              onChange={({ target }) => this.set('text', target.value)}
              onKeyDown={this.proxy(this._checkQuestion)}
            />
          )}
        </Field>
        <p className="help-block">{quickAdd.hint}</p>
        <figure className="ov-quick-add__example">
          <figcaption>{quickAdd.exampleLbl}</figcaption>
          <pre>
            <div dir="auto">{quickAdd.example}</div>
            <div dir="ltr">{'1. 12\n*2. 13\n3. 15'}</div>
          </pre>
        </figure>
      </PanelFrame>
    )
  }

  private get texts() {
    return this.lang.assessment.builder.forms.questionProperties.quickAdd
  }
}

function toRichText(question: Question): Question {
  const paragraph = (text = '') => text.trim() && `<p>${toHtml(text.trim())}</p>`
  const escaped = mapOptions(question, ({ optionText }) => ({ optionText: paragraph(optionText) }))
  return { ...escaped, instructions: paragraph(question.instructions) }
}
