import { Observable } from './Observable.ts'

/** Notices that concern the whole application, such as the network's coming and going. */
export const AppEventBus = new Observable()

/** What the interactive board and the students' handsets report. */
export const BoardEventBus = new Observable()
