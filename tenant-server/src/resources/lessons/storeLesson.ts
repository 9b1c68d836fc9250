import { CARD_TYPE } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { isSegmentCard } from '#lesson/model/cardKinds.ts'
import { cloneCard } from '#lesson/model/cloneCard.ts'
import { getAllCards } from '#lesson/model/findCardById.ts'
import type { Card, Lesson, LessonTheme, NewCard, NewLesson } from '#lesson/model/Lesson.ts'
import { openLesson } from '#lesson/model/openLesson.ts'
import { openCard, storeCard, withoutPageKeys } from '#lesson/model/storedForm.ts'
import type { Store } from '../../store/Store.ts'
import { inTurn } from '../../work/inTurn.ts'
import { letOthersPass } from '../../work/letOthersPass.ts'
import { addEntry } from '../drive/core/addEntry.ts'
import type { Destination } from '../drive/core/destination.ts'
import type { Actor, Entry } from '../drive/core/Entry.ts'
import { nameFiles } from '../drive/core/files.ts'
import { replaceActivityIds } from '../learningActivities/activityIds.ts'
import { holdActivities, holdActivity, ownForeignActivities } from '../learningActivities/inLessons.ts'
import { findThemeRow } from '../themes/readTheme.ts'
import { mayReadTheme } from '../themes/rights.ts'
import { cleanCard } from './cleanTexts.ts'
import { FIRST_TITLES } from './firstTitles.ts'
import { withLearnersPictures } from './learnersPictures.ts'
import { splitProperties } from './properties.ts'
import { readLesson, readLessonTheme, writeAhead, writeLesson } from './records.ts'
import { cardsForStudents } from './toWire.ts'

/** Milliseconds after which others have their turn. */
const SLICE = 10
const UNTITLED = 'Untitled Lesson'

/** Stores a new lesson with its entry in the drive. Whatever has no id gets one; an id that is in use is refused. */
export function storeLesson(
  actor: Actor,
  sent: NewLesson,
  destination: Destination = {},
  titles = FIRST_TITLES,
): Entry {
  const { own: _, name = UNTITLED, ...facts } = splitProperties(sent)
  const objectId = sent.id || actor.newId()
  return actor.db.together(() => {
    const entry = addEntry(actor, { ...destination, ...facts, objectType: 'LESSON', objectId, name })
    storeLessonContent(actor, entry, sent, titles)
    return entry
  })
}

/** The same for an entry that stands already. Without cards the lesson gets a segment and an empty card. */
export function storeLessonContent(actor: Actor, entry: Entry, sent: NewLesson, titles = FIRST_TITLES): void {
  const { type, styles, temporary, coverCard } = sent
  const cover = coverCard?.id ? { id: coverCard.id } : undefined
  const own = withoutPageKeys({ ...splitProperties(sent).own, type, styles, temporary, coverCard: cover }) as NewLesson
  const theme = sent.theme && { theme: findUsableTheme(actor, sent.theme.id) ?? sent.theme }
  const content = { ...own, id: entry.objectId, cards: readCards(sent, titles), ...theme, revision: 0 }
  const isOfStudent = actor.user.type === 'STUDENT'
  const lesson = isOfStudent ? withLearnersPictures(actor, content) : content
  const { fileIds, activityIds } = writeLesson(actor.db, undefined, lesson)
  nameFiles(actor, entry, fileIds, { keep: true })
  const cards = ownForeignActivities(actor, entry, lesson.cards, [...activityIds])
  const named = cards === lesson.cards ? activityIds : writeLesson(actor.db, lesson, { ...lesson, cards }).activityIds
  holdActivities(actor, lesson.id, named)
}

/** The cards that a page has sent, complete and cleaned. */
export function readCards(sent: NewLesson, titles = FIRST_TITLES): Card[] {
  return (sent.cards && readAhead.get(sent.cards)) ?? openLesson({ cards: listCards(sent, titles).map(readCard) }).cards
}

const readAhead = new WeakMap<NewCard[], Card[]>()

/** Makes the cards ready before the transaction that stores them, while others have their turn. */
export async function readCardsAhead(sent: NewLesson, withCleaned: (read: () => void) => void): Promise<void> {
  const waiting = listCards(sent, FIRST_TITLES).reverse()
  const cards: Card[] = []
  const readSome = () => {
    const end = performance.now() + SLICE
    while (waiting.length > 0 && performance.now() < end) cards.push(openCard(readCard(waiting.pop()!)))
  }
  while (waiting.length > 0) {
    withCleaned(readSome)
    if (waiting.length > 0) await letOthersPass()
  }
  const lesson = openLesson({ cards })
  await inTurn(getAllCards(lesson), ({ components }) => writeAhead(components))
  if (sent.cards) readAhead.set(sent.cards, lesson.cards)
}

/** A new lesson begins with a segment. */
function listCards(sent: NewLesson, titles: typeof FIRST_TITLES): NewCard[] {
  const cards = sent.cards?.length ? sent.cards : [{ type: CARD_TYPE.TEACHER, visible: true, autoSend: true }]
  const first = isSegmentCard(cards[0]) ? [] : [{ type: CARD_TYPE.SEGMENT, name: titles.section, visible: true }]
  return [...first, ...cards]
}

const readCard = (card: NewCard) => cleanCard(storeCard(card))

export function findUsableTheme(actor: Actor, id: string): LessonTheme | undefined {
  const row = findThemeRow(actor.db, id)
  return row && mayReadTheme(actor, row) ? readLessonTheme(actor.db, id) : undefined
}

/**
 * Stores a copy under the id of a new entry, with all ids new and without the assessment. Answers with the new id of
 * each card. `activityIds` names the copy of each activity. To copy a lesson together with its entry and all that it
 * holds, ask the drive's `copyEntry`.
 */
export function copyLesson(
  db: Store,
  fromId: string,
  toId: string,
  { withAnswers = true, activityIds = new Map<string, string>() } = {},
): Map<string, string> {
  const original = readLesson(db, fromId)
  if (!original) return new Map()
  const { assessment: _, temporary: __, coverCard, theme, ...own } = original
  const { cards, ids } = withNewIds(withAnswers ? original.cards : cardsForStudents(original.cards))
  const coverId = ids.get(coverCard?.id ?? '')
  const rest = { ...(theme && { theme }), ...(coverId && { coverCard: { id: coverId } }) }
  writeLesson(db, undefined, { ...own, ...rest, id: toId, cards: replaceActivityIds(cards, activityIds), revision: 0 })
  for (const id of activityIds.values()) holdActivity(db, toId, id)
  return ids
}

/** The cards as another lesson may hold them, and the new id of each. */
export function withNewIds(originals: Card[]): { cards: Card[]; ids: Map<string, string> } {
  const { cards }: Lesson = openLesson({ cards: originals.map((card) => keepTargetIds(card, cloneCard(card))) })
  const newIds = getAllCards({ cards }).map(({ id }) => id)
  return { cards, ids: new Map(getAllCards({ cards: originals }).map(({ id }, index) => [id, newIds[index]!])) }
}

/** Go-to-card actions name cards by them. */
function keepTargetIds(original: Card, copy: Card): Card {
  const tracks = copy.tracks?.map((track, index) => keepTargetIds(original.tracks![index]!, track))
  return { ...copy, styles: original.styles, ...(tracks && { tracks }) }
}
