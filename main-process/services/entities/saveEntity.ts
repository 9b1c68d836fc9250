import { basename, dirname, extname, join, relative, sep } from 'node:path'
import { LESSON } from '#common/entities/ENTITY_FILES.ts'
import { folderNameOf, getNewEntityName } from '#common/entities/entityNames.ts'
import { formatLessonForUpload } from '#common/entities/formatLessonForUpload.ts'
import { METADATA_TYPES } from '#common/entities/getEntityMetadata.ts'
import type { LessonDocument } from '#common/entities/LessonDocument.ts'
import { ENTITY_EXTENSIONS, type EntityKind } from '#common/entities/RESOURCE_TYPES.ts'
import { ArchiveService } from '#common/files/ArchiveService.ts'
import { FileSystemUtils } from '#common/files/FileSystemUtils.ts'
import { inTurn } from '#common/files/inTurn.ts'
import { isDiskFull } from '#common/files/isDiskFull.ts'
import { ServiceFailure } from '#common/files/ServiceFailure.ts'
import { logService } from '#common/LogService.ts'
import { i18n } from '#common/shell/i18n.ts'
import { freePath } from '#host/main/freePath.ts'
import { isAtHand } from '#host/main/isThere.ts'
import { removeUnfinished } from '#host/main/replaceFile.ts'
import type { Shell } from '../../shell.ts'
import { bringFiles } from './bringFiles.ts'
import {
  type ExtractedEntity,
  getExtractedEntities,
  hasNewerFile,
  noteChange,
  readEnd,
  updateExtractedEntity,
} from './extractedEntities.ts'
import { nameOfWhiteboard } from './nameOfWhiteboard.ts'
import { addToRecentEntitiesList } from './recentEntities.ts'
import { wakeDrive } from './wakeDrive.ts'
import { type EntityDocument, findWorkingCopy, inTurnOn, writeDocument } from './workingCopies.ts'

const filterNames: Record<EntityKind, string> = {
  lesson: 'Orvanta Lessons',
  activity: 'Orvanta Activities',
  assessment: 'Orvanta Assessments',
}

/** Bytes: fifteen hours of handwriting. What is saved must be read again, and its file names each stroke's id at greater length. */
const LONGEST_DOCUMENT = 120_000_000

export interface SaveTarget {
  /** Without folder and ending. */
  name: string
  fileName: string
}

interface SaveOptions {
  owner?: string
  /** What the file holds in place of the document. A lesson's is made here: with ink, a page would take seconds to send both. */
  uploadForm?: EntityDocument
  longest?: number
}

/** Saves working copies into files. The teacher alone says which file, so pages never name one. */
export class EntitySaver {
  private readonly shell: Pick<Shell, 'app' | 'dialogs'>
  private readonly chosen = new Map<string, string>()
  private readonly changes = new Map<string, number>()

  constructor(shell: Pick<Shell, 'app' | 'dialogs'>) {
    this.shell = shell
  }

  /** The file that the next save writes: the entity's own, or one that the teacher chooses over the window `parent`. */
  async chooseTarget(
    kind: EntityKind,
    containerFolder: string,
    { name = '', saveAs = false }: { name?: string; saveAs?: boolean } = {},
    parent?: string,
  ): Promise<SaveTarget> {
    const entry = (await getExtractedEntities(kind)).find((entry) => entry.containerFolder === containerFolder)
    const choose = async () => {
      const filePath = await this.shell.dialogs.saveFile({
        ...(kind !== 'assessment' && { parent }),
        filters: [{ name: filterNames[kind], extensions: [ENTITY_EXTENSIONS[kind]] }],
        // One into which the last save has failed is still the teacher's choice.
        defaultPath: this.chosen.get(containerFolder) ?? (await this.propose(kind, name, entry)),
      })
      if (!filePath) throw new ServiceFailure('USER_CANCELLED')
      return filePath
    }
    let own = !saveAs && entry?.filePath ? entry : undefined
    let filePath = own?.filePath ?? (await choose())
    // The file's own folder may be locked by now, or gone with its stick.
    while (!(await this.canWrite(dirname(filePath), parent)) || (own && !(await this.mayReplace(own, parent)))) {
      // The dialog asks by itself about a file that is there.
      own = undefined
      filePath = await choose()
    }
    this.chosen.set(containerFolder, filePath)
    return { name: basename(filePath, extname(filePath)), fileName: basename(filePath) }
  }

  /** New work gets a name that no file has yet. */
  private async propose(kind: EntityKind, name: string, entry: ExtractedEntity | undefined): Promise<string> {
    const { documents } = this.shell.app.info.paths
    const stem = name || (entry?.isWhiteboard ? nameOfWhiteboard(new Date()) : getNewEntityName(kind))
    const fileName = `${folderNameOf(stem, getNewEntityName(kind))}.${ENTITY_EXTENSIONS[kind]}`
    const isNew = !entry?.filePath && !entry?.saved
    // On a network drive that is away the names would take minutes.
    return isNew && (await isAtHand(documents)) ? freePath(documents, fileName) : join(documents, fileName)
  }

  /** False when another file is to be chosen. What others have saved into this one goes only if the teacher agrees. */
  private async mayReplace(entry: ExtractedEntity, parent: string | undefined): Promise<boolean> {
    if (!(await hasNewerFile(entry))) return true
    const { continueReplacedFileMsg, saveAsDialog } = i18n.components.panels.Apps
    const { replaceTitle, replace, cancel } = i18n.components.dialog
    const buttons = [replace, saveAsDialog, cancel]
    const message = `${basename(entry.filePath)}\n\n${continueReplacedFileMsg}`
    const button = await this.shell.dialogs.message({ parent, title: replaceTitle, message, buttons })
    if (button !== 0 && button !== 1) throw new ServiceFailure('USER_CANCELLED')
    return button === 0
  }

  private async canWrite(folder: string, parent: string | undefined): Promise<boolean> {
    try {
      await wakeDrive(folder)
      await FileSystemUtils.hasWriteAccess(folder)
      return true
    } catch (error) {
      logService.warn('EntitySaver -> canWrite', error)
      const { saveDialog, lessonSaveWriteAccessErrorMessage, lessonSaveErrorOK } = i18n.components.panels.Apps
      const texts = { title: saveDialog, message: lessonSaveWriteAccessErrorMessage, buttons: [lessonSaveErrorOK] }
      await this.shell.dialogs.message({ parent, ...texts })
      return false
    }
  }

  /** Writes a change into the working copy. */
  async write(kind: EntityKind, containerFolder: string, document: EntityDocument, owner?: string): Promise<void> {
    this.changes.set(containerFolder, this.changesOf(containerFolder) + 1)
    // All take their turn at once, so that a quit waits for them and a later save or exit comes after.
    await Promise.all([
      noteChange(kind, containerFolder, owner),
      writeDocument(kind, containerFolder, document, LONGEST_DOCUMENT),
      kind === 'lesson' &&
        inTurnOn(kind, containerFolder, () => bringFiles(containerFolder, document as LessonDocument)),
    ])
  }

  /**
   * Packs the working copy into the chosen file. The copy keeps the document as it is edited; only in the file the
   * uploadable form stands in its place, so that no crash can leave a copy without ids.
   */
  async save(kind: EntityKind, containerFolder: string, document: EntityDocument, options: SaveOptions): Promise<void> {
    const filePath = this.chosen.get(containerFolder)
    if (!filePath) throw new Error('No file was chosen to save into')
    await this.saveInto(filePath, kind, containerFolder, document, { longest: LONGEST_DOCUMENT, ...options })
    this.chosen.delete(containerFolder)
  }

  /** The same for a file that main has chosen. The document is used up. */
  async saveInto(
    filePath: string,
    kind: EntityKind,
    containerFolder: string,
    document: EntityDocument,
    { owner, uploadForm, longest }: SaveOptions,
  ): Promise<void> {
    const changes = this.changesOf(containerFolder)
    // Until the file is whole, the changes are in the working copy alone, and nobody may leave it unasked.
    await whereThereIsRoom(updateExtractedEntity(kind, { containerFolder, dirty: true }))
    await inTurnOn(kind, containerFolder, async () => {
      const { rootName, rootFolder, documentFile, metadata } = await findWorkingCopy(kind, containerFolder)
      if (kind === 'activity') {
        const own = metadata.find(({ type }) => type === METADATA_TYPES.activity)
        Object.assign(own!, { version: 3, isParent: true, parentId: null, isCopyByReference: false })
        await FileSystemUtils.writeJSONFile(join(rootFolder, LESSON.LESSON_METADATA_JSON_FILE), metadata)
      }
      await whereThereIsRoom(FileSystemUtils.writeJSONFile(documentFile, document, { longest }))
      if (kind === 'lesson') await whereThereIsRoom(bringFiles(containerFolder, document as LessonDocument))
      const fileForm = uploadForm ?? (kind === 'lesson' ? formatLessonForUpload(document as LessonDocument) : document)
      const nameInArchive = relative(rootFolder, documentFile).split(sep).join('/')
      await inTurn(filePath, () => removeUnfinished(filePath)).catch((error) =>
        logService.warn('EntitySaver -> save', error),
      )
      await ArchiveService.archiveFolder(filePath, rootFolder, rootName, {
        [nameInArchive]: JSON.stringify(fileForm),
      })
    })
    const entry = (await getExtractedEntities(kind)).find((entry) => entry.containerFolder === containerFolder)
    const file = entry?.isWhiteboard ? {} : { filePath, fileEnd: await readEnd(filePath) }
    const dirty = this.changesOf(containerFolder) !== changes
    await whereThereIsRoom(updateExtractedEntity(kind, { containerFolder, ...file, dirty, saved: true }))
    await whereThereIsRoom(addToRecentEntitiesList(kind, filePath, owner))
  }

  /** Whether anything was written into this copy since the application's start. */
  hasWritten(containerFolder: string): boolean {
    return this.changesOf(containerFolder) > 0
  }

  private changesOf(containerFolder: string): number {
    return this.changes.get(containerFolder) ?? 0
  }
}

/** The disk of the working copies may be full: the file on another one gets the document all the same. */
async function whereThereIsRoom(write: Promise<void>): Promise<void> {
  try {
    await write
  } catch (error) {
    if (!isDiskFull(error)) throw error
    logService.warn('EntitySaver -> saveInto', error)
  }
}
