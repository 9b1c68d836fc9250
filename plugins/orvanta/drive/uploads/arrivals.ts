import { observable } from 'mobx'
import { Observable } from '#foundation/events/Observable.ts'
import type { RawResource } from '../services/DriveResource.ts'

export interface Arrival {
  item: RawResource
  /** The user has pressed nothing since it was begun. */
  isAwaited: boolean
}

/** Tells of each row that an upload, an import or a copy has brought into a folder, whichever page has started it. */
export const arrivals = new Observable()

/** Tells that the user has chosen something of the drive, and so has read what came of an upload. */
export const choices = new Observable()

/** The ids of the files that are being made into lessons. */
export const converting = observable.set<string>()

/** Tells once whether the user still waits: whoever has pressed something since is at something else. */
export function noteWaiting(): () => boolean {
  let isWaiting = true
  const end = () => {
    const before = isWaiting
    isWaiting = false
    return before
  }
  for (const type of ['pointerdown', 'keydown']) addEventListener(type, end, { capture: true, once: true })
  return end
}
