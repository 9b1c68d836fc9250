import { parse } from 'node:path'
import { Refusal, refusal } from '../../http/refusal.ts'
import { addFileEntry } from '../drive/core/addFileEntry.ts'
import type { Entry } from '../drive/core/Entry.ts'
import { copyFile, findFile, type StoredFile } from '../files/records.ts'
import type { JobCall, JobKind, Outcome } from '../jobs/JobKind.ts'

export interface ImportInput {
  folderId: string
  /** Of the page that asked. */
  language?: string
  /** In the place of an upload: a file of the drive, and what its entry is called. */
  stored?: { fileId: string; name: string }
}

export type ImportJob = JobCall<ImportInput>

/** The kind of job that makes a lesson from a file. When that fails, an uploaded file stays in the folder as it is. */
export function lessonImport(
  name: string,
  convert: (job: ImportJob, file: StoredFile, lessonName: string) => Promise<void>,
): JobKind<ImportInput> {
  return {
    name,
    async run(job) {
      const { stored } = job.input
      const file = stored ? findFile(job.db, stored.fileId) : job.file
      if (!file) throw refusal(400, 'error.resource.not.found')
      try {
        await convert(job, file, withoutEnding(stored?.name ?? file.name, file.name))
      } catch (error) {
        const keys = error instanceof Refusal ? error.keys : ['error.internal']
        const reasons = keys.map((key) => ({ key }))
        if (!stored) job.finish(() => ({ ...keepAsItIs(job), status: 'failed', reasons }))
        // A job's first end counts; this one only lets the log hear of a fault.
        throw error
      }
    },
  }
}

/** Puts a job's upload into the folder. */
export function keepAsItIs(job: ImportJob): Outcome {
  const file = copyFile(job.db, job.file!.id, { id: job.newId(), ownerId: null })
  return made(addFileEntry(job, file, { folderId: job.input.folderId }))
}

export const made = ({ id, objectId }: Entry): Outcome => ({ result: { objectId, categoryObjectId: id } })

/** A name that its owner has chosen may hold dots of its own. */
export function withoutEnding(name: string, fileName = name): string {
  const { ext } = parse(fileName)
  return ext && name.endsWith(ext) ? name.slice(0, -ext.length) : name
}
