/*
 * Brings one picture into the working copy of a lesson, activity or assessment and says where it
 * stands in the list of resources. Both origins, a data address and a chosen file, become a
 * `Source`, which tells its ending at once and gives its bytes later. The ending is checked first,
 * then the number of pixels, then whether the same bytes are there already. Only a new picture is
 * written and listed.
 */
import { randomUUID } from 'node:crypto'
import { stat } from 'node:fs/promises'
import { dirname, extname, join } from 'node:path'
import { fileURLToPath, pathToFileURL } from 'node:url'
import { describeResource } from '#common/entities/describeResource.ts'
import { LESSON } from '#common/entities/ENTITY_FILES.ts'
import type { EntityKind } from '#common/entities/RESOURCE_TYPES.ts'
import { FileSystemUtils } from '#common/files/FileSystemUtils.ts'
import { WINDOW_ID } from '#common/shell/windowId.ts'
import { LARGEST_PICTURE } from '#foundation/richText/pictureData.ts'
import type { Shell } from '../../shell.ts'
import { pixelsOf } from './setEndlessPicturesAside.ts'
import { findWorkingCopy, inTurnOn, type ReadEntity, readDocument } from './workingCopies.ts'

const EXTENSIONS = ['png', 'gif', 'jpg', 'jpeg']

export interface AttachedPicture {
  id: string
  url: string
  /** Its place in the list of resources. */
  index: number
}

/**
 * The bytes are read only when asked for, so a file with a wrong ending is refused unread.
 */
interface Source {
  extension: string
  read(): Promise<Buffer>
}

/**
 * Copies a picture into the working copy: a dropped one, given as a data address, or one that the teacher is asked to
 * choose. Nothing when none is chosen. One that is there already is the same again: games let its cells stand in for each
 * other.
 */
export async function attachPicture(
  { dialogs }: Pick<Shell, 'dialogs'>,
  kind: EntityKind,
  containerFolder: string,
  dropped?: string,
): Promise<AttachedPicture | undefined> {
  // The teacher chooses before the turn below begins, so an open dialog doesn't hold up other work
  // on this copy.
  const source = dropped ? readDropped(dropped) : await chooseFile(dialogs)
  if (!source) return undefined
  const { extension } = source
  // `PNG` passes like `png`. A file without an ending gives an empty text and is refused too.
  if (!EXTENSIONS.includes(extension.toLowerCase())) throw new Error(`A file ending in "${extension}" is no picture`)
  const resource = describeResource(randomUUID().slice(0, 8), extension)
  // The search and the new entry belong to one turn: otherwise the same picture, attached twice at
  // once, could be missed by both searches and listed twice.
  return inTurnOn(kind, containerFolder, async () => {
    const bytes = await source.read()
    if (pixelsOf((at, length) => bytes.subarray(at, at + length)) > LARGEST_PICTURE)
      throw new Error('The picture has more pixels than a page can show')
    const known = await findSame((await readDocument(kind, containerFolder)).resources, bytes)
    if (known) return known
    const { entityFolder } = await findWorkingCopy(kind, containerFolder)
    const copy = join(entityFolder, LESSON.LESSON_RESOURCES_FOLDER, resource.path)
    await FileSystemUtils.ensureFolder(dirname(copy))
    // The file is written before it is listed, so a failed write leaves no entry without a file.
    await FileSystemUtils.writeFile(copy, bytes)
    const list = join(entityFolder, LESSON.LESSON_JSON_FOLDER, LESSON.RESOURCES_JSON_FILE)
    const resources = await FileSystemUtils.changeJSONFile<object[]>(list, (listed = []) => [...listed, resource])
    // New entries go to the end: after two others, the list has three and the index is 2.
    return { id: resource.id, url: pathToFileURL(copy).href, index: resources.length - 1 }
  })
}

async function findSame(resources: ReadEntity['resources'], bytes: Buffer): Promise<AttachedPicture | undefined> {
  // Sizes are compared first, so only files of equal length are read.
  const isSame = async (path: string) =>
    (await stat(path)).size === bytes.length && bytes.equals(await FileSystemUtils.readFile(path))
  for (const [index, [id, { url }]] of resources.entries()) {
    // One that is missing is no match.
    if (await isSame(fileURLToPath(url)).catch(() => false)) return { id, url, index }
  }
  return undefined
}

async function chooseFile(dialogs: Shell['dialogs']): Promise<Source | undefined> {
  const filters = [{ name: 'Resources', extensions: EXTENSIONS }]
  const file = await dialogs.openFile({ parent: WINDOW_ID.BUILDER, filters })
  if (!file) return undefined
  return { extension: extname(file).slice(1), read: () => FileSystemUtils.readFile(file) }
}

function readDropped(address: string): Source {
  // In `data:image/png;base64,aGk=` the head is the 22 characters up to the comma, and the rest is
  // decoded. `svg+xml` doesn't match, because `\w` knows no plus sign.
  const [head, extension] = /^data:image\/(\w+);base64,/.exec(address) ?? []
  if (!head || !extension) throw new Error('The dropped file is no picture')
  return { extension, read: async () => Buffer.from(address.slice(head.length), 'base64') }
}
