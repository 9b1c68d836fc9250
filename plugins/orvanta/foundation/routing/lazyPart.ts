import { type ComponentType, createElement, lazy } from 'react'
import { ErrorLog } from '../utils/ErrorLog.ts'
import { LoadFailure } from './LoadFailure.tsx'

/**
 * A part of a page in a piece of code of its own. What can't be loaded is told, each in its place: React alone would take
 * the whole page away, with all that is written there.
 */
// biome-ignore lint/suspicious/noExplicitAny: as React's own
export function lazyPart<Part extends ComponentType<any>>(load: () => Promise<{ default: Part }>) {
  return lazy(() =>
    load().catch((error: unknown) => {
      ErrorLog.error('lazyPart -> load', error)
      return { default: (() => createElement(LoadFailure, { error })) as unknown as Part }
    }),
  )
}
