import { stat } from 'node:fs/promises'
import { basename } from 'node:path'
import { hasOwnContent, type LessonDocument } from '#common/entities/LessonDocument.ts'
import { ENTITY_EXTENSIONS } from '#common/entities/RESOURCE_TYPES.ts'
import { FileSystemUtils } from '#common/files/FileSystemUtils.ts'
import { logService } from '#common/LogService.ts'
import { i18n } from '#common/shell/i18n.ts'
import { freePath } from '#host/main/freePath.ts'
import { isAtHand } from '#host/main/isThere.ts'
import type { Shell } from '../../shell.ts'
import { getExtractedEntities, listWorkingCopies } from '../entities/extractedEntities.ts'
import { nameOfWhiteboard } from '../entities/nameOfWhiteboard.ts'
import type { EntitySaver } from '../entities/saveEntity.ts'
import { wakeDrive } from '../entities/wakeDrive.ts'
import { clearExtractedEntity, findWorkingCopy, inTurnOn, readDocument } from '../entities/workingCopies.ts'
import { type Notification, NotificationService } from '../NotificationService.ts'

/** Turns the working copies of whiteboards into lesson files in the teacher's documents, without a question. */
export class Whiteboards {
  private readonly shell: Pick<Shell, 'app' | 'system'>
  private readonly saver: EntitySaver

  constructor(shell: Pick<Shell, 'app' | 'system'>, saver: EntitySaver) {
    this.shell = shell
    this.saver = saver
  }

  /** Ends a whiteboard. One without content of its own, or that the teacher has just saved, leaves no file. */
  async keep(containerFolder: string, notice?: Notification): Promise<void> {
    const entry = (await getExtractedEntities('lesson')).find((entry) => entry.containerFolder === containerFolder)
    if (!entry?.isWhiteboard) return
    // Its page may just be writing.
    const { document } = await inTurnOn('lesson', containerFolder, () => readDocument('lesson', containerFolder))
    const lesson = document as LessonDocument
    if (entry.dirty && hasOwnContent(lesson)) {
      const filePath = await this.findFreePath(containerFolder)
      const named = { ...lesson, name: basename(filePath, `.${ENTITY_EXTENSIONS.lesson}`) }
      await this.saver.saveInto(filePath, 'lesson', containerFolder, named, { owner: entry.owner })
      if (notice) {
        const message = notice.message.replace('{0}', basename(filePath))
        new NotificationService(this.shell).notify({ title: notice.title, message })
      }
    }
    await clearExtractedEntity('lesson', containerFolder)
  }

  /** Keeps what a crash has left. One that can't be saved stays for the next start. */
  recover(inUse: string): Promise<void> {
    const { whiteboardRecovered, whiteboardSaved } = i18n.notifications
    // Not "from Apps": on a shared computer its list waits until the teacher has signed in.
    return this.keepAll(inUse, { ...whiteboardSaved, title: whiteboardRecovered.title })
  }

  /** At the application's end: the teacher may go on at another computer, which has her documents but not this one's copies. */
  async end(): Promise<void> {
    if (await isAtHand(this.shell.app.info.paths.documents)) await this.keepAll()
  }

  private async keepAll(inUse?: string, notice?: Notification): Promise<void> {
    for (const { containerFolder, isWhiteboard } of await listWorkingCopies('lesson')) {
      if (!isWhiteboard || containerFolder === inUse) continue
      await this.keep(containerFolder, notice).catch((error) => logService.error('Whiteboards -> keepAll', error))
    }
  }

  /** Named by the time of its last change. */
  private async findFreePath(containerFolder: string): Promise<string> {
    const { mtime } = await stat((await findWorkingCopy('lesson', containerFolder)).documentFile)
    const { documents } = this.shell.app.info.paths
    await wakeDrive(documents)
    const folder = await FileSystemUtils.ensureFolder(documents)
    await FileSystemUtils.hasWriteAccess(folder)
    return freePath(folder, `${nameOfWhiteboard(mtime)}.${ENTITY_EXTENSIONS.lesson}`)
  }
}
