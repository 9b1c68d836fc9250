import type { ReactNode } from 'react'
import { fillPlaces } from './fillPlaces.tsx'
import { lang } from './lang.ts'
import { stringFormat } from './StringFormatter.ts'

/** A value behind its name, as in "Total: 12"; languages differ in how they set the colon. */
export function labelled(label: string, value: ReactNode): ReactNode[] {
  return fillPlaces(lang.core.labelled, label, value)
}

/** The same where only a text can stand, as in a title. */
export function labelledText(label: string, value: string): string {
  return stringFormat(lang.core.labelled, label, value)
}
