/*
 * Offers question types in a dropdown, drawing each one with its name and icon, both in the list
 * and as the chosen value. It adapts the general list, which deals in untyped items, so that
 * callers get a `QuestionMeta`.
 */
import './views.css'
import clsx from 'clsx'
import { lang } from '#foundation/locale/lang.ts'
import { DropdownList, type DropdownListProps } from '#ui-kit/elements/choices/DropdownList.tsx'
import { findQuestionMeta, OFFERED_METAS, type QuestionMeta } from '../model/QuestionTypes.ts'

export interface QuestionTypeDropdownProps extends Omit<DropdownListProps, 'onChange'> {
  availableQuestionTypes?: readonly QuestionMeta[]
  onChange?: (type: QuestionMeta) => unknown
}

/** Chooses the type of a question. `value` and `defaultValue` are ids. */
export function QuestionTypeDropdown({ availableQuestionTypes, onChange, ...list }: QuestionTypeDropdownProps) {
  // The spread stands before the data, fields and renderers, which therefore stay fixed, but after
  // the label, which a caller may replace. An empty list of types counts as none given and brings
  // the offered ones.
  return (
    <DropdownList
      aria-label={lang.assessmentBuilder.questionType}
      {...list}
      data={[...(availableQuestionTypes?.length ? availableQuestionTypes : OFFERED_METAS)]}
      valueField="id"
      textField="name"
      itemComponent={TypeItem}
      valueComponent={TypeItem}
      onChange={(type) => onChange?.(type as QuestionMeta)}
    />
  )
}

function TypeItem({ item }: { item: unknown }) {
  const { id, name } = item as QuestionMeta
  // The icon is looked up by id, so an item needs no icon of its own; an unknown id just leaves
  // the icon class out.
  return (
    <span className="question-type-dropdown-item-container">
      <span className="question-type-dropdown-item-label ov-cut">{name}</span>
      <span
        className={clsx('question-type-dropdown-item-icon question-icon', findQuestionMeta(id)?.icon)}
        aria-hidden
      />
    </span>
  )
}
