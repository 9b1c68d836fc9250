import type { NewCard } from '#lesson/model/Lesson.ts'

export interface OptionAnswer {
  activityOptionId: string
  /** Where the option was put: the letter of a sorted place, or the place on a scale from 0. */
  matchingContainerName?: string | number | null
  macthingContainerAnswer?: string | null
}

/** The answer to one row or slot. */
export interface PartAnswer {
  activityId: string
  answer?: string
  optionAnswers?: OptionAnswer[]
}

/** What a student has answered; each type uses one of the four forms. */
export interface Answer {
  activityId?: string
  answer?: string
  /** A number as its student wrote it, where the page reads it otherwise than it looks, or not at all. */
  typed?: string
  optionAnswers?: OptionAnswer[]
  answers?: PartAnswer[]
  /** The whole card of a creative answer. */
  jsonAnswer?: NewCard
}

/** An answer, or just its text or its chosen options. */
export type CurrentAnswer = Answer | OptionAnswer[] | string | null

export function readAnswer(current?: CurrentAnswer): Answer {
  if (typeof current === 'string') return { answer: current }
  return Array.isArray(current) ? { optionAnswers: current } : (current ?? {})
}

export function chosenIds(answer?: Pick<Answer, 'optionAnswers'>): string[] {
  return answer?.optionAnswers?.map(({ activityOptionId }) => activityOptionId) ?? []
}

export function partOf(answer: Answer, activityId: string): PartAnswer | undefined {
  return answer.answers?.find((part) => part.activityId === activityId)
}

export function choosing(activityId: string, activityOptionId: string): PartAnswer {
  return { activityId, optionAnswers: [{ activityOptionId }] }
}

/** The answer can't be one to this question: it names something foreign, or something twice. */
export class InvalidAnswer extends Error {}

export function requireKnownIds(ids: readonly string[], known: readonly { id: string }[]): void {
  if (new Set(ids).size < ids.length) throw new InvalidAnswer('The answer names a part twice.')
  if (!ids.every((id) => known.some((record) => record.id === id)))
    throw new InvalidAnswer('The answer names a part that the question does not have.')
}
