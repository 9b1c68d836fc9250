/*
 * Holds the small parts that builders put together: the question's text and picture, fault
 * messages, feedback, and the buttons that add and delete. They keep no state. Values come in as
 * props, and each edit leaves through a callback, in `QuestionArea` as a whole new question.
 */
import './builder.css'
import { QuestionInstructions } from '#assessment/views/QuestionInstructions.tsx'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import type { Fault, FaultCode } from '../../rules/Fault.ts'
import { textContent, toHtml } from '../../rules/plainText.ts'
import type { BuilderProps } from '../parts.ts'

/** The text and the picture of the open question. */
export function QuestionArea({
  questionData,
  faults,
  isLocalApp,
  onChange,
  allowAttachments,
}: BuilderProps & { allowAttachments?: boolean }) {
  // Called without an address it clears the picture. The other metadata is spread first, so it
  // survives either way.
  const handlePicture = (resourceUrl?: string) =>
    onChange({ ...questionData, metadata: { ...questionData.metadata, resourceUrl } })
  return (
    <div className="question-container ovab-field">
      <QuestionInstructions
        questionData={questionData}
        readOnly={questionData.isProtected}
        isLocalApp={isLocalApp}
        allowAttachments={allowAttachments}
        onInstructionsChange={(instructions) => onChange({ ...questionData, instructions })}
        onResourceAttached={({ url }) => handlePicture(url)}
        onResourceRemoved={() => handlePicture()}
      />
      <FaultNote faults={faults} codes={['noText']} />
    </div>
  )
}

interface FaultNoteProps extends Pick<Fault, 'row' | 'option'> {
  faults: readonly Fault[]
  codes: readonly FaultCode[]
  /** In place of the fault's usual message. */
  text?: string
}

/** The message of the first of these faults at this very place. */
export function FaultNote({ faults, codes, row, option, text }: FaultNoteProps) {
  // Row and option must match exactly, also when they are left out. The note under the question's
  // text passes neither, so a `noText` fault of row 0 shows only at the note with row 0. Where
  // several faults fit, their order in `faults` decides, not the order of `codes`.
  const fault = faults.find((each) => codes.includes(each.code) && each.row === row && each.option === option)
  if (!fault) return null
  return (
    <p className="help-block error" role="alert">
      {text ?? lang.assessmentQuestion.faults[fault.code]}
    </p>
  )
}

interface FeedbackFieldProps {
  /** What the feedback is for; without it, the whole question. */
  name?: string
  /** Rich text, as students read it. */
  value?: string
  placeholder?: string
  readOnly?: boolean
  onChange: (feedback: string) => void
}

/**
 * The value is rich text but the input holds a plain string. `textContent` turns it to text for
 * display, and `toHtml` turns the typed string back on every change, so callers only ever receive
 * HTML.
 */
export function FeedbackField({
  name,
  value = '',
  placeholder = lang.assessmentAnswerOption.feedback,
  readOnly,
  onChange,
}: FeedbackFieldProps) {
  // With a name the label says whose feedback it is, so that the fields of several rows can be
  // told apart. Without one the placeholder serves as the label.
  return (
    <input
      className="form-control feedback-text-input"
      aria-label={name ? stringFormat(lang.assessmentAnswerOption.feedbackFor, name) : placeholder}
      placeholder={placeholder}
      readOnly={readOnly}
      value={textContent(value)}
      onChange={({ target }) => onChange(toHtml(target.value))}
    />
  )
}

export function AddButton({ text, disabled, onAdd }: { text: string; disabled?: boolean; onAdd: () => void }) {
  return (
    <Button
      buttonType={4}
      icon="p-icon-plus"
      wrapperCls="add-option__button"
      repeats
      text={text}
      disabled={disabled}
      action={onAdd}
    />
  )
}

/**
 * The button gets no text of its own, so the name in its tooltip is what tells it from its
 * neighbours.
 */
export function DeleteButton({ name, onDelete }: { name: string; onDelete: () => void }) {
  const tooltip = stringFormat(lang.assessmentAnswerOption.delete, name)
  return <Button buttonType={3} icon="p-icon-trash-o" wrapperCls="delete-option" tooltip={tooltip} action={onDelete} />
}
