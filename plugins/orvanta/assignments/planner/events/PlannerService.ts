/*
 * Sends the planner's requests to find, save and delete events, each as a post, with a pair of
 * dates bounding the search.
 */
import { post } from '#foundation/rest/post.ts'
import type { PlannerEventRecord, SentEvent } from '#tenant-server/contract/planner.ts'

/** The events and deliveries of the user's classes. */
export const PlannerService = {
  findEvents: (from: Date, to: Date) => post<PlannerEventRecord[]>('/planner/findEvents', { from, to }),
  saveEvent: (event: SentEvent) => post<PlannerEventRecord>('/planner/saveEvent', event),
  deleteEvent: (calendarId: string) => post('/planner/deleteEvent', { calendarId }),
}
