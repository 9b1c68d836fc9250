/*
 * Draws one option of a question as a list item in which a teacher edits its text, picture,
 * correct mark, score and feedback. It keeps no state: values come from `optionData`, and edits go
 * out through `onChange` as a partial option holding just the changed fields. `OptionList` applies
 * these to the owner and passes the new option back in. The look flags decide which controls
 * appear, and `TextField` picks the editor for the text.
 */
import clsx from 'clsx'
import type { ComponentProps, ReactNode } from 'react'
import type { QuestionOption } from '#assessment/model/Question.ts'
import { AttachedPicture } from '#assessment/views/AttachedPicture.tsx'
import { AttachPictureButton } from '#assessment/views/AttachPictureButton.tsx'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import type { DnDState } from '#ui-kit/controls/dnd/DnD.tsx'
import { NumberField } from '#ui-kit/elements/inputs/NumberField.tsx'
import { textContent, toHtml } from '../../rules/plainText.ts'
import { MathEditor, OptionEditor } from '../editors.tsx'
import { DeleteButton, FeedbackField } from './fields.tsx'
import { OVABQuestionHeaderScore } from './headerItems.tsx'
import { keepSmallSigns } from './keepSmallSigns.ts'

/** What all options of a list have. */
export interface OptionLook {
  /** How the text is written. A number comes with its tolerance. */
  field?: 'rich' | 'math' | 'plain' | 'number'
  /** Only the feedback can be changed. */
  readOnly?: boolean
  showCorrect?: boolean
  showScore?: boolean
  showFeedback?: boolean
  /**
   * Governs only the attach button; a picture the option already has is shown regardless.
   */
  allowAttachments?: boolean
  isLocalApp?: boolean
}

export interface AnswerOptionProps extends OptionLook, Partial<DnDState> {
  /**
   * The current option; the owner must pass a new one after `onChange`, or the fields keep showing
   * the old values.
   */
  optionData: QuestionOption
  /** What a screen reader calls it. */
  name: string
  /**
   * Visible mark beside the option, separate from `name`, which goes into the labels of the
   * controls.
   */
  label?: string
  /** A text that equals it shows as an empty field. */
  placeholder?: string
  /** The button by which the option is moved. */
  grip?: ComponentProps<'button'>
  fault?: ReactNode
  /**
   * Gets only the fields that change, so the owner has to merge them into the option rather than
   * replace it.
   */
  onChange: (change: Partial<QuestionOption>) => void
  /**
   * Left out, there is no delete button. `OptionList` does so when the list is down to its least
   * length or is read-only.
   */
  onDelete?: () => void
}

/** Edits one option. */
export function AnswerOption(props: AnswerOptionProps) {
  const { optionData, name, label, grip, fault, readOnly, onChange, onDelete } = props
  // The default keeps the checkbox controlled when the option has no `correct` field yet.
  const { correct = false, correctOptionScore, feedback, metadata } = optionData
  const texts = lang.assessmentAnswerOption
  const named = (text: string) => stringFormat(text, name)
  // Spreading `metadata` keeps its other fields, since the change replaces the whole object.
  // Called without a URL, it sets `resourceUrl` to undefined, which takes the picture away.
  const handlePicture = (resourceUrl?: string) => onChange({ metadata: { ...metadata, resourceUrl } })
  return (
    <li
      ref={props.connectDragPreview}
      className={clsx('ov-assessment-answer-option', props.isDragging && 'is-dragging', props.isDroppable && 'is-goal')}
    >
      <div className="ovab-option__marks">
        {grip && (
          <button
            type="button"
            ref={props.connectDragSource}
            className="move-option__button ov-grip p-icon-grip"
            aria-label={named(texts.move)}
            title={named(texts.move)}
            {...grip}
          />
        )}
        {props.showCorrect && (
          <label className={clsx('ov-check correct-option', readOnly && 'is-disabled')} title={named(texts.isCorrect)}>
            <input
              type="checkbox"
              aria-label={named(texts.isCorrect)}
              checked={correct}
              disabled={readOnly}
              onChange={() => onChange({ correct: !correct })}
            />
            <i />
          </label>
        )}
        {label && <b>{label}</b>}
      </div>
      <div className="option-content ovab-field">
        <TextField {...props} />
        {metadata?.resourceUrl && (
          <AttachedPicture url={metadata.resourceUrl} onRemove={readOnly ? undefined : () => handlePicture()} />
        )}
        {fault}
        {props.showFeedback && (
          <FeedbackField name={name} value={feedback} onChange={(text) => onChange({ feedback: text })} />
        )}
      </div>
      <div className="secondary-options-container">
        {props.showScore && (
          <OVABQuestionHeaderScore
            name={named(texts.scoreFor)}
            score={correctOptionScore || 0}
            disabled={readOnly}
            onScoreChange={(score) => onChange({ correctOptionScore: score })}
          />
        )}
        {props.allowAttachments && !readOnly && (
          <AttachPictureButton
            tooltip={named(texts.attachTo)}
            isLocalApp={props.isLocalApp}
            onAttach={({ url }) => handlePicture(url)}
          />
        )}
        {onDelete && <DeleteButton name={name} onDelete={onDelete} />}
      </div>
    </li>
  )
}

/**
 * Draws the text field that `field` asks for; left out, it is the rich editor. Every branch
 * reports through `onChange`, but only the tolerance field bypasses `handleChange`.
 */
function TextField({ optionData, name, field = 'rich', readOnly, onChange, ...props }: AnswerOptionProps) {
  const texts = lang.assessmentAnswerOption
  const { placeholder = texts.optionEditorPlaceholder } = props
  const { optionText = '', tolerance } = optionData
  // The placeholder may hold markup, which an input's attribute would show literally, so only its
  // text is used.
  const shared = { 'aria-label': name, placeholder: textContent(placeholder), readOnly }
  // From now on it is written in the page's language.
  const handleChange = (text: string) => onChange({ optionText: text, language: undefined })
  // The option is stored as HTML even when typed plainly: `textContent` unwraps it for the input
  // and `toHtml` wraps what was typed. Leaving out either step would show markup to the teacher or
  // let typed signs be read as markup.
  if (field === 'plain') {
    return (
      <input
        className="form-control"
        {...shared}
        value={textContent(optionText)}
        onChange={({ target }) => handleChange(toHtml(target.value))}
        onPaste={keepSmallSigns}
      />
    )
  }
  // The tolerance is stored as a number without sign: "-0.5" becomes 0.5, and an empty text
  // becomes 0 because `Number('')` is 0.
  if (field === 'number') {
    return (
      <div className="ov-row">
        <NumberField {...shared} value={textContent(optionText)} onChange={handleChange} />
        <span aria-hidden="true">±</span>
        <NumberField
          aria-label={stringFormat(texts.toleranceFor, name)}
          placeholder={texts.tolerancePlaceholder}
          readOnly={readOnly}
          value={String(tolerance || 0)}
          onChange={(number) => onChange({ tolerance: Math.abs(Number(number)) })}
        />
      </div>
    )
  }
  const TextEditor = field === 'math' ? MathEditor : OptionEditor
  // Compares with the placeholder that was passed in, not with the default one. An option made
  // with the text "Option 1" and given that same placeholder opens empty, while its stored text
  // stays until something is typed. Read-only options show the text itself, as nobody can replace
  // it there.
  const content = optionText === props.placeholder && !readOnly ? '' : optionText
  return <TextEditor updateWithForce {...shared} content={content} onChange={handleChange} />
}
