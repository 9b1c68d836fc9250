/*
 * Changes an open lesson in place for upload. Cards and components give up their ids but keep them
 * as `clonedSource...` hints, and addresses of local files become download paths. The cards are
 * walked in order, because a card without a segment opens one and the cards after it belong to it.
 */
import { downloadPath } from '#drive/services/fileAddresses.ts'
import { forEachInActions, type LessonCard, type LessonComponent, type LessonDocument } from './LessonDocument.ts'
import { refCodeService } from './refCodeService.ts'
import { resourceIdOfFile } from './resourceAddress.ts'

/** Turns a copy of an open lesson into the form that schools take: ids become hints from which the new ones are linked. */
export function formatLessonForUpload(lesson: LessonDocument): LessonDocument {
  const cards = lesson.cards ?? []
  // This is read before the loop clears the card ids. Without a cover the second card serves, and
  // a lesson of one card gets none.
  lesson.sourceCoverCardId = lesson.coverCard ? lesson.coverCard.id : cards[1]?.id
  lesson.id = null
  delete lesson.coverCard
  let segmentId: string | null | undefined
  for (const card of cards) {
    if (card.segment) {
      // With cards S1, A, B, S2, C, where S1 and S2 have no segment, A and B get the id of S1 and
      // C that of S2. These ids match the `transientId` of the segment cards, whose own `id` is
      // cleared.
      card.segment.id = segmentId
      card.type = card.type === 'POLL' ? 'POLL' : 'TEACHER'
    } else {
      segmentId = card.id
      card.transientId = card.id
      card.type = 'SEGMENT'
    }
    if (card.isTeacherCard) card.tracks?.forEach(formatStudentCard)
    formatCard(card)
  }
  return lesson
}

function formatStudentCard(card: LessonCard): void {
  // `transientId` must take the id before `formatCard` sets it to null.
  Object.assign(card, {
    isTeacherCard: false,
    teacherCard: { id: null },
    transientId: card.id,
    type: 'STUDENT',
    segment: null,
  })
  formatCard(card)
}

function formatCard(card: LessonCard): void {
  card.clonedSourceCardId = card.id
  card.id = null
  // Backgrounds that are not `file:` addresses give no id and stay.
  const background = resourceIdOfFile(card.styles?.backgroundImage)
  if (background) card.styles = { ...card.styles, backgroundImage: `url(${downloadPath(background)})` }
  delete card._bgLocalPath
  card.components?.forEach(formatComponent)
}

const withoutFile = ['shape', 'learningActivity', 'tool']

function formatComponent(component: LessonComponent): void {
  component.clonedSourceComponentId = component.id
  component.id = null
  component.group = null
  const { type = '', blob, resource } = component
  if (!blob) return
  delete blob.desktopLessonFolder
  forEachInActions(blob.actions, (record) => {
    delete record._localPath
    const sound = resourceIdOfFile(record.url)
    if (sound) record.url = downloadPath(sound)
  })
  // A component's type may be stored as a name or as an id, so both are compared.
  const isOneOf = (names: string[]) =>
    names.some((name) => type === name || type === refCodeService.getComponentTypeId(name))
  if (!isOneOf(withoutFile)) {
    const resourceId = resource?.id || blob.resourceId
    // A known resource wins over the page from which the file was once downloaded. With neither,
    // the address stays.
    if (resourceId) {
      blob.url = downloadPath(resourceId)
      blob.thumbnail = blob.url
    } else if (blob.originalDownloadResourcePageURL) {
      blob.url = blob.originalDownloadResourcePageURL
      blob.thumbnail = blob.originalResourcePageThumbURL
    }
  }
  if (isOneOf(['embeddable']) && blob.content && blob._originalContent) blob.content = blob._originalContent
}
