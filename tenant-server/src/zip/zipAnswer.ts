import { type ArchiveEntries, zipStream } from '#common/files/zipStream.ts'
import { FileAnswer } from '../http/FileAnswer.ts'

/** Answers an archive, which is packed while it is sent. An entry is bytes, or the path of a file: `files.pathOf`. */
export function zipAnswer(name: string, entries: ArchiveEntries): FileAnswer {
  return new FileAnswer('application/zip', zipStream(entries), { name })
}
