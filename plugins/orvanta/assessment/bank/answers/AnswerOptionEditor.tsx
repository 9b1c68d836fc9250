/*
 * Draws one answer option as a list item, whose parts appear only when a prop or the question
 * calls for them. The option belongs to the owner: a change leaves through onOptionChange, and the
 * row shows it as stored once the owner passes the new option in. Text and feedback go through
 * useWaitingText first, so typing shows at once but is reported after a pause. Grip, Invalid and
 * dragClass are the row's smaller pieces, exported for use elsewhere.
 */
import './answers.css'
import clsx from 'clsx'
import type { ComponentProps, ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { FeedbackField } from '#question-types/registry/builder/fields.tsx'
import { isScoredPerOption } from '#question-types/rules/maxPoints.ts'
import type { DnDState } from '#ui-kit/controls/dnd/DnD.tsx'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { NumberInput } from '#ui-kit/elements/inputs/NumberInput.tsx'
import type { Question, QuestionOption } from '../../model/Question.ts'
import { AttachedPicture } from '../../views/AttachedPicture.tsx'
import { answerTexts, sharedTexts } from '../texts.ts'
import { OptionText, type OptionTextProps } from './OptionText.tsx'
import { useWaitingText } from './WaitingChanges.ts'

export interface AnswerOptionEditorProps extends Partial<DnDState>, Pick<OptionTextProps, 'ckeType'> {
  /**
   * Read for the limit on the text's length, for whether options carry points, and for
   * isProtected, which locks the row's fields and buttons.
   */
  item: Question
  option: QuestionOption
  /** What a screen reader calls the row. */
  name: string
  /** A text that equals it shows as an empty field. */
  placeholder?: string
  /**
   * Stands inside the button if marksCorrect is set, else as plain bold text before the option.
   */
  label?: string
  /** The label is a button that marks the option correct. */
  marksCorrect?: boolean
  showFeedback?: boolean
  /** Shown below the text. */
  validationMessage?: string | false
  /** The button by which the row is moved. */
  grip?: ComponentProps<'button'>
  /** In the place of the text. */
  children?: ReactNode
  /**
   * Gets only the fields that changed, so the owner has to merge them into the option. Metadata
   * comes whole, with the other entries kept.
   */
  onOptionChange: (change: Partial<QuestionOption>) => void
  /** Without it the row has no delete button. */
  onOptionDelete?: () => void
  /** False: the list needs the row. */
  canDelete?: boolean
}

/**
 * A stored score widens the range of the points field instead of falling outside it. A score of 5
 * gives 1 to 100, 0 gives 0 to 100, and 150 gives 1 to 150.
 */
const MOST_POINTS = 100

/** One row of a list of options. It changes nothing itself. */
export function AnswerOptionEditor(props: AnswerOptionEditorProps) {
  // Without a placeholder the name takes its place, which also decides what counts as empty below.
  const { item, option, name, placeholder = name, label, grip, onOptionChange, onOptionDelete } = props
  const { correct = false, correctOptionScore = 0, metadata } = option
  const readOnly = item.isProtected
  // Puts the row's name into a label, so that the same button in two rows sounds different to a
  // screen reader.
  const named = (text: keyof typeof lang.assessmentAnswerOption) =>
    stringFormat(lang.assessmentAnswerOption[text], name)
  // An option called 'Option A' whose text is 'Option A' too shows an empty field with that
  // placeholder, and nobody has to delete the text before typing.
  const stored = option.optionText === placeholder ? '' : (option.optionText ?? '')
  // The two fields wait separately, so typing in one doesn't hold back or drop what is still
  // unreported in the other.
  const [text, setText] = useWaitingText(stored, (optionText) => onOptionChange({ optionText }))
  const [feedback, setFeedback] = useWaitingText(option.feedback ?? '', (feedback) => onOptionChange({ feedback }))
  // The whole row is the drag preview, but only the grip is the drag source. Text in the fields
  // can therefore be selected with the mouse without moving the row.
  return (
    <li ref={props.connectDragPreview} className={clsx('ov-bank-option', dragClass(props))}>
      {grip && <Grip ref={props.connectDragSource} name={name} {...grip} />}
      {props.marksCorrect ? (
        <button
          type="button"
          className={clsx('button mod-round option-selection', correct ? 'button-primary' : 'button-secondary')}
          aria-label={named('isCorrect')}
          title={named('isCorrect')}
          aria-pressed={correct}
          disabled={readOnly}
          onClick={() => onOptionChange({ correct: !correct })}
        >
          {label}
          {correct && <span className="p-icon-check" aria-hidden />}
        </button>
      ) : (
        label && <b className="ov-bank-option__label">{label}</b>
      )}
      <div className={clsx('option-wrapper', props.validationMessage && 'mod-invalid')}>
        <div className="option-container text-box-container">
          {props.children ?? (
            <OptionText
              {...{ name, placeholder, readOnly }}
              ckeType={props.ckeType}
              maxLength={item.maxLength}
              value={text}
              onChange={setText}
            />
          )}
        </div>
        {metadata?.resourceUrl && (
          <AttachedPicture
            url={metadata.resourceUrl}
            onRemove={
              readOnly ? undefined : () => onOptionChange({ metadata: { ...metadata, resourceUrl: undefined } })
            }
          />
        )}
        <Invalid message={props.validationMessage} />
        {props.showFeedback && (
          <FeedbackField
            name={name}
            placeholder={answerTexts().optionalFeedback}
            readOnly={readOnly}
            value={feedback}
            onChange={setFeedback}
          />
        )}
      </div>
      {isScoredPerOption(item) && (
        <div className="score-amount">
          <span aria-hidden>{sharedTexts().scoreLbl}</span>
          <NumberInput
            aria-label={named('scoreFor')}
            min={Math.min(1, correctOptionScore)}
            max={Math.max(MOST_POINTS, correctOptionScore)}
            disabled={readOnly}
            value={correctOptionScore}
            onChange={(correctOptionScore) => onOptionChange({ correctOptionScore })}
          />
        </div>
      )}
      {onOptionDelete && (
        <Button
          buttonType={3}
          icon="p-icon-trash-o"
          tooltip={named('delete')}
          disabled={readOnly || props.canDelete === false}
          action={() => onOptionDelete()}
        />
      )}
    </li>
  )
}

/**
 * The remaining props, the ref among them, go to the button last, so they win over the defaults
 * here. A className passed in would replace the classes rather than join them.
 */
export function Grip({ name, ...button }: ComponentProps<'button'> & { name: string }) {
  return (
    <button
      type="button"
      className="move-option__button ov-grip p-icon-grip"
      aria-label={stringFormat(lang.assessmentAnswerOption.move, name)}
      title={answerTexts().dragOption}
      {...button}
    />
  )
}

/**
 * For false, undefined or an empty message it returns that value itself, which React draws as
 * nothing. The alert role has a screen reader announce a message when it appears.
 */
export function Invalid({ message }: { message?: string | false }) {
  return (
    message && (
      <p className="help-block error" role="alert">
        {message}
      </p>
    )
  )
}

export function dragClass({ isDragging, isBeingHovered, isDroppable }: Partial<DnDState>): string | undefined {
  // Comes first, so a row that is dragged over itself keeps the look of the dragged one.
  if (isDragging) return 'ov-assessment-option-dragging'
  // A missing isDroppable counts as false and gives the non-droppable class.
  if (isBeingHovered) return `ov-assessment-option-${isDroppable ? '' : 'non-'}droppable`
  return undefined
}
