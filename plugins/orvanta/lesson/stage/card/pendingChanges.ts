import { action, observable } from 'mobx'
import type { Lesson } from '../../model/Lesson.ts'

const holders = new Set<Holder>()
const waiting = observable.set<object>(undefined, { deep: false })

/** Whether something that has been drawn or typed waits for its report: it can be undone already. */
export const hasPendingChanges = (): boolean => waiting.size > 0

/** Told by whoever keeps edits back, when there are some and when they have been reported. */
export const notePendingChanges = action((holder: object, isWaiting: boolean): void => {
  if (isWaiting) waiting.add(holder)
  else waiting.delete(holder)
})

interface Holder {
  flush(): void
  reportFinished?(): void
}

/**
 * For whoever keeps edits back for a while, such as queued ink and typed text. `reportFinished` leaves what the user is
 * just at, such as the stroke under the pen. The answer ends the registration.
 */
export function registerPendingChanges(flush: () => void, reportFinished?: () => void): () => void {
  const holder = { flush, reportFinished }
  if (holders.size === 0) watchPage('addEventListener')
  holders.add(holder)
  return () => {
    holders.delete(holder)
    if (holders.size === 0) watchPage('removeEventListener')
  }
}

/** Has every edit that is still kept back on this page reported now, each to its own card. */
export function flushPendingChanges(): void {
  for (const { flush } of [...holders]) flush()
}

/** The same for all that is finished, without a break in what the user is just doing. */
export function reportFinishedChanges(): void {
  for (const { reportFinished } of [...holders]) reportFinished?.()
}

const forms = new Map<() => void, Partial<Lesson>>()

/**
 * For a form beside the card, where its user presses Save or Cancel: `save` is called when the whole lesson is saved or
 * left before that, and `draft` is what the lesson would get. The answer ends the registration.
 */
export function registerForm(save: () => void, draft: Partial<Lesson>): () => void {
  forms.set(save, draft)
  return () => void forms.delete(save)
}

/** What was written in open forms and is in no lesson yet. */
export function readDraft(): Partial<Lesson> | undefined {
  return forms.size > 0 ? Object.assign({}, ...forms.values()) : undefined
}

/** All that the user has done on this page, also what was written in a form that is still open. */
export function flushWholePage(): void {
  for (const save of [...forms.keys()]) save()
  flushPendingChanges()
}

/** A closing tab still sends what is reported before it goes; a hidden one on a phone may never run again. */
function watchPage(how: 'addEventListener' | 'removeEventListener'): void {
  for (const name of ['beforeunload', 'pagehide', 'visibilitychange']) window[how](name, flushPendingChanges, true)
  window[how]('pointerdown', handlePress, true)
}

/** What is pressed beside a card works on all that was drawn and typed until then, such as the tools that clear it. */
function handlePress({ target }: Event): void {
  if (!(target as Element).closest?.('.card')) reportFinishedChanges()
}
