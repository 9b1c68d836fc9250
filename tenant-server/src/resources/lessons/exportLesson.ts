import { readFile } from 'node:fs/promises'
import type { Card } from '#lesson/model/Lesson.ts'
import { storeCard } from '#lesson/model/storedForm.ts'
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import type { FileAnswer } from '../../http/FileAnswer.ts'
import { Refusal, refusal } from '../../http/refusal.ts'
import type { Means } from '../../http/resource.ts'
import { findFileIds } from '../archives/fileAddresses.ts'
import { type PackedPages, packEntity } from '../archives/packEntity.ts'
import { packLessonQuestions } from '../assessments/exportAssessment.ts'
import { formatOf } from '../conversions/formats.ts'
import { countPages, openPages, pageOf } from '../conversions/openPages.ts'
import type { Actor } from '../drive/core/Entry.ts'
import { mayUseFile } from '../drive/core/files.ts'
import { propertiesToWire } from '../drive/core/properties.ts'
import { rightsOf } from '../drive/core/rightsOf.ts'
import { findFile, type StoredFile } from '../files/records.ts'
import { findActivityIds } from '../learningActivities/activityIds.ts'
import { toPackedActivity } from '../learningActivities/exportActivity.ts'
import { findReadableActivities } from '../learningActivities/rights.ts'
import { readLesson } from './records.ts'
import { requireLesson } from './rights.ts'
import { cardsForStudents } from './toWire.ts'

type Exporter = Actor & Pick<Means, 'files' | 'settings'>

/** A file that the desktop application opens. Nothing protects a file, so only its author gets what is protected. */
export async function exportLesson(call: Exporter, id: string): Promise<FileAnswer> {
  const entry = requireLesson(call, id, 'read')
  const { copy, answers } = rightsOf(call, entry)
  if (!copy || (entry.protected && entry.authorId !== call.user.id)) throw refusal(403, MESSAGE_KEYS.accessDenied)
  const { cards: all, styles, coverCard, theme } = readLesson(call.db, entry.objectId)!
  const cards = answers ? all : cardsForStudents(all)
  const { notes } = entry.properties
  const { description, tags, subject, language, gradeLevels, regions, learningStandardItems } = propertiesToWire(
    call.db,
    entry.properties,
  )
  const pagesByFile = await preparePages(call, findFileIds(cards))
  const document = {
    ...{ id: null, name: entry.name, title: entry.name, version: '3.5', type: 'BLUEPRINT' },
    ...{ description, tags, gradeLevels, regions, learningStandardItems },
    ...{ subject: subject ?? undefined, language: language ?? undefined },
    ...{ notes: answers ? notes : undefined, styles, coverCard, theme },
    cards: cards.map((card) => storeCard(withPageCounts(withoutQuestions(card), pagesByFile))),
  }
  const activities = findReadableActivities(call, findActivityIds(JSON.stringify(document)))
  const embedded = activities.map((activity) => toPackedActivity(call.db, activity))
  const aside = packLessonQuestions(call, entry)
  return packEntity(call, 'lesson', entry.name, document, { pagesByFile, embedded, aside })
}

/** They belong to the lesson's assessment, which lies beside it in the file. */
function withoutQuestions({ assessmentSection: _, ...card }: Card): Card {
  return card
}

/** Nobody may have counted them when the document was put on its card, and only a school can be asked later. */
function withPageCounts(card: Card, pagesByFile: ReadonlyMap<string, PackedPages>): Card {
  const components = card.components.map((component) => {
    const { blob, resource } = component
    const id = resource?.id ?? blob.resourceId ?? ''
    const convertedPages = pagesByFile.get(id)?.count
    return convertedPages ? { ...component, resource: { ...resource, id, convertedPages } } : component
  })
  return { ...card, components, ...(card.tracks && { tracks: card.tracks.map((t) => withPageCounts(t, pagesByFile)) }) }
}

/** Without the school, a picture of every page would make the file many times as large as its documents are. */
async function preparePages(call: Exporter, fileIds: Set<string>): Promise<Map<string, PackedPages>> {
  const prepared = new Map<string, PackedPages>()
  for (const id of fileIds) {
    const file = findFile(call.db, id)
    if (!file || !formatOf(file) || !mayUseFile(call, id)) continue
    const { convertedPages: count } = await countPages(call, file)
    if (count === 0) continue
    const { pdf } = await openPages(call, file)
    prepared.set(id, { count, first: await drawFirstPage(call, file), all: call.files.pathOf(pdf) })
  }
  return prepared
}

/** Nothing for one that takes too long, such as a detailed map: the lesson is of use without it. */
async function drawFirstPage(call: Exporter, file: StoredFile): Promise<string | undefined> {
  const page = await pageOf(call, file, 1).catch((error: unknown) => {
    if (error instanceof Refusal) return undefined
    throw error
  })
  const picture =
    page &&
    (await call.files.variant(page, 'PNG', async () => {
      const { default: sharp } = await import('sharp')
      // From a path, it would hold the file open that may have to be deleted.
      const bytes = await readFile(call.files.pathOf(page))
      return { bytes: await sharp(bytes).png().toBuffer(), type: 'image/png' }
    }))
  return picture && call.files.pathOf(picture)
}
