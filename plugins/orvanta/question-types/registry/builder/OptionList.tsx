import { type KeyboardEvent, useRef } from 'react'
import { MAX_OPTIONS } from '#assessment/model/Constants.ts'
import type { Question, QuestionOption } from '#assessment/model/Question.ts'
import { hasPTag } from '#assessment/model/QuestionTypes.ts'
import { isTempId } from '#assessment/model/tempIds.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { DnD } from '#ui-kit/controls/dnd/DnD.tsx'
import { addOption, changeOption, optionsOf, removeOption, swapOptions } from '../../rules/options.ts'
import { goToNextOption } from '../goToNextOption.ts'
import type { BuilderProps } from '../parts.ts'
import { type Placeable, usePlacing } from '../usePlacing.ts'
import { AnswerOption, type AnswerOptionProps, type OptionLook } from './AnswerOption.tsx'
import { AddButton, FaultNote } from './fields.tsx'

export interface OptionListProps extends OptionLook {
  of: BuilderProps
  /** Whose options they are; without it, the question's. */
  owner?: Question
  /** The place of the slot that owns them. */
  row?: number
  /** Applies a change to the owner. */
  onEdit?: (edit: (owner: Question) => Question) => void
  least: number
  most?: number
  isMovable?: boolean
  addText?: string
  newOption?: Partial<QuestionOption>
  labelOf?: (index: number) => string
  /** With `{0}` for the label or number. */
  namePattern?: string
  placeholder?: string
  /** The text that an option was made with shows greyed in an empty field, until the teacher writes one. */
  greysGivenTexts?: boolean
  noKeyText?: string
}

const MovableOption = DnD<AnswerOptionProps & Placeable>('AnswerOption', AnswerOption)
const STEPS: Record<string, number> = { ArrowUp: -1, ArrowDown: 1 }

/** The options of a question, a slot or a match list, to be written, marked, moved, added and deleted. */
export function OptionList({ of, owner = of.questionData, row, least, most = MAX_OPTIONS, ...props }: OptionListProps) {
  const { onEdit = (edit) => of.onChange(edit(owner)), namePattern = lang.assessmentAnswerOption.option } = props
  const { isMovable, addText, newOption, labelOf, greysGivenTexts, noKeyText, ...look } = props
  const readOnly = of.questionData.isProtected
  const options = optionsOf(owner)
  const list = useRef<HTMLOListElement>(null)
  const swap = (a: number, b: number) => onEdit((each) => swapOptions(each, a, b))
  const placing = usePlacing(swap)
  const canAdd = addText && !readOnly && options.length < most
  const add = (fields?: Partial<QuestionOption>) => onEdit((each) => addOption(each, { ...newOption, ...fields }))
  // Whoever goes on typing needs no text to begin with.
  const addByKey = canAdd ? () => add({ optionText: '' }) : undefined

  const gripOf = (index: number) => {
    const pressing = placing.pressing(index)
    const onKeyDown = (event: KeyboardEvent) => {
      const next = index + (STEPS[event.key] ?? Number.NaN)
      if (!options[next]) return pressing.onKeyDown(event)
      event.preventDefault()
      swap(index, next)
      placing.follow(index, next)
      list.current?.querySelectorAll<HTMLElement>('.move-option__button')[next]?.focus()
    }
    return { ...pressing, onKeyDown }
  }

  return (
    <div className="answer-options-container">
      <ol ref={list} className="ovab-options" onKeyDownCapture={(event) => goToNextOption(event, addByKey)}>
        {options.map((option, index) => {
          const isGiven = greysGivenTexts && isTempId(option.id) && option.optionText && !hasPTag(option.optionText)
          const shared: AnswerOptionProps = {
            ...look,
            readOnly,
            isLocalApp: of.isLocalApp,
            optionData: option,
            label: labelOf?.(index),
            name: stringFormat(namePattern, labelOf?.(index) ?? index + 1),
            placeholder: isGiven ? option.optionText : props.placeholder,
            fault: <FaultNote faults={of.faults} codes={['noText', 'tooLong']} row={row} option={index} />,
            onChange: (change) => onEdit((each) => changeOption(each, index, change)),
            onDelete:
              options.length > least && !readOnly ? () => onEdit((each) => removeOption(each, index)) : undefined,
          }
          // Saving gives options new ids, which must not take the caret out of a field.
          const key = index
          if (!isMovable || readOnly) return <AnswerOption key={key} {...shared} />
          return <MovableOption key={key} {...shared} {...placing.dragging(index)} grip={gripOf(index)} />
        })}
      </ol>
      <FaultNote faults={of.faults} codes={['tooFewOptions']} row={row} />
      <FaultNote faults={of.faults} codes={['noKey']} row={row} text={noKeyText} />
      {canAdd && <AddButton text={addText} onAdd={() => add()} />}
    </div>
  )
}
