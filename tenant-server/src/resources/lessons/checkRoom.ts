import { getAllCards } from '#lesson/model/findCardById.ts'
import { isEraser } from '#lesson/model/isEraser.ts'
import type { Card, Lesson } from '#lesson/model/Lesson.ts'
import { LESSON_REFUSAL } from '#lesson/model/messages/findRefusal.ts'
import type { LessonMessage } from '#lesson/model/messages/LessonMessage.ts'
import { isRemoval } from '#lesson/model/messages/writtenOn.ts'
import { HEAVIEST_CARD, weightOf } from '#lesson/model/weightOf.ts'
import { spendOnWork } from '../../http/DailyAllowance.ts'
import { refusal } from '../../http/refusal.ts'
import type { Actor, Entry } from '../drive/core/Entry.ts'
import { countAdded } from './given.ts'
import { MOST_COMPONENTS } from './shapes.ts'

/** Bytes that students bring to a lesson, without its files: two hours of writing by hand. */
const LONGEST_OF_STUDENTS = 30_000_000
/** Of a lesson that students write: each change looks through all of them. */
const MOST_CARDS = 1000
/** So many times more than others may whoever erases, moves things or corrects a word: that works in a full lesson, too. */
const MENDING = 1.25
/** Bytes of a student's lesson that is as full as it gets. */
export const FULL_OF_STUDENTS = LONGEST_OF_STUDENTS * MENDING

interface Change {
  before: Lesson
  after: Lesson
  messages: readonly LessonMessage[]
}

/** Refuses messages for whose outcome the lesson has no room. */
export function checkRoom({ db, user, now }: Actor, entry: Entry, change: Change): void {
  checkCards(change)
  const { before, after, messages } = change
  if (user.type !== 'STUDENT' || messages.every(isRemoval)) return
  const { length } = JSON.stringify(messages)
  const isTooLong = length + countAdded(db, entry) > LONGEST_OF_STUDENTS * shareOf(messages)
  const count = getAllCards(after).length
  if (isTooLong || (count > MOST_CARDS && count > getAllCards(before).length))
    throw refusal(409, LESSON_REFUSAL.NO_ROOM)
  spendOnWork({ db, user, now }, length)
}

/** No card gets heavier than a page shows it soon. One that comes whole, as a copy does, is as heavy as it was elsewhere. */
export function checkCards({ before, after, messages }: Change): void {
  const twins = new Map(getAllCards(before).map((card) => [card.id, card]))
  const share = shareOf(messages)
  for (const card of getAllCards(after)) {
    const twin = twins.get(card.id)
    if (!twin || twin.components === card.components) continue
    const isTooMuch = (most: number, measure: (card: Card) => number) =>
      measure(card) > most * share && measure(card) > measure(twin)
    if (isTooMuch(MOST_COMPONENTS / MENDING, countComponents) || isTooMuch(HEAVIEST_CARD, weightOf))
      throw refusal(409, LESSON_REFUSAL.NO_ROOM)
  }
}

const countComponents = ({ components }: Card) => components.length

const shareOf = (messages: readonly LessonMessage[]) => (messages.every(isMending) ? MENDING : 1)

function isMending({ type, data }: LessonMessage): boolean {
  if (type === 'componentCreate') return isEraser(data.component)
  if (type === 'cardAddAnnotations') return data.components.every(isEraser)
  return /(Update|Sort)$/.test(type)
}
