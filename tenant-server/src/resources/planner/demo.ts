/*
 * Puts one weekly practice series into a demo school's planner, running it through `saveEvent` as
 * the teacher, so it meets the same checks as an event sent by a page. The class and the lesson
 * are looked up in `db` and have to be there first.
 */
import { DAY, fromWallClock, toWallClock } from '#assignments/planner/events/wallClock.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { ownTimeZone } from '#foundation/utils/ownTimeZone.ts'
import { findUser } from '../../auth/users.ts'
import type { DemoSchool } from '../../seed/demoSchool.ts'
import { findClassByCode } from '../classes/records.ts'
import { saveEvent } from './saveEvent.ts'

const MINUTE = 60_000

/** Maths 5B practises fractions twice a week, since last month. */
export function addDemoEvents({ db, now, teacherId }: DemoSchool): void {
  const timeZone = ownTimeZone()
  // Four whole weeks back, as a day number on the wall clock. `at` adds minutes after that
  // midnight: 10 * 60 + 15 gives 10:15.
  const day = Math.floor(toWallClock(new Date(now).toISOString(), timeZone) / DAY) - 28
  const at = (minutes: number) => fromWallClock(day * DAY + minutes * MINUTE, timeZone)
  const lessonId = db.value<string>("SELECT id FROM drive_entry WHERE name = 'Fractions' AND object_type = 'LESSON'")
  saveEvent(
    { db, now, user: findUser(db, teacherId)!, newId: generateHouseId },
    {
      title: 'Practice hour',
      unitId: findClassByCode(db, 'MATH5')!.id,
      startDate: at(10 * 60 + 15),
      endDate: at(11 * 60),
      isAllDay: false,
      isPublic: true,
      timeZone,
      eventId: lessonId,
      recurrenceRule: 'RRULE:FREQ=WEEKLY;INTERVAL=1;BYDAY=TU,TH',
    },
  )
}
