/*
 * Holds the small building blocks that the class page's panels share: headed cards and sections,
 * facts, icons, errors and the three states of a loaded answer. They keep no state, and their
 * looks come from the style sheet imported here.
 */
import '../class-page.css'
import clsx from 'clsx'
import { type ReactNode, useId } from 'react'
import type { Loaded } from '#foundation/components/useLoaded.ts'
import { FactList, type FactListProps } from '#ui-kit/elements/FactList.tsx'
import { ListFailure } from '#ui-kit/elements/states/ListStates.tsx'

/** A card with a heading. */
export function TitledCard({ title, className, children }: { title: string; className?: string; children: ReactNode }) {
  // A generated id ties each card to its own heading, even when several cards with the same title
  // are on the page.
  const id = useId()
  return (
    <section className={clsx('ov-card ov-class-card', className)} aria-labelledby={id}>
      <h2 id={id} className="ov-class-label">
        {title}
      </h2>
      {children}
    </section>
  )
}

/** A part of a detail panel. */
export function DetailSection({ title, children }: { title: string; children: ReactNode }) {
  return (
    <section>
      <h3 className="ov-class-label">{title}</h3>
      {children}
    </section>
  )
}

export function Facts({ facts }: Pick<FactListProps, 'facts'>) {
  return <FactList className="ov-class-facts" facts={facts} />
}

/** Draws an answer once it is there, and offers to ask again when it fails. */
export function Awaited<Data>({ answer, children }: { answer: Loaded<Data>; children: (data: Data) => ReactNode }) {
  // Failure is tested first, so it shows even if a value is there. After that only undefined
  // counts as waiting: null, 0 or an empty list goes to children.
  if (answer.hasFailed) return <ListFailure failure={answer.failure} onRetry={answer.reload} />
  return answer.value === undefined ? <div className="ov-skeleton ov-class-skeleton" /> : children(answer.value)
}

export function Icon({ name, className }: { name: string; className?: string }) {
  // The name may bring further classes along: "poll k-poll" becomes "p-icon-poll k-poll". Screen
  // readers skip the icon, so the text beside it must carry the meaning.
  return <span className={clsx(`p-icon-${name}`, className)} aria-hidden />
}

export function ErrorBlock({ children }: { children: ReactNode }) {
  return (
    <div className="help-block error active" role="alert">
      <p>{children}</p>
    </div>
  )
}
