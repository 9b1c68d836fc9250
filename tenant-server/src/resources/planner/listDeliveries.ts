/*
 * Reads one class's assignment trackers for a span of time and reshapes each into a planner
 * record, so that a calendar can show them beside its stored events. Rights are judged tracker by
 * tracker.
 */
import type { SectionRecord } from '../../../contract/classes.ts'
import type { PlannerEventRecord } from '../../../contract/planner.ts'
import { selectTrackers } from '../assignments/records.ts'
import { findOwnResponse, mayManage } from '../assignments/rights.ts'
import type { Reader } from '../drive/core/Entry.ts'

/** The assignments that a class has in a time, as events: all for its teachers, for a student those that are hers. */
export function listDeliveries(reader: Reader, section: SectionRecord, from: number, to: number): PlannerEventRecord[] {
  // Two spans overlap when each starts before the other ends, so `to` is bound before `from`. A
  // tracker due exactly at `from` still counts.
  const where = 'class_id = ? AND start_date < ? AND due_date >= ?'
  return selectTrackers(reader.db, where, section.id, to, from).flatMap((tracker) => {
    const response = findOwnResponse(reader, tracker)
    // Without a response of their own, only those who may manage the tracker get it.
    if (!response && !mayManage(reader, tracker)) return []
    return {
      id: tracker.id,
      title: tracker.title,
      startDate: new Date(tracker.startDate).toISOString(),
      endDate: new Date(tracker.dueDate).toISOString(),
      unitId: section.id,
      unitType: 'SECTION',
      unitTitle: section.displayName,
      eventId: tracker.assignmentId,
      eventType: 'assignment',
      eventTitle: tracker.title,
      unitTrackerStatus: tracker.isClosed ? 'CLOSED' : 'OPEN',
      responseId: response?.id,
    }
  })
}
