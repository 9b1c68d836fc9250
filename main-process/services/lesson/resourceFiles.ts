/*
 * Manages the media files of a working copy together with the JSON list that names them. A file is
 * first copied under a fresh id, pictures may then be written beside it, and an entry is added to
 * the list last; removal deletes the files first and the entry afterwards. The id ties these steps
 * together, since both the folder and the file names derive from it. Changes to the copied files
 * and to the list go through inTurnOn.
 */
import { randomUUID } from 'node:crypto'
import { readdir, rmdir, stat } from 'node:fs/promises'
import { basename, dirname, extname, join, relative, sep } from 'node:path'
import { LESSON } from '#common/entities/ENTITY_FILES.ts'
import { pathInside, plainName } from '#common/entities/entityNames.ts'
import { type EntityKind, RESOURCE_TYPES } from '#common/entities/RESOURCE_TYPES.ts'
import { refCodeService } from '#common/entities/refCodeService.ts'
import { SOURCE_SYSTEM } from '#common/entities/SOURCE_SYSTEM.ts'
import { FileSystemUtils } from '#common/files/FileSystemUtils.ts'
import { ServiceFailure } from '#common/files/ServiceFailure.ts'
import { i18n } from '#common/shell/i18n.ts'
import { extensionOf, type LocalFile, MEDIA_EXTENSIONS } from '#common/shell/localFiles.ts'
import { getExtractedEntityContainer } from '../entities/entityPaths.ts'
import { findWorkingCopy, inTurnOn, type LocalResourceEntry } from '../entities/workingCopies.ts'

/** A file that was copied into a working copy, and isn't listed yet. */
export interface CopiedResource {
  id: string
  path: string
}

export interface ResourceFacts extends CopiedResource {
  /**
   * A full path like that of the resource itself. It must lie in the resource's folder, or
   * listResource throws.
   */
  thumbnail?: string
  convertedPages?: number
}

/** The media of a working copy. Pages draw the thumbnails, so a file comes in by steps: copy, pictures, entry. */
export const resourceFiles = {
  async copyResource(kind: EntityKind, containerFolder: string, file: LocalFile): Promise<CopiedResource> {
    const texts = i18n.components.lesson.insert
    const extension = extensionOf(file)
    // The comparison ignores case, but the copied file keeps the extension as it was written.
    if (!MEDIA_EXTENSIONS.includes(extension.toLowerCase())) throw new ServiceFailure('UNKNOWN_KIND', texts.unknownKind)
    // A string is a path on disk; other files bring their content as base64 and need no such
    // check. A path that stat can't read counts as missing, just like a folder.
    if (typeof file === 'string' && !(await stat(file).catch(() => undefined))?.isFile())
      throw new ServiceFailure('NO_FILE', i18n.components.panels.Apps.fileErrors.noFile)
    // Eight hex digits, the part of a UUID before its first hyphen. The first five also name the
    // folder.
    const id = randomUUID().slice(0, 8)
    const folder = await FileSystemUtils.ensureFolder(await folderOfResource(kind, containerFolder, id))
    const path = join(folder, id + extension)
    await inTurnOn(kind, containerFolder, () =>
      typeof file === 'string'
        ? FileSystemUtils.copyFile(file, path)
        : FileSystemUtils.writeFile(path, file.data, { encoding: 'base64' }),
    )
    return { id, path }
  },

  /** Writes a thumbnail or a document's page beside a resource, and nowhere else. */
  async writeResourcePicture(path: string, base64: string): Promise<void> {
    // Below the container, the fourth part of the path must be the resources folder:
    // "a/b/c/d/x.png" splits into parts of which index 3 is "d". A path that pathInside doesn't
    // give back unchanged is refused as well.
    const isBesideResource = Object.values(RESOURCE_TYPES).some((kind) => {
      const container = getExtractedEntityContainer(kind)
      const inside = pathInside(container, path)
      return inside === path && relative(container, path).split(sep)[3] === LESSON.LESSON_RESOURCES_FOLDER
    })
    if (!isBesideResource || extname(path) !== '.png') throw new Error(`${path} is no place for a resource's picture`)
    await FileSystemUtils.ensureFolder(dirname(path))
    await FileSystemUtils.writeFile(path, base64, { encoding: 'base64' })
  },

  async listResource(kind: EntityKind, containerFolder: string, resource: ResourceFacts): Promise<void> {
    const { id, path, thumbnail, convertedPages } = resource
    const folder = await folderOfResource(kind, containerFolder, id)
    const nameOf = (file: string) => {
      // Keeps files from elsewhere out of the list, because an entry holds only a relative path.
      if (pathInside(folder, file) !== file) throw new Error(`${file} is no file of the resource ${id}`)
      // Relative to the parent of the resource's folder, so a listed path looks like
      // "1f3a9/1f3a9c07.png".
      return relative(dirname(folder), file)
    }
    // Without a thumbnail its path is an empty string. With convertedPages undefined or 0, neither
    // of the two conversion fields is written.
    const entry: LocalResourceEntry = {
      id,
      sourceSystem: SOURCE_SYSTEM,
      name: '',
      version: '3.5',
      resourceType: refCodeService.findResourceIdByName(extname(path).slice(1)),
      path: nameOf(path),
      thumbnailPath: thumbnail ? nameOf(thumbnail) : '',
      ...(convertedPages && { converted: true, convertedPages }),
    }
    await changeResources(kind, containerFolder, (entries) => [...entries, entry])
  },

  /** Removes a resource with all that was made from it, whether it is listed or not. */
  async removeResource(kind: EntityKind, containerFolder: string, id: string): Promise<void> {
    const folder = await folderOfResource(kind, containerFolder, id)
    await inTurnOn(kind, containerFolder, async () => {
      const names = await readdir(folder)
      // The part before the first dot decides: for "1f3a9c07", both "1f3a9c07.pdf" and
      // "1f3a9c07.1.png" go, while "1f3a9d11.png" stays.
      const own = names.filter((name) => basename(name).split('.')[0] === id)
      for (const name of own) await FileSystemUtils.removeDirectory(join(folder, name))
      // Ids that begin with the same five characters share this folder, so it goes only when
      // nothing of another resource is left in it.
      if (own.length === names.length) await rmdir(folder)
    })
    // A disk that the file has filled has room for the new list only afterwards.
    await changeResources(kind, containerFolder, (entries) => entries.filter((entry) => entry.id !== id))
  },
}

/**
 * The id "1f3a9c07" leads to the folder "1f3a9". plainName is applied to the whole id and again to
 * the shortened one, as the cut makes a new name.
 */
async function folderOfResource(kind: EntityKind, containerFolder: string, id: string): Promise<string> {
  const { entityFolder } = await findWorkingCopy(kind, containerFolder)
  return join(entityFolder, LESSON.LESSON_RESOURCES_FOLDER, plainName(plainName(id).slice(0, 5)))
}

/**
 * Reads the list, applies the change and writes the result within one turn, so the change works on
 * the entries as they are then and not as the caller last saw them. An undefined list counts as
 * empty.
 */
function changeResources(
  kind: EntityKind,
  containerFolder: string,
  change: (entries: LocalResourceEntry[]) => LocalResourceEntry[],
): Promise<unknown> {
  return inTurnOn(kind, containerFolder, async () => {
    const { entityFolder } = await findWorkingCopy(kind, containerFolder)
    const list = join(entityFolder, LESSON.LESSON_JSON_FOLDER, LESSON.RESOURCES_JSON_FILE)
    return FileSystemUtils.changeJSONFile<LocalResourceEntry[]>(list, (entries = []) => change(entries))
  })
}
