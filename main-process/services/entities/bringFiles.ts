import { join, relative, sep } from 'node:path'
import { fileURLToPath } from 'node:url'
import { LESSON } from '#common/entities/ENTITY_FILES.ts'
import { plainName } from '#common/entities/entityNames.ts'
import {
  allCards,
  forEachInActions,
  type LessonComponent,
  type LessonDocument,
} from '#common/entities/LessonDocument.ts'
import { resourceIdOfFile } from '#common/entities/resourceAddress.ts'
import { FileSystemUtils } from '#common/files/FileSystemUtils.ts'
import { getExtractedEntityContainer } from './entityPaths.ts'
import { readList } from './extractedEntities.ts'
import { findWorkingCopy, type LocalResourceEntry } from './workingCopies.ts'

/**
 * What was copied on the whiteboard, or in another lesson, shows files and games of that one, which may be put away at
 * any time. They come into this lesson's working copy under their own ids.
 */
export async function bringFiles(containerFolder: string, lesson: LessonDocument): Promise<void> {
  for (const { blob } of withChildren(allCards(lesson).flatMap(({ components }) => components ?? []))) {
    const { url, learningActivityId: game, desktopLessonFolder: from = containerFolder } = blob ?? {}
    if (typeof game === 'string' && from !== containerFolder) await bringGame(containerFolder, from, game)
    const addresses: unknown[] = [url]
    forEachInActions(blob?.actions, (record) => addresses.push(record.url))
    for (const address of addresses) {
      const id = resourceIdOfFile(address)
      if (id) await bringResource(containerFolder, id, String(address))
    }
  }
}

async function bringResource(containerFolder: string, id: string, address: string): Promise<void> {
  const source = findSource(address)
  if (!source || source.containerFolder === containerFolder) return
  const { entityFolder } = await findWorkingCopy('lesson', containerFolder)
  const list = resourceList(entityFolder)
  const [own, others] = await Promise.all([list, resourceList(source.entityFolder)].map(readList<LocalResourceEntry>))
  const entry = others!.find((one) => one.id === id)
  if (!entry || own!.some((one) => one.id === id)) return
  const [from, to] = [source.entityFolder, entityFolder].map((folder) =>
    join(folder, LESSON.LESSON_RESOURCES_FOLDER, source.group),
  )
  if (await copyThere(from!, to!)) await FileSystemUtils.writeJSONFile(list, [...own!, entry])
}

async function bringGame(containerFolder: string, from: string, id: string): Promise<void> {
  const source = await findWorkingCopy('lesson', from).catch(() => undefined)
  const { rootFolder, metadata } = await findWorkingCopy('lesson', containerFolder)
  const record = source?.metadata.find((one) => one.id === id)
  if (!record || metadata.some((one) => one.id === id)) return
  const name = plainName(id)
  if (await copyThere(join(source!.rootFolder, name), join(rootFolder, name)))
    await FileSystemUtils.writeJSONFile(join(rootFolder, LESSON.LESSON_METADATA_JSON_FILE), [...metadata, record])
}

/** False for what the other lesson has lost itself, or is just being put away: this one must still be written. */
async function copyThere(from: string, to: string): Promise<boolean> {
  try {
    await FileSystemUtils.copyDirectory(from, to)
    return true
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'ENOENT') return false
    throw error
  }
}

interface Source {
  containerFolder: string
  entityFolder: string
  /** The folder in which the file lies there, with all that was made from it. */
  group: string
}

/** The lesson of this computer that has the file. */
function findSource(address: string): Source | undefined {
  const container = getExtractedEntityContainer('lesson')
  let path: string
  try {
    path = fileURLToPath(address)
  } catch {
    // It names another computer.
    return undefined
  }
  const [containerFolder = '', root = '', entity = '', kind, group = ''] = relative(container, path).split(sep)
  if (containerFolder === '..' || kind !== LESSON.LESSON_RESOURCES_FOLDER) return undefined
  return { containerFolder, entityFolder: join(container, containerFolder, root, entity), group }
}

const resourceList = (entityFolder: string) => join(entityFolder, LESSON.LESSON_JSON_FOLDER, LESSON.RESOURCES_JSON_FILE)

function withChildren(components: LessonComponent[]): LessonComponent[] {
  return components.flatMap((component) => [component, ...withChildren(component.childComponents ?? [])])
}
