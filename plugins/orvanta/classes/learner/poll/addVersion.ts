import type { WrittenAnswer } from './PollDrafts.ts'

/** How long the school still takes what was written before a poll's end. */
const LONGEST_AWAY = 60_000

export type Version = WrittenAnswer & { writtenAt: number }

/** What a learner has written, change by change, for as long as the poll may have ended meanwhile. */
export function addVersion(versions: readonly Version[], added: Version): Version[] {
  const oldest = versions.findLastIndex(({ writtenAt }) => writtenAt < added.writtenAt - LONGEST_AWAY)
  return [...versions.slice(Math.max(0, oldest)), added]
}
