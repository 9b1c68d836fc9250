import { type ComponentType, createElement, lazy } from 'react'
import { ErrorLog } from '../utils/ErrorLog.ts'
import { LoadFailure } from './LoadFailure.tsx'
import { untilLoaded } from './untilLoaded.ts'

/**
 * A part of a page in a piece of code of its own. While the school can't be reached it waits, and what can't be loaded is
 * told, each in its place: React alone would take the whole page away, with all that is written there.
 */
// biome-ignore lint/suspicious/noExplicitAny: as React's own
export function lazyPart<Part extends ComponentType<any>>(load: () => Promise<{ default: Part }>) {
  return lazy(() =>
    untilLoaded(load).catch((error: unknown) => {
      ErrorLog.error('lazyPart -> load', error)
      return { default: (() => createElement(LoadFailure, { error })) as unknown as Part }
    }),
  )
}
