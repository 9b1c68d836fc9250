/*
 * Takes the requests that import files and hands the work to jobs. An upload goes through
 * `startImport`, which settles the folder and checks the ending; a file already in the drive goes
 * through the convert route, which checks rights and type instead. Both answer with the id of a
 * job, and the client then asks the status route with it until the job has ended.
 */
import { z } from 'zod'
import { IMPORTED_ENDINGS, TABLE_QUESTION_TYPES } from '../../../contract/imports.ts'
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { answer } from '../../http/envelope.ts'
import { id, line } from '../../http/fields.ts'
import { languageOf } from '../../http/languageOf.ts'
import { refusal } from '../../http/refusal.ts'
import { type Means, resource } from '../../http/resource.ts'
import { endingOf } from '../conversions/formats.ts'
import { requireFolder } from '../drive/core/destination.ts'
import { type Actor, type Entry, isFolder } from '../drive/core/Entry.ts'
import { findEntry, realEntry } from '../drive/core/findEntry.ts'
import { requireRight, rightsOf } from '../drive/core/rightsOf.ts'
import { toRow } from '../drive/listEntries.ts'
import type { ReceivedFile } from '../files/FileStore.ts'
import type { JobKind } from '../jobs/JobKind.ts'
import { findJob } from '../jobs/jobStatus.ts'
import { importFlipchart } from './importFlipchart.ts'
import { CONVERSIONS, importNotebook } from './importKinds.ts'
import { importSlides } from './importSlides.ts'
import type { ImportInput } from './lessonImport.ts'
import { importQti, importQuestionTable } from './questions/importQuestions.ts'

type Upload = Actor & Pick<Means, 'jobs'> & { file: ReceivedFile; body: { categoryObjectId?: string } }

const TARGET = { categoryObjectId: line.optional() }
/** Far more than the longest assessment needs. */
const LARGEST_TABLE = 5 * 1024 * 1024

/** Files that become something else. Each import answers with the id of its job. */
export const imports = resource({
  'POST /import/powerpoint': {
    access: 'LESSON_ACCESS',
    upload: {},
    body: TARGET,
    answer: (call) => startImport(call, 'POWERPOINT', importSlides, {}),
  },
  'POST /import/flipchart': {
    access: 'LESSON_ACCESS',
    upload: {},
    body: TARGET,
    answer: (call) => startImport(call, 'FLIPCHART', importFlipchart, {}),
  },
  'POST /import/notebook': {
    access: 'LESSON_ACCESS',
    upload: {},
    body: TARGET,
    answer: (call) => startImport(call, 'NOTEBOOK', importNotebook, {}),
  },
  'POST /import/importQuestions': {
    access: 'ASSESSMENT_ACCESS',
    upload: { limit: LARGEST_TABLE },
    body: { ...TARGET, questionType: z.enum(TABLE_QUESTION_TYPES) },
    answer: (call) => startImport(call, 'CSV', importQuestionTable, { questionType: call.body.questionType }),
  },
  'POST /import/qti': {
    access: 'ASSESSMENT_ACCESS',
    upload: {},
    body: TARGET,
    answer: (call) => startImport(call, 'QTI', importQti, {}),
  },
  /** Makes a lesson from a file of the drive: beside it, or where that folder takes nothing, in the user's own. */
  'POST /import/convert': {
    access: 'LESSON_ACCESS',
    body: { id },
    answer: (call) => {
      // The right is asked of the entry that the user named, while type, protection and parent are
      // read from the one that realEntry gives.
      const entry = realEntry(call.db, requireRight(call, call.body.id, 'copy'))
      const kind = CONVERSIONS[entry.objectType]
      if (!kind) throw refusal(400, MESSAGE_KEYS.fileOfWrongType)
      // The lesson would be free of what binds its file.
      if (entry.fromProduct !== null || (entry.protected && entry.authorId !== call.user.id))
        throw refusal(403, MESSAGE_KEYS.accessDenied)
      // The entry's name goes along because the user may have renamed it. The lesson is called
      // after it, less the ending of the stored file.
      const stored = { fileId: entry.objectId, name: entry.name }
      const folderId = requireFolder(call, folderBeside(call, entry)).id
      const input = { folderId, stored, language: languageOf(call.headers) }
      return call.jobs.start(kind, { ownerId: call.user.id, input, fileName: entry.name })
    },
  },
  /** Beside the status stand its `reasons`, and the row of the `item` that has come of it. */
  'POST /import/status': {
    access: 'signed-in',
    body: { id },
    answer: (call) => {
      const job = findJob(call.db, call.body.id)
      // An unknown id gets the same answer as somebody else's job, so the answer doesn't tell
      // whether the job exists.
      if (job?.ownerId !== call.user.id) throw refusal(403, MESSAGE_KEYS.accessDenied)
      const entry = findEntry(call.db, String(job.result.objectId))
      // The entry may have gone or become unreadable to the user since the job ended. The status
      // is still given then, without an item.
      const item = entry && rightsOf(call, entry).read ? toRow(call, entry) : undefined
      return answer(job.status, { reasons: job.reasons, item })
    },
  },
})

/**
 * `more` carries what one kind needs beyond the common input, such as the question type, and the
 * type parameter holds it to that kind.
 */
function startImport<More>(
  call: Upload,
  type: keyof typeof IMPORTED_ENDINGS,
  kind: JobKind<ImportInput & More>,
  more: More,
): string {
  const { jobs, user, file, body, headers } = call
  const language = headers && languageOf(headers)
  // The folder is settled before the ending is checked, so a folder that the user can't use is
  // refused first.
  const input = { folderId: requireFolder(call, body.categoryObjectId).id, language, ...more }
  if (!IMPORTED_ENDINGS[type].includes(`.${endingOf(file.name)}`))
    throw refusal(400, MESSAGE_KEYS.fileOfWrongType).at('file')
  // The file travels beside the input, where lessonImport finds it as `job.file` because `stored`
  // is not set.
  return jobs.start(kind, { ownerId: user.id, input, file })
}

/**
 * Gives the parent only if it is found, is a folder and may be edited by the user. Otherwise
 * undefined lets requireFolder fall back on the user's own folder.
 */
function folderBeside(actor: Actor, { parentId }: Entry): string | undefined {
  const folder = findEntry(actor.db, parentId ?? '')
  return folder && isFolder(folder) && rightsOf(actor, folder).edit ? folder.id : undefined
}
