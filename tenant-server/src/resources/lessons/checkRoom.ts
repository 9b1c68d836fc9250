import { sum } from '#foundation/utils/numbers.ts'
import { findCardById, getAllCards } from '#lesson/model/findCardById.ts'
import type { Card, Lesson } from '#lesson/model/Lesson.ts'
import { LESSON_REFUSAL } from '#lesson/model/messages/findRefusal.ts'
import type { LessonMessage } from '#lesson/model/messages/LessonMessage.ts'
import { isRemoval } from '#lesson/model/messages/writtenOn.ts'
import { spendOnWork } from '../../http/DailyAllowance.ts'
import { refusal } from '../../http/refusal.ts'
import { countGroup } from '../assignments/records.ts'
import type { Actor, Entry } from '../drive/core/Entry.ts'
import { checkCards } from './checkCards.ts'
import { countAdded } from './given.ts'
import { MOST_CARDS, MOST_COMPONENTS, MOST_OF_STUDENT } from './shapes.ts'
import { FOR_ERASING, isEraser, isErasing, LONGEST_OF_GROUP, takeRoom } from './takeRoom.ts'

/** Bytes of a student's lesson, without its files: some forty minutes of writing by hand. */
const LONGEST_OF_STUDENT = 10_000_000
const LONGEST_DESCRIPTION = 100_000

/** Refuses messages for whose outcome the lesson has no room. */
export function checkRoom(
  editor: Actor,
  entry: Entry,
  change: { before: Lesson; after: Lesson; messages: readonly LessonMessage[] },
): void {
  checkSize(editor, change.before, change.after)
  if (editor.user.type !== 'STUDENT') return
  checkLength(editor, entry, change.messages)
  takeRoom(editor, entry, change)
}

/** No page can show as much, and each later change of the card would keep others waiting. */
export function checkSize({ user }: Actor, before: Lesson, after: Lesson): void {
  const mostBesideErasers = MOST_COMPONENTS / (1 + FOR_ERASING)
  const isTooLarge = ({ id, components }: Card) =>
    components.length > mostBesideErasers &&
    components.length > (findCardById(before, id)?.components.length ?? 0) &&
    (components.length > MOST_COMPONENTS || components.filter((one) => !isEraser(one)).length > mostBesideErasers)
  if (getAllCards(after).some(isTooLarge)) throw refusal(409, LESSON_REFUSAL.NO_ROOM)
  if (user.type !== 'STUDENT') return
  const hasGrown = (most: number, measure: (lesson: Lesson) => number) =>
    measure(after) > most && measure(after) > measure(before)
  const isFull =
    hasGrown(MOST_CARDS, (lesson) => getAllCards(lesson).length) ||
    hasGrown(MOST_OF_STUDENT, (lesson) => sum(getAllCards(lesson).map(({ components }) => components.length)))
  if (isFull) throw refusal(409, LESSON_REFUSAL.NO_ROOM)
  if (hasGrown(LONGEST_DESCRIPTION, countDescription)) throw refusal(409, LESSON_REFUSAL.TOO_LARGE)
  checkCards(before, after)
}

/** Characters of what a lesson has beside its cards. */
function countDescription({ cards: _, theme: __, revision: ___, ...own }: Lesson): number {
  return JSON.stringify(own).length
}

/** Opening and copying a lesson keeps others waiting, the longer the longer it is. */
export function checkLength(editor: Actor, entry: Entry, added: readonly LessonMessage[]): void {
  if (added.every(isRemoval)) return
  const { length } = JSON.stringify(added)
  const members = countGroup(editor.db, entry.rootId)
  const most = members > 0 ? LONGEST_OF_GROUP : LONGEST_OF_STUDENT
  // In a group, `takeRoom` keeps this for the erasers.
  const longest = members > 1 || added.every(isMending) ? most * (1 + FOR_ERASING) : most
  if (length + countAdded(editor.db, entry) > longest) throw refusal(409, LESSON_REFUSAL.NO_ROOM)
  spendOnWork(editor, length)
}

/** In a full lesson its writer can still erase, move things and correct a word. */
const isMending = (message: LessonMessage) => isErasing(message) || /(Update|Sort)$/.test(message.type)
