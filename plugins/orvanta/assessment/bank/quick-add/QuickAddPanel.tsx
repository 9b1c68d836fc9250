/*
 * Turns typed text into a question, saves it and reports it through SAVE. The submit button and
 * the double Enter both lead to _addActivity, which takes the first question out of text, sends it
 * with target, and puts it back if the save fails. So text holds what has not been sent, adding
 * counts the saves under way, and isDirty looks at both. A subclass changes the destination by
 * overriding target.
 */
import './quick-add.css'
import type { KeyboardEvent, ReactNode } from 'react'
import { PanelFrame } from '#drive/PanelFrame.tsx'
import { clearNotices, showError, showNotice } from '#foundation/notices/showNotice.ts'
import { mapOptions, optionsOf } from '#question-types/rules/options.ts'
import { toHtml } from '#question-types/rules/plainText.ts'
import { Field } from '#ui-kit/elements/form/Field.tsx'
import { PromptablePanel } from '#ui-kit/legacy/windows/PromptablePanel.tsx'
import type { Question } from '../../model/Question.ts'
import { withoutTempIds } from '../../questions/withoutTempIds.ts'
import type { CopyTarget } from '../../services/ActivityController.ts'
import { AssessmentController } from '../../services/AssessmentController.ts'
import { showFailure } from '../../views/showFailure.ts'
import { QuickAddParser } from './QuickAddParser.ts'

/** Stores a multiple-choice question that is typed as plain text, and stays open for the next. */
export class QuickAddPanel extends PromptablePanel {
  /**
   * With declare, these lines give types and create no fields, so values set by the base class are
   * not reset to undefined.
   */
  declare title: string
  declare assessmentSectionId?: string
  declare text: string
  declare previousKey?: string
  /** How many questions are on their way. */
  declare adding?: number

  override get EVENTS() {
    return { ...super.EVENTS, SAVE: 'saved:item' }
  }

  /** Where the questions go. */
  get target(): CopyTarget | undefined {
    // Without a section there is no target, and _addActivity then refuses the text before anything
    // is sent.
    const { assessmentSectionId } = this
    return assessmentSectionId ? { assessmentSectionId } : undefined
  }

  override init(options: object): void {
    // The options come last, so a caller's title or text wins over these defaults. The empty
    // string gives isDirty something to trim.
    super.init({ title: this.texts.headerTxt, text: '', ...options })
  }

  override isDirty(): boolean {
    // During a save the question is no longer in text but may still come back, so an empty field
    // alone does not mean that nothing can be lost.
    return this.text.trim() !== '' || Boolean(this.adding)
  }

  protected override get draftSubject(): string {
    // Uses the values of target, whatever its key, so it serves subclasses too: { activityBankId:
    // 'b1' } gives 'questions for b1'.
    return `questions for ${Object.values(this.target ?? {}).join()}`
  }

  protected override get draft(): string {
    return this.text
  }

  protected override takeDraft(text: string): void {
    this.text = text
  }

  /** The second Enter in a row adds the question. */
  _checkQuestion(event: KeyboardEvent): void {
    // Enter, 'a', Enter adds nothing, because the previous key is then 'a'. A third Enter in a row
    // counts again, and adds the next question if text is left.
    const isTwice = event.key === 'Enter' && this.previousKey === 'Enter'
    this.previousKey = event.key
    if (!isTwice || !this.text.trim()) return
    // Comes after the checks, so a single Enter still breaks the line, while the second leaves no
    // line break in the field.
    event.preventDefault()
    void this._addActivity(this.text.trim())
  }

  /** Takes the question out of the field at once, so that the next one can be typed meanwhile. */
  async _addActivity(text: string): Promise<void> {
    const { saved, savedWithRest, error: refused } = this.lang.assessment.builder.toasters.quickAdd
    const { target } = this
    const { question, unread = '' } = QuickAddParser.parseActivity(text) ?? {}
    clearNotices()
    // Refuses before text is changed, so what could not be read stays in the field for correction.
    if (!target || !question?.instructions || optionsOf(question).length < 2) {
      return void showError(refused, 5000)
    }
    // Must run before the first await; later it would overwrite what has been typed meanwhile. Of
    // three questions, the second and third stay here.
    this.text = unread
    // A count and not a flag, since a second question can be sent before the first has returned.
    this.adding = (this.adding ?? 0) + 1
    this.element?.querySelector('textarea')?.focus()
    try {
      // The target is spread last, so it wins over a field of the same name in the question.
      const sent = withoutTempIds({ ...toRichText(question), ...target })
      const { data } = await AssessmentController.saveActivity(sent)
      this.trigger(this.EVENTS.SAVE, { target: this, data })
      showNotice({ type: 'success', text: unread ? savedWithRest : saved, timeout: unread ? 5000 : 1000 })
    } catch (error) {
      // Relies on unread being the end of text: of 50 characters with 20 unread, the first 30 are
      // taken, less any blanks at their end.
      const taken = text.slice(0, text.length - unread.length).trimEnd()
      // The failed question goes before the rest and any new typing, which keeps the order; an
      // empty field gets it without an extra line break.
      this.text = this.text.trim() ? `${taken}\n${this.text}` : taken
      showFailure('QuickAddPanel -> _addActivity', error)
    } finally {
      this.adding -= 1
    }
  }

  override _tplContent(): ReactNode {
    const { quickAdd, actions } = this.lang.bank
    return (
      <PanelFrame
        title={this.title}
        focusesField
        submitText={actions.save}
        canSubmit={this.text.trim() !== ''}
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
  // Blank text stays '' and does not become an empty paragraph, while ' one ' becomes
  // '<p>one</p>'.
  const paragraph = (text = '') => text.trim() && `<p>${toHtml(text.trim())}</p>`
  const escaped = mapOptions(question, ({ optionText }) => ({ optionText: paragraph(optionText) }))
  return { ...escaped, instructions: paragraph(question.instructions) }
}
