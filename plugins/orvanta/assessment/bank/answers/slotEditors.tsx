/*
 * Draws the editors for the markers or blanks of a question: a field that sets how they are
 * answered, and a group for each row that holds its options and can be dragged to another place.
 * No question data is kept here. An edit goes up through `onEdit` as a function from one question
 * to the next, mostly built from the helpers in `slotEdits`. A row is known by its index, which is
 * at once its key, the base of its shown number and the target of its edits.
 */
import clsx from 'clsx'
import { type ComponentProps, type ReactNode, useRef } from 'react'
import { ANSWER_OPTION_TYPES } from '#foundation/constants/QUESTION_CODES.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { showNotice } from '#foundation/notices/showNotice.ts'
import { type Placeable, usePlacing } from '#question-types/registry/usePlacing.ts'
import { changeOption, swap } from '#question-types/rules/options.ts'
import { rowsOf, withRows } from '#question-types/rules/rows.ts'
import { type KindChange, slotKindOf } from '#question-types/rules/slots.ts'
import { DnD, type DnDState } from '#ui-kit/controls/dnd/DnD.tsx'
import { Field } from '#ui-kit/elements/form/Field.tsx'
import type { QuestionOption } from '../../model/Question.ts'
import { isTempId } from '../../model/tempIds.ts'
import { AnswerOptionTypeDropdown } from '../detail/pickers.tsx'
import type { FormProps } from '../detail/QuestionFormBase.tsx'
import { answerTexts, sharedTexts } from '../texts.ts'
import { type AnswerEditorProps, isMarked } from './AnswerEditorProps.ts'
import { dragClass, Grip } from './AnswerOptionEditor.tsx'
import { OptionList } from './OptionList.tsx'
import {
  addSlotOption,
  deleteSlotOption,
  editRow,
  LEAST_SLOTS,
  shownOptions,
  withAnswerOptionType,
} from './slotEdits.ts'

/** How students fill the markers or blanks. It is settled with the first save. */
export function SlotKindField({ item, onEdit }: FormProps) {
  // Carries the latest change of kind from one selection to the next. `withAnswerOptionType` reads
  // it and then overwrites it. A ref will do, as the edit of the question is what causes the new
  // render.
  const last = useRef<KindChange>(undefined)
  return (
    <div className="ov-bank-kind">
      <Field label={sharedTexts().answerOptionTypeLbl}>
        {(control) => (
          <AnswerOptionTypeDropdown
            {...control}
            disabled={!isTempId(item.id)}
            value={ANSWER_OPTION_TYPES[slotKindOf(item)].id}
            onSelect={({ id }) => onEdit((question) => withAnswerOptionType(question, id, last))}
          />
        )}
      </Field>
    </div>
  )
}

interface SlotGroupsProps extends AnswerEditorProps {
  /** With `{0}` for the slot's number. */
  namePattern: string
  /**
   * Even when set, the feedback appears only at the first option of a group, because it is stored
   * once for the slot.
   */
  showFeedback?: boolean
  /**
   * Index of the row to highlight, counted from 0, unlike the number in its name.
   */
  selected?: number
}

/** The options of each marker or blank. */
export function SlotGroups(props: SlotGroupsProps) {
  const { item, namePattern, selected, onEdit } = props
  // The rows are read from the `question` handed to the updater and not from `item`, so a swap
  // applies to the newest order and loses no edit made since this render.
  const placing = usePlacing((a, b) => onEdit((question) => withRows(question, swap(rowsOf(question), a, b))))
  return rowsOf(item).map((_, row) => {
    // Rows count from 0 and names from 1: with a pattern such as "Blank {0}", row 0 is called
    // "Blank 1" and row 1 "Blank 2". After a swap the names stay in order, and only the contents
    // trade places.
    const name = stringFormat(namePattern, row + 1)
    return (
      <MovableGroup
        // biome-ignore lint/suspicious/noArrayIndexKey: ids change on saving, while the teacher may be typing
        key={row}
        name={name}
        isSelected={row === selected}
        grip={item.isProtected ? undefined : placing.pressing(row)}
        canDrag={!item.isProtected}
        {...placing.dragging(row)}
      >
        <SlotOptions {...props} row={row} name={name} />
      </MovableGroup>
    )
  })
}

interface GroupProps extends DnDState, Placeable {
  name: string
  isSelected: boolean
  /**
   * Left out for a protected question. Then no grip is drawn, and nothing is connected as the
   * source of a drag.
   */
  grip?: ComponentProps<'button'>
  children: ReactNode
}

/**
 * The whole fieldset serves as the drag preview, but only the grip starts a drag. So the fields
 * inside can be clicked and their text selected without moving the group.
 */
const MovableGroup = DnD('BankSlot', ({ name, isSelected, grip, children, ...drag }: GroupProps) => (
  <fieldset
    ref={drag.connectDragPreview}
    className={clsx('ov-bank-slot', isSelected && 'selected', dragClass(drag))}
    aria-label={name}
  >
    <div className="ov-bank-slot__name">
      {grip && <Grip ref={drag.connectDragSource} name={name} {...grip} />}
      <h3>{name}</h3>
    </div>
    {children}
  </fieldset>
))

/**
 * Maps the options of one row to the rows of an `OptionList`. The same index is used for showing,
 * changing and deleting an option, which works because `shownOptions` cuts the list only at its
 * end.
 */
function SlotOptions({
  item,
  row,
  name,
  invalidOptions,
  showFeedback,
  onEdit,
}: SlotGroupsProps & { row: number; name: string }) {
  const slot = rowsOf(item)[row]
  const kind = slotKindOf(item)
  const addTexts = {
    DROPDOWN: answerTexts().addChoiceLbl,
    SHORT_TEXT: answerTexts().addCorrectAnswer,
    DRAG_AND_DROP: '',
  }

  /** The feedback at the first option is that of the whole slot. */
  const handleChange = (index: number, { feedback, ...change }: Partial<QuestionOption>) =>
    onEdit((question) =>
      editRow(question, row, (one) =>
        feedback === undefined ? changeOption(one, index, change) : { ...one, incorrectFeedback: feedback },
      ),
    )

  // The deletion is tried twice. The first run, on the shown `item`, only tells whether it is
  // allowed; the second does it on the question as it is by then, and `?? question` leaves that
  // unchanged if too few slots would remain by now. Example: with two markers on an image that
  // show one option each, the result is undefined and the notice names 2 as the minimum. With
  // three such markers, the marker itself goes.
  const onOptionDelete = (index: number) => {
    if (deleteSlotOption(item, row, index)) onEdit((question) => deleteSlotOption(question, row, index) ?? question)
    else showNotice({ text: stringFormat(sharedTexts().minimumChoiceMsg, LEAST_SLOTS), timeout: 3000 })
  }

  // Each option is given the feedback of its slot here, since the list expects it on the option.
  // The copy is only for showing and is not written to the stored options.
  return (
    <OptionList
      item={item}
      rows={shownOptions(item, slot).map((option, index) => ({
        option: { ...option, feedback: slot?.incorrectFeedback },
        name: stringFormat(lang.bank.slotOption, name, index + 1),
        placeholder: stringFormat(lang.assessmentAnswerOption.option, index + 1),
        ckeType: 'optionEditor',
        marksCorrect: kind === 'DROPDOWN',
        showFeedback: showFeedback && index === 0,
        validationMessage:
          isMarked(invalidOptions, { row, option: index }) &&
          lang.assessment.builder.forms.validationShared.pleaseEnterMarkerText,
        // Feedback typed at an option comes back as part of its change. `handleChange` takes it
        // out and writes it to the slot as `incorrectFeedback`, so it must not reach
        // `changeOption`.
        onOptionChange: (change) => handleChange(index, change),
        onOptionDelete: () => onOptionDelete(index),
      }))}
      validationMessage={isMarked(invalidOptions, { row }) && lang.assessment.activityPanel.noCorrectAnswerSpecified}
      addText={addTexts[kind]}
      onAddOption={() => onEdit((question) => addSlotOption(question, row))}
    />
  )
}
