import { Fragment, type ReactNode } from 'react'

/** A text with elements in the places of `{0}`, `{1}` and so on, as each language has its own order of words. */
export function fillPlaces(text: string, ...elements: ReactNode[]): ReactNode[] {
  return text
    .split(/\{(\d)\}/)
    .map((part, index) => (index % 2 ? <Fragment key={part}>{elements[Number(part)]}</Fragment> : part))
}
