import type { LessonDocument } from '#common/entities/LessonDocument.ts'
import { resourceIdIn } from '#common/entities/resourceAddress.ts'
import { restoreLesson } from '#common/entities/restoreLesson.ts'
import { downloadPath } from '#drive/services/fileAddresses.ts'
import { sum } from '#foundation/utils/numbers.ts'
import type { Component } from '#lesson/model/Component.ts'
import type { Card, NewLesson } from '#lesson/model/Lesson.ts'
import { openLesson } from '#lesson/model/openLesson.ts'
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { readFields } from '../../http/readFields.ts'
import { Refusal, refusal } from '../../http/refusal.ts'
import type { Means } from '../../http/resource.ts'
import { cleanAhead } from '../../richText/cleanAhead.ts'
import { letOthersPass } from '../../work/letOthersPass.ts'
import { damaged, readEntityArchive } from '../archives/readEntityArchive.ts'
import { LESSON_QUESTIONS } from '../assessments/exportAssessment.ts'
import { readLessonQuestions } from '../assessments/importAssessment.ts'
import { type Destination, findParent } from '../drive/core/destination.ts'
import { type Actor, type Entry, isFolder } from '../drive/core/Entry.ts'
import { findActivityIds, replaceActivityIds } from '../learningActivities/activityIds.ts'
import { addressPictures, openActivity, storeArchivedActivity } from '../learningActivities/importActivity.ts'
import type { SentActivity } from '../learningActivities/shapes.ts'
import { richTextsOf } from './cleanTexts.ts'
import { MOST_COMPONENTS, MOST_IN_FILE, SAVED_LESSON } from './shapes.ts'
import { readCardsAhead, storeLesson, withNewIds } from './storeLesson.ts'

/** They mean something only on the computer, or at the school, that the file came from. */
const LEFT_BEHIND = [
  ...['id', 'lessonContainerFolder', 'originalLessonId', 'sourceCoverCardId', 'temporary', 'driveDirectory'],
  ...['assessment', 'thumbnailResource'],
]

/** Makes the lesson a new one of the caller's, with its files: whole or not at all. `fields` replace its own. */
export type StoreArchivedLesson = (destination: Destination, fields?: NewLesson) => Entry

/** Reads a lesson's file, in either of its forms, for the time of `use`. A damaged one is refused. */
export function readLessonArchive<Result>(
  call: Actor & Pick<Means, 'files'>,
  path: string,
  use: (store: StoreArchivedLesson) => Result | Promise<Result>,
): Promise<Result> {
  return readEntityArchive(
    call,
    path,
    'lesson',
    async ({ document, keepFiles, readAside, readEmbedded }) => {
      const { lesson: read, cardIds } = toNewLesson(document)
      await letOthersPass()
      const questions = await readAside('assessment', LESSON_QUESTIONS)
      const storeQuestions = questions === undefined ? undefined : await readLessonQuestions(call, questions)
      const activities = new Map<string, SentActivity>()
      const newIds = new Map<string, string>()
      const documents = await readEmbedded('activity', findActivityIds(JSON.stringify(read)), addressPictures)
      for (const [id, document] of documents) {
        newIds.set(id, call.newId())
        activities.set(newIds.get(id)!, openActivity(document))
        await letOthersPass()
      }
      const lesson = replaceActivityIds(read, newIds)
      const storeCleaned = await cleanAhead(richTextsOf(lesson.cards))
      await readCardsAhead(lesson, storeCleaned)
      return use((destination, fields) =>
        storeCleaned(() =>
          call.db.together(() => {
            keepFiles(call.user.id)
            storeActivities(call, activities, destination)
            const entry = storeLesson(call, { ...lesson, ...fields }, { ...destination, bringsName: true })
            storeQuestions?.(entry, cardIds)
            return entry
          }),
        ),
      )
    },
    (document, fileIds) => {
      const counts = countOnCards(document)
      const isTooLarge = sum(counts) > MOST_IN_FILE || counts.some((count) => count > MOST_COMPONENTS)
      if (isTooLarge) throw refusal(400, MESSAGE_KEYS.fileTooLarge)
      return restore(document, fileIds)
    },
  )
}

/** The components of each card, student cards included. */
function countOnCards(holder: unknown): number[] {
  const { cards, tracks, components } = Object(holder)
  const listOf = (value: unknown): unknown[] => (Array.isArray(value) ? value : [])
  return [listOf(components).length, ...[cards, tracks].flatMap(listOf).flatMap(countOnCards)]
}

/** Under their new ids. They lie beside their lesson, unless that goes into a pack or into no folder. */
function storeActivities(actor: Actor, activities: Map<string, SentActivity>, destination: Destination): void {
  const parent = findParent(actor, destination)
  const place: Destination = parent && isFolder(parent) ? destination : { outside: 'own' }
  for (const [id, activity] of activities) storeArchivedActivity(actor, activity, place, id)
}

/** Links what the form for schools only hints at, and gives each file the address of a school. */
function restore(document: unknown, fileIds: string[]): LessonDocument {
  const files = fileIds.map((id) => {
    const url = downloadPath(id)
    return [id, { url, thumbnail: url }] as const
  })
  try {
    // Its form is checked once it has ids; what has none of a lesson's fails here already.
    const { cards, ...fields } = document as LessonDocument
    if (!Array.isArray(cards)) throw new Error('It has no cards')
    return restoreLesson({ ...fields, cards, lessonContainerFolder: undefined }, '', new Map(files))
  } catch (cause) {
    throw Object.assign(damaged(), { cause })
  }
}

function toNewLesson(document: unknown): { lesson: NewLesson; cardIds: ReadonlyMap<string, string> } {
  const own = Object.entries(document as LessonDocument).filter(([field]) => !LEFT_BEHIND.includes(field))
  const lesson = openLesson(readLesson(Object.fromEntries(own)))
  const { cards, ids } = withNewIds(lesson.cards.map(withSchoolFiles))
  const coverId = ids.get(lesson.coverCard?.id ?? '')
  return { lesson: { ...lesson, cards, coverCard: coverId ? { id: coverId } : undefined }, cardIds: ids }
}

function readLesson(document: object): NewLesson {
  try {
    return readFields(SAVED_LESSON, document) as NewLesson
  } catch (error) {
    throw error instanceof Refusal ? damaged() : error
  }
}

function withSchoolFiles({ clonedSourceCardId: _, ...card }: Card): Card {
  const { backgroundImage } = card.styles
  return {
    ...card,
    styles: {
      ...card.styles,
      ...(/^\/fundara/.test(`${backgroundImage}`) && { backgroundImage: `url(${backgroundImage})` }),
    },
    components: card.components.map(withSchoolFile),
    ...(card.tracks && { tracks: card.tracks.map(withSchoolFiles) }),
  }
}

/** Its address has the file's new id, and its other fields follow. */
function withSchoolFile(component: Component): Component {
  const { blob, resource } = component
  const id = resourceIdIn(blob.url)
  if (!id) return component
  return { ...component, blob: { ...blob, resourceId: id }, resource: { ...resource, id } }
}
