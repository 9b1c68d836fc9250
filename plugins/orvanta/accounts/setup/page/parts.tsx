/*
 * Small building blocks for the setup pages: a list row's text, the frame beside a list, a
 * person's label, a list of people and a tick box with a hint. They keep no state and draw only
 * what their props give them. Names take one path: `People` draws a `PersonLabel` for each person,
 * and that asks `nameOf` for the text.
 */
import type { ReactNode, Ref } from 'react'
import { formatUserFullname } from '#foundation/users/userNames.ts'
import type { RosterPerson } from '#tenant-server/contract/setup.ts'
import { Tick } from '#ui-kit/elements/choices/Tick.tsx'

/** The text of a row: its title, and below it those facts that there are. */
export function RowText({ title, meta }: { title: string; meta: ReactNode[] }) {
  // The filter tests truthiness, so an entry of 0 or '' is dropped just like null or false. The
  // keys count the entries that are left, not their places in `meta`.
  return (
    <div className="item-info-container ov-setup-row">
      <span className="item-info-title ov-cut" title={title}>
        <bdi>{title}</bdi>
      </span>
      <ul className="ov-setup-row__meta">
        {meta.filter(Boolean).map((entry, place) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the facts have no identity but their place
          <li key={place}>{entry}</li>
        ))}
      </ul>
    </div>
  )
}

interface DetailFrameProps {
  title: string
  actions?: ReactNode
  /** The part that scrolls. */
  bodyRef?: Ref<HTMLDivElement>
  children: ReactNode
}

/** What stands beside a list. */
export function DetailFrame({ title, actions, bodyRef, children }: DetailFrameProps) {
  // `title` serves as both the visible heading and the accessible name of the section. The header
  // stays outside the element that `bodyRef` points to, so scrolling the body leaves the title and
  // actions in place.
  return (
    <section className="panel-container ov-setup-detail" aria-label={title}>
      <div className="panel-header">
        <h2 className="panel-header-title">{title}</h2>
        {actions && <div className="ov-form-actions">{actions}</div>}
      </div>
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard scrolls it */}
      <div ref={bodyRef} className="panel-body" tabIndex={0}>
        <div className="panel-body-inner ov-stack">{children}</div>
      </div>
    </section>
  )
}

/**
 * Falls back in two steps: an empty full name gives way to the user name, and a missing user name
 * to ''. The result is thus a string even for an empty object.
 */
export const nameOf = (person: Partial<RosterPerson>): string => formatUserFullname(person) || (person.userName ?? '')

/**
 * The person is the props object itself, so callers spread a record into it instead of passing a
 * `person` prop.
 */
export function PersonLabel(person: Partial<RosterPerson>) {
  return <span className="object-label person">{nameOf(person)}</span>
}

interface PeopleProps {
  term: string
  people: RosterPerson[]
  empty?: string
  /** What can be done with each. */
  action?: (person: RosterPerson) => ReactNode
}

/** People with their user names, under a term. */
export function People({ term, people, empty, action }: PeopleProps) {
  // `empty` appears only when there are no people, and the list element is drawn in both cases.
  // Ids serve as keys and so must be unique within `people`.
  return (
    <dl>
      <dt className="ov-class-label">{term}</dt>
      <dd className="ov-setup-people">
        {people.length === 0 && empty}
        <ul className="ov-list">
          {people.map((person) => (
            <li key={person.id}>
              <PersonLabel {...person} />
              <span className="ov-muted">{person.userName}</span>
              {action?.(person)}
            </li>
          ))}
        </ul>
      </dd>
    </dl>
  )
}

interface CheckProps {
  label: string
  hint?: string
  checked: boolean | undefined
  disabled?: boolean
  onChange: (checked: boolean) => void
}

/**
 * A missing `checked` counts as false, so `Tick` is given a definite state even for a setting that
 * the record lacks.
 */
export function Check({ label, hint, checked = false, disabled, onChange }: CheckProps) {
  return (
    <div className="ov-setup-group">
      <Tick checked={checked} disabled={disabled} onChange={onChange}>
        {label}
      </Tick>
      {hint && <p className="help-block">{hint}</p>}
    </div>
  )
}
