/*
 * Turns the slots of a question into controls for the learner, whatever the layout around them.
 * The current answer is split into one part for each slot, and every control shows its part. A
 * change builds the full list of parts again and reports it through `onAnswerChange`. Dragging
 * adds a pool of labels, and slots and labels share one numbering so that `usePlacing` can move
 * things between them.
 */
import './slots.css'
import clsx from 'clsx'
import type { ReactNode } from 'react'
import type { QuestionOption } from '#assessment/model/Question.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { DropdownList } from '#ui-kit/elements/choices/DropdownList.tsx'
import { Tile } from '../../registry/learner/Tile.tsx'
import { typingProps } from '../../registry/learner/typingProps.ts'
import { VerdictMark } from '../../registry/learner/VerdictMark.tsx'
import type { LearnerProps } from '../../registry/parts.ts'
import { OptionItem } from '../../registry/QuestionText.tsx'
import { usePlacing } from '../../registry/usePlacing.ts'
import { choosing, chosenIds, type PartAnswer, partOf } from '../../rules/Answer.ts'
import { onOneLine } from '../../rules/formulas/onOneLine.ts'
import { optionsOf } from '../../rules/options.ts'
import { rowsOf } from '../../rules/rows.ts'
import { type SlotKind, slotKindOf } from '../../rules/slots.ts'
import { placeLabel } from './placeLabel.ts'

interface SlotLook {
  /** What a screen reader calls a slot, with `{0}` for its number. */
  namePattern: string
  showsPlaceholders?: boolean
}

/** The control of each slot, what is typed into them and, for dragging, the pool of labels. The caller lays them out. */
export function useSlotControls(props: LearnerProps, { namePattern, showsPlaceholders }: SlotLook) {
  const { questionData, currentAnswer, allowAnswer = false, onAnswerChange } = props
  const texts = lang.assessmentQuestionLabelImage
  const kind = slotKindOf(questionData)
  const slots = rowsOf(questionData)
  const labels = optionsOf(questionData)
  // From here on, parts and held labels are in the order of the slots, so one index serves all
  // three lists.
  const parts = slots.map(({ id }) => partOf(currentAnswer, id))
  // These are the same objects as in `labels`, not copies: `placeLabel` and the pool compare them
  // by identity.
  const held = parts.map((part) => labels.find(({ id }) => id === chosenIds(part)[0]))
  // Slots without a part are dropped from the answer, not reported as empty.
  const report = (answers: (PartAnswer | undefined)[]) =>
    onAnswerChange({ answers: answers.flatMap((part) => part ?? []) })
  // The whole answer is sent each time, so the parts of the other slots have to go along or they
  // would be lost.
  const handleChange = (part: PartAnswer) =>
    report(slots.map(({ id }, index) => (id === part.activityId ? part : parts[index])))

  // The slots are the first things that can be pressed, the labels the rest.
  const thingAt = (item: number) => (item < slots.length ? item : labels[item - slots.length]!)
  // With three slots, item 1 is the second slot and item 3 the first label. Putting 3 on 1 fills
  // that slot and empties any other that held the label. A move that changes nothing reports no
  // answer and returns false.
  const placing = usePlacing((from, to) => {
    const next = placeLabel(held, thingAt(from), thingAt(to))
    if (next) report(next.map((label, index) => label && choosing(slots[index]!.id, label.id)))
    return Boolean(next)
  })
  // An empty tile can't be dragged, but its button stays enabled while answers are allowed, so a
  // picked label can still be put there. What the caller passes as `button` wins over the rest.
  const tile = (item: number, isFilled: boolean, button: object) => ({
    ...placing.dragging(item),
    canDrag: allowAnswer && isFilled,
    hasGrip: allowAnswer && isFilled,
    button: { ...placing.pressing(item), disabled: !allowAnswer, ...button },
  })

  // The `Record` type makes a new kind of slot fail to compile until it has a control here.
  const controls: Record<SlotKind, (index: number, name: string) => ReactNode> = {
    SHORT_TEXT: (index, name) => (
      <input
        className="form-control ov-slot-field"
        {...typingProps(props)}
        aria-label={name}
        placeholder={showsPlaceholders && allowAnswer ? texts.answerPlaceholder : ''}
        value={parts[index]?.answer ?? ''}
        onChange={({ target }) => handleChange({ activityId: slots[index]!.id, answer: target.value })}
      />
    ),
    // The list shows each text on one line. An unanswered slot passes null as its value, and a
    // choice is checked against `allowAnswer` again before it is reported.
    DROPDOWN: (index, name) => (
      <DropdownList
        className="ov-slot-field"
        aria-label={name}
        data={optionsOf(slots[index]).map((option) => ({ ...option, text: onOneLine(option.optionText) }))}
        valueField="id"
        textField="text"
        itemComponent={OptionItem}
        valueComponent={OptionItem}
        placeholder={showsPlaceholders && allowAnswer ? texts.emptyDropdownOptionTxt : ''}
        readOnly={!allowAnswer}
        value={chosenIds(parts[index])[0] ?? null}
        onChange={(option) => allowAnswer && handleChange(choosing(slots[index]!.id, (option as QuestionOption).id))}
      />
    ),
    DRAG_AND_DROP: (index, name) => {
      const label = held[index]
      // While something is picked, every slot is marked as a place to put it.
      const className = clsx(
        'ov-label ov-slot-field',
        !label && 'mod-empty',
        placing.picked !== undefined && 'mod-awaits',
      )
      return (
        <Tile {...tile(index, Boolean(label), { className })}>
          <span className="ov-hidden-label">{name}: </span>
          {label ? <OptionItem item={label} /> : allowAnswer && lang.activitylib.labels.dropHere}
        </Tile>
      )
    },
  }

  return {
    kind,
    typed: kind === 'SHORT_TEXT' ? parts.map((part) => part?.answer).join('\n') : undefined,
    // An index without a slot draws nothing. Names count from 1, so index 0 becomes number 1.
    control: (index: number) =>
      slots[index] && (
        <>
          {controls[kind](index, stringFormat(namePattern, index + 1))}
          <VerdictMark status={props.partVerdicts?.[slots[index].id]} />
        </>
      ),
    pool: kind === 'DRAG_AND_DROP' && (
      <ul className="ov-label-pool ov-buttons">
        {labels.map((label, index) => {
          // A placed label keeps its tile in the pool, emptied and fixed, so the item numbers of
          // the others don't shift.
          const isPlaced = held.includes(label)
          const name = isPlaced
            ? stringFormat(lang.assessmentAnswerOption.placed, onOneLine(label.optionText))
            : undefined
          return (
            <li key={label.id}>
              <Tile
                {...tile(slots.length + index, !isPlaced, {
                  className: clsx('ov-label', isPlaced && 'mod-empty'),
                  'aria-label': name,
                })}
              >
                <OptionItem item={label} />
              </Tile>
            </li>
          )
        })}
      </ul>
    ),
  }
}
