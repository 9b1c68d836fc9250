/*
 * Prints the slots of a question without letting anyone fill them in. The kind of the slots and
 * the flags decide together what appears: a pool of labels for dragging, then a numbered list with
 * the options of each slot or with `space` in their stead. If a slot has neither, the whole list
 * is left out.
 */
import './slots.css'
import clsx from 'clsx'
import type { ReactNode } from 'react'
import type { Question } from '#assessment/model/Question.ts'
import type { ReadOnlyFlags } from '../../registry/parts.ts'
import { OptionItem } from '../../registry/QuestionText.tsx'
import { ReadOnlyOptions } from '../../registry/read-only/ReadOnlyOptions.tsx'
import { isBlankOption, optionsOf } from '../../rules/options.ts'
import { rowsOf } from '../../rules/rows.ts'
import { labelsOf, slotKindOf } from '../../rules/slots.ts'

interface ReadOnlySlotsProps {
  /** In the order in which it is shown. */
  question: Question
  flags: ReadOnlyFlags
  /**
   * Names a slot by its place and, when the key is shown, a pool label by its place in `labels`.
   */
  labelOf: (index: number) => string
  /** Stands for a slot whose options aren't shown; without it, such slots are left out. */
  space?: ReactNode
}

/** What the flags show of the slots of a question: the labels to drag, the choices, or the accepted answers. */
export function ReadOnlySlots({ question, flags, labelOf, space }: ReadOnlySlotsProps) {
  const { showAnswerable, showAnswerKeys } = flags
  const kind = slotKindOf(question)
  const slots = rowsOf(question)
  // The options of a typed slot are its answers, so they need the key flag. The choices of a
  // dropdown also show when the question is to be answered. Dragged labels are never listed in the
  // slots, because the pool has them.
  const showsOptions = { SHORT_TEXT: showAnswerKeys, DROPDOWN: showAnswerKeys || showAnswerable, DRAG_AND_DROP: false }[
    kind
  ]
  // The mark before a label in the pool comes from its place in this list, found by id, since the
  // pool may hold other labels or another order.
  const labels = labelsOf(question)
  return (
    <>
      {kind === 'DRAG_AND_DROP' && (
        <ul className="ov-label-pool ov-buttons">
          {(showAnswerable ? optionsOf(question) : labels).map((label) => (
            <li key={label.id} className="ov-label">
              {showAnswerKeys && <b>{labelOf(labels.findIndex(({ id }) => id === label.id))}.</b>}
              <OptionItem item={label} />
            </li>
          ))}
        </ul>
      )}
      {(showsOptions || space) && (
        <ol className={clsx('ov-slot-list', slots.length > 3 && !showAnswerable && 'mod-two-columns')}>
          {slots.map((slot, index) => (
            <li key={slot.id}>
              <b>{labelOf(index)}.</b>
              {showsOptions ? (
                <ReadOnlyOptions
                  {...flags}
                  isInline
                  options={optionsOf(slot).filter((option) => !isBlankOption(option))}
                  labelOf={kind === 'DROPDOWN' ? undefined : () => null}
                />
              ) : (
                space
              )}
            </li>
          ))}
        </ol>
      )}
    </>
  )
}
