import { formatNumber } from '#foundation/locale/formatNumber.ts'
import { labelledText } from '#foundation/locale/labelled.ts'
import { listNames } from '#foundation/locale/listNames.ts'
import type { QuestionResponse } from '../../session/sessionRecords.ts'
import {
  answerTextOf,
  chosenOptionOf,
  foldAnswer,
  latestResponses,
  numberOf,
  type PollRecord,
  studentKeyOf,
} from './PollRecord.ts'
import { FIVE_COLORS, looksOf } from './pollKinds.ts'
import { listLetters, textOf } from './pollOptions.ts'

/** One answer, and who has given it. */
export interface Column {
  id: string
  label: string
  count: number
  color: string
  names: string[]
}

export function barColorsForPollType(typeId: string | undefined): readonly string[] {
  return looksOf(typeId)?.colors ?? ['#CCC']
}

/** A column for each option. Only a student's last choice counts. */
export function countOptions({ activityType, activityOptions = [], responses = [] }: PollRecord): Column[] {
  const colors = barColorsForPollType(activityType?.id)
  const letters = listLetters()
  const valid = responses.filter((response) => activityOptions.some(({ id }) => id === chosenOptionOf(response)))
  const latest = latestResponses(valid)
  return activityOptions.map((option, index) => {
    const { id } = option
    const names = latest.filter((response) => chosenOptionOf(response) === id).map(nameOf)
    const label = textOf(option) || (letters[index] ?? '')
    return { id, label, names, count: names.length, color: colors[index % colors.length]! }
  })
}

/**
 * A column for each option, or for each different answer: numbers by their size, texts with the most frequent first.
 * Every word of a word seed counts, and else a student's last answer.
 */
export function countAnswers(poll: PollRecord): Column[] {
  if (poll.activityOptions?.length) return countOptions(poll)
  const { answer, isSeveral } = looksOf(poll.activityType?.id) ?? {}
  const groups = new Map<string, Omit<Column, 'color' | 'count'> & { size: number }>()
  for (const response of isSeveral ? (poll.responses ?? []) : latestResponses(poll.responses)) {
    const label = answerTextOf(poll, response)
    const id = foldAnswer(label)
    const group = groups.get(id) ?? { id, label, size: numberOf(response.answer) ?? 0, names: [] }
    groups.set(id, { ...group, names: [...group.names, nameOf(response)] })
  }
  return [...groups.values()]
    .sort((a, b) => (answer === 'number' ? a.size - b.size : b.names.length - a.names.length))
    .map(({ size: _, ...group }, index) => ({
      ...group,
      count: group.names.length,
      color: FIVE_COLORS[index % FIVE_COLORS.length]!,
    }))
}

/** What a chart of them shows, for whoever hears it: "Yes: 0, No: 2". */
export function sayColumns(columns: readonly Column[], showNames = false): string {
  const counts = columns.map(({ label, count, names }) => {
    const said = labelledText(label, formatNumber(count))
    return showNames && names.length > 0 ? `${said} (${listNames(names)})` : said
  })
  return listNames(counts, true)
}

export function nameOf(response: QuestionResponse): string {
  return response.userName || studentKeyOf(response)
}
