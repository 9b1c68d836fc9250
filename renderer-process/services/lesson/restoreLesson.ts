import { resourceIdIn } from '../resourceAddress.ts'
import type { LessonCard, LessonComponent, LessonDocument } from './LessonDocument.ts'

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
  const segments = new Map<string, string>()
  let segmentId: string | undefined
  for (const card of cards) {
    const cardId = restoreCard(card, resources)
    if (card.segment && card.type !== 'SEGMENT') {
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
  const cover = cards.find((card) => lesson.sourceCoverCardId && card.id === lesson.sourceCoverCardId)
  if (!lesson.coverCard && cover?.id) lesson.coverCard = { id: cover.id }
  return Object.assign(lesson, { id: lesson.id || id })
}

function restoreCard(card: LessonCard, resources: ReadonlyMap<string, LocalResource>): string {
  const id = card.id || card.clonedSourceCardId || crypto.randomUUID()
  card.id = id
  card.components?.forEach((component) => {
    restoreComponent(component, resources)
  })
  const background = resources.get(resourceOf(card.styles?.backgroundImage) ?? '')
  if (background) {
    const isWrapped = card.styles!.backgroundImage!.startsWith('url(')
    card.styles!.backgroundImage = isWrapped ? `url(${background.url})` : background.url
    card._bgLocalPath = background.url
  }
  return id
}

function restoreComponent(component: LessonComponent, resources: ReadonlyMap<string, LocalResource>): void {
  component.id ||= crypto.randomUUID()
  const { blob, resource, childComponents } = component
  childComponents?.forEach((child) => {
    restoreComponent(child, resources)
  })
  const files = resources.get(resource?.id || blob?.resourceId || resourceOf(blob?.url) || '')
  if (files) component.blob = { ...blob, ...files }
}

/** The resource that an address names. A file's address may come from another computer; its file is called by the id. */
function resourceOf(address: string | undefined): string | undefined {
  return resourceIdIn(address) ?? /^(?:url\()?["']?file:.*\/([^/]+)\.[^./]+$/.exec(address ?? '')?.[1]
}
