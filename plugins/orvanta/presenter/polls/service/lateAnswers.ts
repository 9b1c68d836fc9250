import { Observable } from '#foundation/events/Observable.ts'

/** Tells of each answer that was read only after its poll: one that came just before the stop, or a long drawing. */
export const lateAnswers = new Observable()
