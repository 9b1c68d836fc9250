import type { ReactNode } from 'react'
import { fillPlaces } from './fillPlaces.tsx'
import { lang } from './lang.ts'

/** A value behind its name, as in "Total: 12"; languages differ in how they set the colon. */
export function labelled(label: string, value: ReactNode): ReactNode[] {
  return fillPlaces(lang.core.labelled, label, value)
}
