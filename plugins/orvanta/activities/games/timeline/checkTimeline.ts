/*
 * Checks a timeline's rows before they are played and settles which mode they are in. The mode
 * decides what a row needs: a text label in label mode, otherwise a time that can be read, with
 * the label optional.
 */
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { ACTIVITY_CONSTANTS } from '../../ACTIVITY_CONSTANTS.ts'
import { dateFormat, MOON_LANDING } from '../../builder/fields/typedTimes.ts'
import { checkRows } from '../../document/checkRows.ts'
import type { ActivityBlob, ActivityProblem, BuilderBlob } from '../../document/LearningActivity.ts'
import { readStoredDate } from '../../document/storedDates.ts'

const LIMITS = ACTIVITY_CONSTANTS.GAMES.TIMELINE

export type TimelineMode = keyof typeof LIMITS.MODE

export function checkTimeline(blob: BuilderBlob): ActivityProblem[] {
  const mode = timelineModeOf(blob)
  if (mode === 'LABEL') return checkRows(blob, [0, { column: 2, isText: true }], LIMITS)
  const { noDate, noYear } = lang.activity.problems
  // The row is filled in later.
  const fault = mode === 'DATE' ? stringFormat(noDate, '{0}', dateFormat().show(MOON_LANDING)) : noYear
  // In both year and date mode the text is read by the same function, and just the message
  // differs.
  const time = { column: 3, isOptional: true, check: (text: string) => (readStoredDate(text) ? undefined : fault) }
  return checkRows(blob, [0, { column: 2, isOptional: true }, time], LIMITS)
}

/**
 * A missing or unknown mode becomes YEAR, so callers always get one of three values.
 */
export function timelineModeOf({ timelineMode }: ActivityBlob): TimelineMode {
  return timelineMode === 'DATE' || timelineMode === 'LABEL' ? timelineMode : 'YEAR'
}
