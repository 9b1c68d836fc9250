/*
 * Builds the CSV file of a tracker's results, with its words in the reader's language. The scored
 * responses come in once, and groups are resolved within that list: a group has no row itself but
 * lends its members its name and feedback. Scores arrive already worked out, so nothing is
 * calculated here.
 */
import { fromAbsolute, toCalendarDateTime } from '@internationalized/date'
import { plainText } from '#question-types/rules/plainText.ts'
import server from '#strings/en-US/server.json'
import { translateInto } from '#strings/loadLocaleBundles.ts'
import { csvAnswer } from '../../csv/csvAnswer.ts'
import type { Store } from '../../store/Store.ts'
import { nameOfWork } from '../classes/nameOfWork.ts'
import { isLate, listScoredResponses, type Tracker } from './records.ts'

/**
 * Also the order of the columns: toRow has to list its values in the same order.
 */
const HEAD = ['student', 'group', 'status', 'turnedIn', 'late', 'score', 'maximum', 'feedback'] as const
const STATUS = { CREATED: 'notStarted', OPENED: 'inProgress', COMPLETED: 'turnedIn', REVIEWED: 'turnedIn' } as const

/** A row for each student, in the order of the scoring page, with the times as its reader's clock shows them. */
export async function exportResults(db: Store, tracker: Tracker, timeZone: string, language?: string) {
  const words = await translateInto(language, server.exports)
  const all = listScoredResponses(db, tracker)
  // The group's feedback comes first, then the student's own.
  const toRow = (student: (typeof all)[number], group?: (typeof all)[number]) => [
    student.name,
    group?.name,
    words[STATUS[student.status]],
    student.submittedAt === null ? '' : toClockTime(student.submittedAt, timeZone),
    isLate(tracker, student) ? words.yes : words.no,
    student.score,
    tracker.maxScore,
    plainText((group?.notes ?? '') + student.notes),
  ]
  // Starts from the responses outside any group record. One without a student is a group and is
  // replaced by its members, so a group without members leaves no row.
  const rows = all
    .filter(({ groupResponseId }) => !groupResponseId)
    .flatMap((top) =>
      top.studentId ? [toRow(top)] : all.filter((one) => one.groupResponseId === top.id).map((one) => toRow(one, top)),
    )
  return csvAnswer(
    `${nameOfWork(db, tracker.title, tracker.classId)}.csv`,
    [HEAD.map((key) => words[key]), ...rows],
    language,
  )
}

/** As spreadsheets of any language read it. */
const toClockTime = (time: number, timeZone: string) =>
  toCalendarDateTime(fromAbsolute(time, timeZone)).toString().replace('T', ' ').slice(0, 16)
