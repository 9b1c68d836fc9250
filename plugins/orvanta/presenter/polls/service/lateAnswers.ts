import { Observable } from '#foundation/events/Observable.ts'

/** Tells of each answer that came in time, but was read only after its poll had stopped: large drawings take a while. */
export const lateAnswers = new Observable()
