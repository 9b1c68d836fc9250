import { formatUserFullname } from '#foundation/users/userNames.ts'
import { getCardTargetId, getOnSuccess, getRuntime } from '#lesson/model/actions/runtime.ts'
import { isHiddenCard, isPollCard } from '#lesson/model/cardKinds.ts'
import { getAllCards } from '#lesson/model/findCardById.ts'
import type { Card, NewLesson } from '#lesson/model/Lesson.ts'
import { storeCard, storeComponent } from '#lesson/model/storedForm.ts'
import { findUser } from '../../auth/users.ts'
import { LongJson } from '../../http/LongJson.ts'
import type { Entry, Reader } from '../drive/core/Entry.ts'
import { PROPERTY_FIELDS } from '../drive/core/properties.ts'
import { rightsOf } from '../drive/core/rightsOf.ts'
import { toWire } from '../drive/core/toWire.ts'
import { readOnBoard } from './boards.ts'
import { nameSessions } from './pollSessions.ts'
import { readLesson } from './records.ts'
import { mayEditLesson } from './rights.ts'

/** The properties of a lesson that its entry keeps. */
export const ENTRY_PROPERTIES: readonly string[] = ['name', ...Object.keys(PROPERTY_FIELDS)]

const ENTRY_FACTS = 'objectId categoryObjectId authorAndOwner protectedObject openCollaboration createdOn lastUpdatedOn'

/** A lesson as this reader gets it: its entry, its own fields and its cards in the stored form. */
export function lessonToWire(reader: Reader, entry: Entry): NewLesson {
  const { cards, ...properties } = describeLesson(reader, entry)
  return { ...properties, cards: cards.map((card) => storeCard(card)) }
}

/** The same as an answer, which may have many cards. */
export function lessonToSend(reader: Reader, entry: Entry, board?: string) {
  const { cards, ...properties } = describeLesson(reader, entry, board)
  return { ...properties, cards: listToSend(cards, storeCard) }
}

/** A card as an answer, which may hold photos. */
export function cardToSend({ components, ...card }: Card) {
  return { ...storeCard(card), components: listToSend(components, storeComponent) }
}

function listToSend<Item>(items: readonly Item[], store: (item: Item) => unknown): LongJson {
  return LongJson.list(function* () {
    for (const item of items) yield JSON.stringify(store(item))
  })
}

/** With the cards as the server works with them. */
export function describeLesson(reader: Reader, entry: Entry, board?: string) {
  const { db, user } = reader
  const rights = rightsOf(reader, entry)
  const wire: Record<string, unknown> = toWire(reader, entry, rights)
  const fields = [...ENTRY_PROPERTIES, ...ENTRY_FACTS.split(' ')].filter((field) => wire[field] != null)
  const { cards = [], ...own } =
    (board && user ? readOnBoard(db, entry.objectId, user.id, board) : readLesson(db, entry.objectId)) ?? {}
  const author = entry.authorId ? findUser(db, entry.authorId) : undefined
  const editAccess = mayEditLesson(reader, entry)
  return {
    ...own,
    ...Object.fromEntries(fields.map((field) => [field, wire[field]])),
    id: entry.objectId,
    authorId: author?.id,
    userFullName: author && formatUserFullname(author),
    editAccess,
    collaborationAccess: editAccess,
    cards: nameSessions(db, rights.answers ? cards : cardsForStudents(cards)),
  }
}

/** Neither notes nor polls, and of the hidden cards only those to which a button leads. */
export function cardsForStudents(cards: Card[]): Card[] {
  const buttons = getAllCards({ cards }).flatMap(({ components }) => components.map(getRuntime))
  const goals = new Set(buttons.flatMap(getOnSuccess).flatMap(({ cardId }) => cardId ?? []))
  const isGoal = (card: Card) => goals.has(card.id) || goals.has(getCardTargetId(card)!)
  return cards.filter((card) => !isPollCard(card) && (!isHiddenCard(card) || isGoal(card))).map(withoutNotes)
}

export function withoutNotes({ notes: _, ...card }: Card): Card {
  return { ...card, ...(card.tracks && { tracks: card.tracks.map(withoutNotes) }) }
}
