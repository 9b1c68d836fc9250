import { extname } from 'node:path'
import { localPageAddress } from '#drive/services/fileAddresses.ts'
import { folderNameOf, getEntityJSONFile, getNewEntityName } from '#main-process/services/entities/entityPaths.ts'
import type { ArchiveEntries } from '#main-process/services/files/zipStream.ts'
import { LESSON } from '#renderer-process/constants/ENTITY_FILES.ts'
import { ENTITY_EXTENSIONS, type EntityKind } from '#renderer-process/constants/RESOURCE_TYPES.ts'
import { describeResource } from '#renderer-process/utils/describeResource.ts'
import { getEntityMetadata } from '#renderer-process/utils/getEntityMetadata.ts'
import type { FileAnswer } from '../../http/FileAnswer.ts'
import type { Means } from '../../http/resource.ts'
import { zipAnswer } from '../../zip/zipAnswer.ts'
import type { Actor } from '../drive/core/Entry.ts'
import { mayUseFile } from '../drive/core/files.ts'
import { findFile, type StoredFile } from '../files/records.ts'
import { findFileIds } from './fileAddresses.ts'

/** The whole address of a file, as it stands in JSON. */
const ADDRESS = /[^"'\s(\\]*\/fundara\/[^"'\s)\\]*?resourceId=([\w-]+)[^"'\s)\\]*/g

/**
 * A file that the desktop application opens: the document, and those of its pictures that the caller may read.
 * A document's pages are given as the paths of PNG files.
 */
export function packEntity(
  call: Actor & Pick<Means, 'files'>,
  kind: EntityKind,
  title: string,
  document: object,
  pagesByFile: ReadonlyMap<string, readonly string[]> = new Map(),
): FileAnswer {
  const id = call.newId()
  const root = folderNameOf(title, getNewEntityName(kind))
  const json = `${root}/${id}/${LESSON.LESSON_JSON_FOLDER}`
  const shown = [...findFileIds(document)].filter((fileId) => mayUseFile(call, fileId))
  const entries: ArchiveEntries = new Map()
  const resources = shown.map((fileId) => {
    const file = findFile(call.db, fileId)!
    const resource = describeResource(fileId, extensionOf(file))
    const add = (place: string, path: string) =>
      entries.set(`${root}/${id}/${LESSON.LESSON_RESOURCES_FOLDER}/${place}`, path)
    add(resource.path, call.files.pathOf(file))
    const pages = pagesByFile.get(fileId) ?? []
    pages.forEach((path, index) => void add(localPageAddress(resource.path, index + 1), path))
    return pages.length > 0 ? { ...resource, thumbnailPath: localPageAddress(resource.path, 1) } : resource
  })
  // The application refuses a document that names a picture which its file lacks.
  const text = JSON.stringify(document).replace(ADDRESS, (address, fileId) => (shown.includes(fileId) ? address : ''))
  entries.set(`${root}/${LESSON.LESSON_METADATA_JSON_FILE}`, Buffer.from(JSON.stringify(getEntityMetadata(kind, id))))
  entries.set(`${json}/${getEntityJSONFile(kind)}`, Buffer.from(text))
  entries.set(`${json}/${LESSON.RESOURCES_JSON_FILE}`, Buffer.from(JSON.stringify(resources)))
  return zipAnswer(`${root}.${ENTITY_EXTENSIONS[kind]}`, entries)
}

/** On a disk the ending alone tells a file's type. */
function extensionOf({ type, name }: StoredFile): string {
  return /^image\/(\w+)/.exec(type)?.[1] ?? (extname(name).replace(/\W/g, '') || 'bin')
}
