import { outermost, withMembers } from '../commands/groupComponents.ts'
import { applyChanges } from './applyChanges.ts'
import type { Component } from './Component.ts'
import { isPollCard } from './cardKinds.ts'
import { diffProperties } from './diffProperties.ts'
import { findCardById, findCardOfComponent, getAllCards } from './findCardById.ts'
import type { Card, Lesson } from './Lesson.ts'
import type { LessonMessage } from './messages/LessonMessage.ts'
import { namedByMessage } from './messages/namedByMessage.ts'
import { isRemoval, writtenOn } from './messages/writtenOn.ts'

/**
 * How a component differs from the lesson as it is written, where a class or a preview plays with that. With neither version,
 * the component or the card of that id was made there to stay in the lesson, and so does all that is done to it.
 */
export interface PlayedComponent {
  id: string
  cardId: string
  /** Its written place on the card. */
  index?: number
  /** As it was written when it was last played with; none for what came by playing. */
  was?: Component
  /** As playing has left it; none for what it has removed. */
  became?: Component
}

/** The lesson as it is played with, and what makes the difference, by the components' ids. */
export interface PlayedLesson<Shown extends Lesson = Lesson> {
  lesson: Shown
  changes: ReadonlyMap<string, PlayedComponent>
}

const isMadeToStay = (change: PlayedComponent | undefined) => change !== undefined && !change.was && !change.became

/** The written lesson as it is played with, and with all that has been edited meanwhile. */
export function withPlayed<Written extends Lesson>(lesson: Written, changes: Iterable<PlayedComponent>): Written {
  const byCard = new Map<string, PlayedComponent[]>()
  for (const change of changes) {
    if (isMadeToStay(change)) continue
    const own = byCard.get(change.cardId)
    if (own) own.push(change)
    else byCard.set(change.cardId, [change])
  }
  const show = (card: Card): Card => {
    const own = byCard.get(card.id)
    const tracks = card.tracks?.some(({ id }) => byCard.has(id)) ? card.tracks.map(show) : card.tracks
    if (!own) return tracks === card.tracks ? card : { ...card, tracks }
    const known = new Map(own.map((change) => [change.id, change]))
    const present = new Set(card.components.map(({ id }) => id))
    const components = card.components.flatMap((component) => {
      const { was, became } = known.get(component.id) ?? { became: component }
      return became ? (was ? changedAlike(component, was, became) : became) : []
    })
    const added = own
      .filter(({ id, was, became }) => became && !was && !present.has(id))
      .sort((a, b) => (a.index ?? 0) - (b.index ?? 0))
    for (const { index = components.length, became } of added) components.splice(index, 0, became!)
    return { ...card, ...(tracks && { tracks }), components }
  }
  return byCard.size > 0 ? { ...lesson, cards: lesson.cards.map(show) } : lesson
}

/** The other way round: the lesson as it is written. */
export function withoutPlayed({ lesson, changes }: PlayedLesson): Lesson {
  const back = [...changes.values()].map(({ was, became, ...place }) => ({ ...place, was: became, became: was }))
  return withPlayed(lesson, back)
}

/** What there is to remember of a change that only plays: each component that it has touched, beside how that is written. */
export function notePlayed(before: Lesson, after: Lesson, written: Lesson): PlayedComponent[] {
  const twins = new Map(getAllCards(before).map((card) => [card.id, card.components]))
  return getAllCards(after).flatMap(({ id: cardId, components }) => {
    const old = twins.get(cardId) ?? []
    if (old === components) return []
    const places = new Map(findCardById(written, cardId)?.components.map((was, index) => [was.id, { was, index }]))
    const [had, has] = [new Map(old.map((one) => [one.id, one])), new Map(components.map((one) => [one.id, one]))]
    const touched = [...new Set([...had.keys(), ...has.keys()])].filter((id) => had.get(id) !== has.get(id))
    return touched.map((id) => ({ id, cardId, ...places.get(id), became: has.get(id) }))
  })
}

/**
 * Whether a change belongs to the lesson: what is typed, drawn and added does, and so does whatever is done to that in the
 * same class. A copy that the class has made of a piece is only played with until somebody writes in it.
 */
export function isWriting(played: PlayedLesson, message: LessonMessage, isPlayed: boolean): boolean {
  const { lesson, changes } = played
  const named = namedByMessage(message)
  if (!isPlayed) {
    const copies = findCopies(played, message)
    return named.length === 0 || copies.length < named.length || writtenOn(message).length > 0
  }
  const isOfLesson = (card: Card | undefined) => isPollCard(card) || isMadeToStay(changes.get(card?.id ?? ''))
  const { cardId } = Object(message.data)
  if (named.length === 0) return Boolean(cardId) && isOfLesson(findCardById(lesson, cardId))
  return named.every((id) => isMadeToStay(changes.get(id)) || isOfLesson(findCardOfComponent(lesson, id)))
}

/** What was only played with until this message writes in it, and what there is to remember once all of that is in the lesson. */
export function noteWriting(played: PlayedLesson, message: LessonMessage) {
  const found = writtenOn(message).map((id) => findWrittenPiece(played, id))
  const [piece, stack] = [found.flatMap(({ piece }) => piece), found.flatMap(({ stack }) => stack)]
  const gone = isRemoval(message) ? findCopies(played, message) : []
  const made = [...piece, ...gone, ...madeBy(message)].map(({ id, cardId }) => ({ id, cardId }))
  return { written: [...piece, ...stack], latest: [...stack.map((one) => ({ ...one, was: one.became })), ...made] }
}

/**
 * The piece in which somebody writes, with all its members, if it is a copy that came by playing. Of a stack that clones on
 * drag, the first piece pulled off is the lesson's own, and a copy lies in its place: that `stack` comes along.
 */
function findWrittenPiece({ lesson, changes }: PlayedLesson, id: string) {
  const components = findCardOfComponent(lesson, id)?.components ?? []
  const isCopy = (one: Component) => isCopied(changes.get(one.id))
  const piece = outermost(components).find((one) => withMembers(components, [one]).some((member) => member.id === id))
  const place = piece && changes.get(piece.id)?.was?.blob.targetId
  const stack = components.filter((one) => place && one.blob.targetId === place && isCopy(one))
  const notesOf = (chosen: Component[]) => withMembers(components, chosen).flatMap((one) => changes.get(one.id) ?? [])
  return { piece: notesOf(piece && (stack.length > 0 || isCopy(piece)) ? [piece] : []), stack: notesOf(stack) }
}

const isCopied = (change: PlayedComponent | undefined) => Boolean(change?.became && !change.was)

/** Of the components that a message names, those which came by playing. */
function findCopies({ changes }: PlayedLesson, message: LessonMessage): PlayedComponent[] {
  return namedByMessage(message)
    .flatMap((id) => changes.get(id) ?? [])
    .filter(isCopied)
}

function madeBy({ type, data }: LessonMessage): PlayedComponent[] {
  const made = (cardId: string | undefined, ids: (string | undefined)[]) =>
    ids.flatMap((id) => (id ? { id, cardId: cardId ?? id } : []))
  switch (type) {
    case 'cardCreate':
      return made(undefined, [data.card.id])
    case 'cardClone':
      return made(undefined, [data.cloneId])
    case 'componentCreate':
      return made(data.cardId, [data.component.id])
    case 'componentGroupCreate':
      return made(data.cardId, [data.id])
    case 'componentBatchCreate':
    case 'cardAddAnnotations':
      return made(
        data.cardId,
        data.components.map(({ id }) => id),
      )
    default:
      return []
  }
}

/** The component as it is now, with what differs between two versions of it, unless that has been edited since. */
function changedAlike(now: Component, was: Component, became: Component): Component {
  const change = <Fields extends object>(record: Fields, from: Fields, to: Fields) => {
    const changes = diffProperties(from, to)
    // Ink that has only been moved is long to compare.
    const edited = changes.length > 0 ? diffProperties(from, record).map(({ property }) => property) : []
    return applyChanges(
      record,
      changes.filter(({ property }) => !edited.includes(property)),
    )
  }
  return {
    ...now,
    ...(now.ordinal === was.ordinal && { ordinal: became.ordinal }),
    styles: change(now.styles, was.styles, became.styles),
    blob: change(now.blob, was.blob, became.blob),
  }
}
