import './detail.css'
import { type ReactNode, useId } from 'react'
import type { Question } from '../../model/Question.ts'

/** A form shows a record that its owner keeps, and never changes it in place. */
export interface FormProps<Item = Question> {
  item: Item
  /** The change is applied to the record as it is by then. */
  onEdit: (change: (item: Item) => Item) => void
}

/** The card that a form of the stage stands in. */
export function QuestionFormBase({
  title,
  aside,
  children,
}: {
  title: string
  aside?: ReactNode
  children: ReactNode
}) {
  const titleId = useId()
  return (
    <section className="ov-card ov-bank-form" aria-labelledby={titleId}>
      <header className="ov-bank-form__header">
        <h2 id={titleId}>{title}</h2>
        {aside}
      </header>
      {children}
    </section>
  )
}
