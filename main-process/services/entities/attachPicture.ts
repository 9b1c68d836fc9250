import { randomUUID } from 'node:crypto'
import { extname, join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { LESSON } from '#renderer-process/constants/ENTITY_FILES.ts'
import type { EntityKind } from '#renderer-process/constants/RESOURCE_TYPES.ts'
import { WINDOW_ID } from '#renderer-process/constants/windowId.ts'
import { describeResource } from '#renderer-process/utils/describeResource.ts'
import type { Shell } from '../../shell.ts'
import { FileSystemUtils } from '../files/FileSystemUtils.ts'
import { findWorkingCopy, inTurnOn } from './workingCopies.ts'

const EXTENSIONS = ['png', 'gif', 'jpg', 'jpeg']

export interface AttachedPicture {
  id: string
  url: string
  /** Its place in the list of resources. */
  index: number
}

/** Lets the teacher choose a picture, and copies it into the working copy. Nothing when none is chosen. */
export async function attachPicture(
  { dialogs }: Pick<Shell, 'dialogs'>,
  kind: EntityKind,
  containerFolder: string,
): Promise<AttachedPicture | undefined> {
  const filters = [{ name: 'Resources', extensions: EXTENSIONS }]
  const source = await dialogs.openFile({ parent: WINDOW_ID.BUILDER, filters })
  if (!source) return undefined
  const extension = extname(source).slice(1)
  if (!EXTENSIONS.includes(extension.toLowerCase())) throw new Error(`A file ending in "${extension}" is no picture`)
  const resource = describeResource(randomUUID().slice(0, 8), extension)
  return inTurnOn(kind, containerFolder, async () => {
    const { entityFolder } = await findWorkingCopy(kind, containerFolder)
    const copy = join(entityFolder, LESSON.LESSON_RESOURCES_FOLDER, resource.path)
    await FileSystemUtils.copyFile(source, copy)
    const list = join(entityFolder, LESSON.LESSON_JSON_FOLDER, LESSON.RESOURCES_JSON_FILE)
    const resources = await FileSystemUtils.changeJSONFile<object[]>(list, (listed = []) => [...listed, resource])
    return { id: resource.id, url: pathToFileURL(copy).href, index: resources.length - 1 }
  })
}
