import type { Display, Screen } from './types.ts'
import { displayOf } from './windowRules.ts'

/** Answers from what is known of the displays at the time. */
export function createScreen(displays: () => readonly Display[]): Screen {
  const primary = () => displays()[0]!
  return { primary, displays, displayOf: (place) => displayOf(place, displays()) ?? primary() }
}
