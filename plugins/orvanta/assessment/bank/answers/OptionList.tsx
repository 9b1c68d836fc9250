/*
 * Draws a list of AnswerOptionEditor rows with a title, a message and a button for adding. It
 * keeps no options: each row brings its own callbacks, which ownOption can make for an option of
 * the question itself. Moves end in onSwap and additions in onAddOption, and the owner then passes
 * new rows.
 */
import type { ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { AddButton } from '#question-types/registry/builder/fields.tsx'
import { goToNextOption } from '#question-types/registry/goToNextOption.ts'
import { type Placeable, usePlacing } from '#question-types/registry/usePlacing.ts'
import { changeOption, removeOption } from '#question-types/rules/options.ts'
import { DnD } from '#ui-kit/controls/dnd/DnD.tsx'
import { MAX_OPTIONS } from '../../model/Constants.ts'
import type { Question, QuestionOption } from '../../model/Question.ts'
import type { FormProps } from '../detail/QuestionFormBase.tsx'
import { AnswerOptionEditor, type AnswerOptionEditorProps, Invalid } from './AnswerOptionEditor.tsx'

/**
 * The question is left out because the list gives the same one to all its rows.
 */
export type OptionRow = Omit<AnswerOptionEditorProps, 'item'>

export interface OptionListProps {
  item: Question
  rows: OptionRow[]
  /** Stands above the rows. */
  title?: ReactNode
  /**
   * With this many rows or more, nothing can be added; MAX_OPTIONS applies if it is missing.
   */
  maxOptions?: number
  validationMessage?: string | false
  /**
   * Needed for adding at all: without it onAddOption is never used.
   */
  addText?: string
  onAddOption?: () => void
  /** Without it the rows can't be moved. */
  onSwap?: (a: number, b: number) => void
}

/**
 * Made once, outside the list. If it were made while drawing, React would see a new component each
 * time and mount the rows again, and a field would lose its focus.
 */
const MovableOption = DnD('BankOption', ({ question, ...row }: OptionRow & Placeable & { question: Question }) => (
  <AnswerOptionEditor {...row} item={question} />
))

/** Rows of options, and the button that adds one. */
export function OptionList({
  item,
  rows,
  title,
  maxOptions = MAX_OPTIONS,
  addText,
  onSwap,
  ...props
}: OptionListProps) {
  // Called even for a list that can't be moved, since hooks must run in the same order at each
  // drawing.
  const placing = usePlacing((a, b) => onSwap?.(a, b))
  // The button and goToNextOption share this value, so the keyboard can't add a row when the
  // button is gone.
  const add = addText && rows.length < maxOptions && !item.isProtected ? props.onAddOption : undefined
  return (
    <div className="ov-bank-options">
      {title}
      <ul onKeyDownCapture={(event) => goToNextOption(event, add)}>
        {rows.map((row, index) => {
          // Saving gives options new ids, which must not take the caret out of a field.
          const key = index
          // A fixed row gets neither a grip nor drag handling.
          if (!onSwap || item.isProtected) return <AnswerOptionEditor key={key} item={item} {...row} />
          return (
            <MovableOption
              key={key}
              question={item}
              {...row}
              {...placing.dragging(index)}
              grip={placing.pressing(index)}
            />
          )
        })}
      </ul>
      <Invalid message={props.validationMessage} />
      {addText && add && <AddButton text={addText} onAdd={add} />}
    </div>
  )
}

/** The row of one of the question's own options. */
export function ownOption(onEdit: FormProps['onEdit'], option: QuestionOption, index: number) {
  // The callbacks keep the index from the drawing but work on the question that onEdit hands them.
  // So when text and feedback are reported one right after the other, the second change needn't
  // undo the first.
  return {
    option,
    onOptionChange: (change: Partial<QuestionOption>) => onEdit((question) => changeOption(question, index, change)),
    onOptionDelete: () => onEdit((question) => removeOption(question, index)),
  }
}

/**
 * A function, so that the words are read when they are needed and not when the module loads, which
 * may be before lang is filled.
 */
export const pleaseEnterText = () => lang.assessment.builder.forms.validationShared.pleaseEnterOptionText
