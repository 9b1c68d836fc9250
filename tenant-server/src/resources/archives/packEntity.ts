import { extname } from 'node:path'
import { describeResource } from '#common/entities/describeResource.ts'
import { LESSON } from '#common/entities/ENTITY_FILES.ts'
import { folderNameOf, getEntityJSONFile, getNewEntityName } from '#common/entities/entityNames.ts'
import { getEntityMetadata } from '#common/entities/getEntityMetadata.ts'
import { ENTITY_EXTENSIONS, type EntityKind } from '#common/entities/RESOURCE_TYPES.ts'
import type { ArchiveEntries } from '#common/files/zipStream.ts'
import { localPageAddress, localPdfAddress } from '#drive/services/fileAddresses.ts'
import type { FileAnswer } from '../../http/FileAnswer.ts'
import type { Means } from '../../http/resource.ts'
import { zipAnswer } from '../../zip/zipAnswer.ts'
import type { Actor } from '../drive/core/Entry.ts'
import { mayUseFile } from '../drive/core/files.ts'
import { findFile, type StoredFile } from '../files/records.ts'
import { findFileIds } from './fileAddresses.ts'

/**
 * The whole address of a file, as it stands in JSON. Only a word's start is tried, and the id is near the root: a drawn
 * picture is one very long word, and so is what a learner may have made of many roots.
 */
const ADDRESS = /(?<![^"'\s()\\])[^"'\s()\\]*\/fundara\/[^"'\s)\\]{0,500}?resourceId=([\w-]+)[^"'\s)\\]*/g

type Packer = Actor & Pick<Means, 'files'>

/** A document's pages: the first as a PNG file, if it could be drawn, and all of them as a PDF file. */
export interface PackedPages {
  count: number
  first?: string
  all: string
}

/** One of the things in a file, with the files that it shows. */
export interface PackedEntity {
  kind: EntityKind
  id: string
  /** Its document, as JSON. */
  text: string
  fileIds: string[]
  /** What shows the pages of its documents where no school draws them. */
  pagesByFile?: ReadonlyMap<string, PackedPages>
}

/** A file that the desktop application opens: the document, and those of its pictures that the caller may read. */
export function packEntity(
  call: Packer,
  kind: EntityKind,
  title: string,
  document: object,
  { pagesByFile, ...others }: Pick<PackedEntity, 'pagesByFile'> & OtherEntities = {},
): FileAnswer {
  return packEntities(call, title, { ...toPackedEntity(call, kind, call.newId(), document), pagesByFile }, others)
}

export function toPackedEntity(call: Packer, kind: EntityKind, id: string, document: object): PackedEntity {
  const fileIds = [...findFileIds(document)].filter((fileId) => mayUseFile(call, fileId))
  // What doesn't come along leaves no address behind, at which whoever gets the file would find nothing.
  const text = JSON.stringify(document).replace(ADDRESS, (address, fileId) => (fileIds.includes(fileId) ? address : ''))
  return { kind, id, text, fileIds }
}

interface OtherEntities {
  embedded?: PackedEntity[]
  /** Not in the file's list: who doesn't look for it passes over it, and keeps it. */
  aside?: PackedEntity
}

/** The caller has asked for the right to all of it. */
export function packEntities(
  call: Packer,
  title: string,
  own: PackedEntity,
  { embedded = [], aside }: OtherEntities = {},
): FileAnswer {
  const root = folderNameOf(title, getNewEntityName(own.kind))
  const entries: ArchiveEntries = new Map()
  const metadata = [own, ...embedded].map((entity) => {
    addEntity(call, entries, `${root}/${entity.id}`, entity)
    return { ...getEntityMetadata(entity.kind, entity.id)[0], isParent: entity === own }
  })
  if (aside) addEntity(call, entries, `${root}/${aside.id}`, aside)
  entries.set(`${root}/${LESSON.LESSON_METADATA_JSON_FILE}`, Buffer.from(JSON.stringify(metadata)))
  return zipAnswer(`${root}.${ENTITY_EXTENSIONS[own.kind]}`, entries)
}

function addEntity(call: Packer, entries: ArchiveEntries, folder: string, entity: PackedEntity): void {
  const add = (place: string, path: string) => entries.set(`${folder}/${LESSON.LESSON_RESOURCES_FOLDER}/${place}`, path)
  const resources = entity.fileIds.map((fileId) => {
    const file = findFile(call.db, fileId)!
    const resource = describeResource(fileId, extensionOf(file))
    add(resource.path, call.files.pathOf(file))
    const pages = entity.pagesByFile?.get(fileId)
    if (!pages) return resource
    add(localPdfAddress(resource.path), pages.all)
    if (!pages.first) return resource
    const thumbnailPath = localPageAddress(resource.path, 1)
    add(thumbnailPath, pages.first)
    return { ...resource, thumbnailPath }
  })
  const json = `${folder}/${LESSON.LESSON_JSON_FOLDER}`
  entries.set(`${json}/${getEntityJSONFile(entity.kind)}`, Buffer.from(entity.text))
  entries.set(`${json}/${LESSON.RESOURCES_JSON_FILE}`, Buffer.from(JSON.stringify(resources)))
}

/** On a disk the ending alone tells a file's type. */
function extensionOf({ type, name }: StoredFile): string {
  return /^image\/(\w+)/.exec(type)?.[1] ?? (extname(name).replace(/\W/g, '') || 'bin')
}
