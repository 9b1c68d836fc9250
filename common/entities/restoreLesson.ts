/*
 * Makes a stored lesson editable, changing it in place. Cards are restored in order, so that each
 * has an id before segments, tracks and the cover refer to it. Components follow with their cards,
 * nested ones included, and files found in `resources` replace the stored addresses.
 */
import {
  allCards,
  forEachInActions,
  type LessonCard,
  type LessonComponent,
  type LessonDocument,
} from './LessonDocument.ts'
import { resourceIdIn, resourceIdOfFile } from './resourceAddress.ts'

/** The addresses of a resource's files on this computer. */
export interface LocalResource {
  url: string
  thumbnail: string
}

/**
 * Gives a lesson from a file what it needs to be edited: files come in both forms, so it keeps the ids that are there,
 * takes back those that became hints, and makes the rest.
 */
export function restoreLesson(
  lesson: LessonDocument,
  id: string,
  resources: ReadonlyMap<string, LocalResource> = new Map(),
): LessonDocument & { id: string } {
  const cards = lesson.cards ?? []
  // Leads from each name a segment card was known by to its present id.
  const segments = new Map<string, string>()
  let segmentId: string | undefined
  for (const card of cards) {
    const cardId = restoreCard(card, resources)
    if (card.segment && card.type !== 'SEGMENT') {
      // If a segment card now has the id `n1` and the `transientId` `s1`, a card naming `s1` gets
      // `n1`. An unknown name falls back to the nearest segment card above, and without one to
      // null.
      card.segment.id = segments.get(card.segment.id ?? '') ?? segmentId ?? null
    } else {
      segmentId = cardId
      for (const name of [cardId, card.transientId]) if (name) segments.set(name, cardId)
    }
    for (const track of card.tracks ?? []) {
      restoreCard(track, resources)
      if (track.teacherCard && !track.teacherCard.id) track.teacherCard.id = cardId
    }
  }
  for (const { blob } of allCards(lesson).flatMap(({ components }) => components ?? [])) {
    if (blob?.learningActivityId) blob.desktopLessonFolder = lesson.lessonContainerFolder
  }
  // The search waits until the cards have their ids back, since the hint holds an id from before
  // the upload.
  const cover = cards.find((card) => lesson.sourceCoverCardId && card.id === lesson.sourceCoverCardId)
  if (!lesson.coverCard && cover?.id) lesson.coverCard = { id: cover.id }
  return Object.assign(lesson, { id: lesson.id || id })
}

function restoreCard(card: LessonCard, resources: ReadonlyMap<string, LocalResource>): string {
  // The present id comes first, then the hint, and a random one is the last resort.
  const id = card.id || card.clonedSourceCardId || crypto.randomUUID()
  card.id = id
  card.components?.forEach((component) => {
    restoreComponent(component, resources)
  })
  const background = resources.get(resourceOf(card.styles?.backgroundImage) ?? '')
  if (background) {
    // A background was found, so the style is a string. Its form, wrapped in `url()` or bare, is
    // kept.
    const isWrapped = card.styles!.backgroundImage!.startsWith('url(')
    card.styles!.backgroundImage = isWrapped ? `url(${background.url})` : background.url
    card._bgLocalPath = background.url
  }
  return id
}

function restoreComponent(component: LessonComponent, resources: ReadonlyMap<string, LocalResource>): void {
  component.id ||= component.clonedSourceComponentId || crypto.randomUUID()
  delete component.clonedSourceComponentId
  const { blob, resource, childComponents } = component
  childComponents?.forEach((child) => {
    restoreComponent(child, resources)
  })
  forEachInActions(blob?.actions, (record) => {
    const sound = resources.get(resourceOf(record.sound ?? record.url) ?? '')
    // A record with `sound` keeps that address and gets the local one beside it; otherwise `url`
    // itself is replaced.
    if (sound) record[record.sound ? '_localPath' : 'url'] = sound.url
  })
  // The explicit ids go before the one read from the address. The local `url` and `thumbnail`
  // override those of the blob, and a missing blob is created.
  const files = resources.get(resource?.id || blob?.resourceId || resourceOf(blob?.url) || '')
  if (files) component.blob = { ...blob, ...files }
}

const resourceOf = (address: unknown) => resourceIdIn(address) ?? resourceIdOfFile(address)
