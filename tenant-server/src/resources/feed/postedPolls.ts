import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import type { Card, NewCard } from '#lesson/model/Lesson.ts'
import { openCard } from '#lesson/model/storedForm.ts'
import { onOneLine } from '#question-types/rules/formulas/onOneLine.ts'
import type { Reader } from '../drive/core/Entry.ts'
import { isPollPostedTo } from './rights.ts'

const LONGEST_TITLE = 120

/** What a poll is called in the feed: its question, or the first words on its card. */
export function titleOfPoll(instructions: string, card: NewCard): string {
  const texts = openCard(card).components.filter(({ type }) => type === COMPONENT_TYPE.TEXT)
  const words = [instructions, ...texts.map(({ blob }) => blob.content)].map(onOneLine).find(Boolean)
  return words?.slice(0, LONGEST_TITLE) ?? ''
}

/** A polling card that shows one posted poll, under the poll's id: it needs no lesson, and the wheel's polls have none. */
export function findPostedPollCard(reader: Reader, pollId: string): Card | undefined {
  if (!reader.db.one('SELECT 1 FROM poll WHERE id = ?', pollId) || !isPollPostedTo(reader, pollId)) return undefined
  const anchor = { type: COMPONENT_TYPE.POLL, styles: { left: 0, top: 0 }, blob: { bubbleMetadata: { pollId } } }
  return openCard({ id: pollId, type: 'POLL', visible: true, components: [anchor] })
}
