import type { EntityKind } from '#common/entities/RESOURCE_TYPES.ts'
import { logService } from '#common/LogService.ts'
import { ORVANTA_NOT_LOADED, USER_CANCELLED } from '#common/shell/BUILDER_COMMANDS.ts'
import { whiteboardHashKey, whiteboardLessonHash } from '#common/shell/BUILDER_ROUTES.ts'
import { i18n } from '#common/shell/i18n.ts'
import { WINDOW_ID } from '#common/shell/windowId.ts'
import { showWindow } from '#common/shell/windowUtils.ts'
import type { ExtractedEntity } from '#main-process/services/entities/extractedEntities.ts'
import { EVENT_TYPES, type EventType } from '../constants/EVENT_TYPES.ts'
import { host } from '../host.ts'
import { analyticsService } from '../services/analyticsService.ts'
import { BuilderService, entities } from '../services/BuilderService.ts'
import { dialogs } from '../services/dialogs.ts'
import { RecentEntitiesService } from '../services/RecentEntitiesService.ts'
import { showFailure } from '../services/showFailure.ts'
import { system } from '../services/system.ts'
import { WhiteboardWindow } from '../windows/whiteboard/WhiteboardWindow.ts'
import { titleOfFile } from './fileName.ts'

type Opened = (() => unknown) | undefined

const longestSilence = 1000

const openEvents: Record<EntityKind, EventType> = {
  lesson: EVENT_TYPES.OPEN_LESSON_BUILDER,
  activity: EVENT_TYPES.OPEN_ACTIVITY_BUILDER,
  assessment: EVENT_TYPES.OPEN_ASSESSMENT_BUILDER,
}

/** The files that are on their way into the builder. */
const opening = new Set<string>()

/** Brings files and new documents into the builder's window. */
export const EntityUtils = {
  /**
   * Opens a file, after the questions for unsaved work. Nothing is removed before the file has proved readable and the
   * builder has let go. A failure is shown to the teacher.
   */
  async openEntityFromPath(kind: EntityKind, filePath: string, callback?: Opened): Promise<void> {
    if (!filePath || opening.has(filePath)) return
    opening.add(filePath)
    try {
      const { choice, containerFolder } = await askForCrashedSession(kind, filePath)
      if (choice === 'cancel') return
      if (choice === 'presented') {
        WhiteboardWindow.restore()
        callback?.()
      } else if (choice !== 'continue') {
        await openFresh(kind, filePath, callback, containerFolder)
      } else if (await isInBuilder(containerFolder)) {
        showWindow(WINDOW_ID.BUILDER)
        callback?.()
      } else if (await leaveBuilder()) {
        EntityUtils.loadEntityInOrvanta(kind, containerFolder, filePath, callback)
      }
    } catch (error) {
      await showFailure('EntityUtils -> openEntityFromPath', error)
    } finally {
      opening.delete(filePath)
    }
  },

  /** Goes on with work that is in no file. It may be dropped in the builder, by leaving it unsaved. */
  async openWorkingCopy(kind: EntityKind, { containerFolder, filePath }: ExtractedEntity, callback?: Opened) {
    try {
      if (await isInBuilder(containerFolder)) showWindow(WINDOW_ID.BUILDER)
      else if (await leaveBuilder()) EntityUtils.loadEntityInOrvanta(kind, containerFolder, filePath, callback)
    } catch (error) {
      await showFailure('EntityUtils -> openWorkingCopy', error)
    }
  },

  /** Gives a working copy of the file without the builder. */
  async entityContainerFolderFromPath(
    kind: EntityKind,
    filePath: string,
    callback: (containerFolder: string) => unknown,
  ): Promise<void> {
    try {
      const { choice, containerFolder } = await askForCrashedSession(kind, filePath)
      if (choice === 'cancel') return
      const isEdited = containerFolder !== undefined && (await isInBuilder(containerFolder))
      if (choice === 'presented' || (choice === 'continue' && !isEdited)) {
        callback(containerFolder)
        return
      }
      await entities.checkEntityArchive(kind, filePath)
      // Two windows must not write into one copy.
      if (isEdited && !(await leaveBuilder())) return
      const { entityContainerFolder } = await BuilderService.unzipEntity(kind, filePath)
      if (choice === 'discard') await BuilderService.clearExtractedEntity(kind, containerFolder)
      callback(entityContainerFolder)
    } catch (error) {
      await showFailure('EntityUtils -> entityContainerFolderFromPath', error)
    }
  },

  /** Has main show the working copy in the builder. An entity that was never saved has no file path. */
  loadEntityInOrvanta(kind: EntityKind, containerFolder: string, filePath: string, callback?: Opened): void {
    host.send('entity-open', { isOnline: false, containerFolder, type: kind })
    if (filePath)
      RecentEntitiesService.addToRecentEntitiesList(kind, filePath).catch((error) =>
        logService.error('EntityUtils -> loadEntityInOrvanta', error),
      )
    callback?.()
    analyticsService.capture(openEvents[kind])
  },
}

type CrashedSession =
  | { choice: 'continue' | 'discard' | 'presented'; containerFolder: string }
  | { choice: 'none' | 'cancel'; containerFolder?: undefined }

/** Whether to go on with the working copy of an earlier session. One that the builder shows counts too. */
async function askForCrashedSession(kind: EntityKind, filePath: string): Promise<CrashedSession> {
  const { entity, isReplaced, hasClosed } = await BuilderService.isCrashedEntity(kind, filePath)
  if (!entity) return { choice: 'none' }
  const { containerFolder, dirty } = entity
  // A lesson on the whiteboard keeps its copy; beside it a file that has been replaced gets another.
  if (host.windows.shared.get(whiteboardHashKey) === whiteboardLessonHash(containerFolder))
    return isReplaced ? { choice: 'none' } : { choice: 'presented', containerFolder }
  // The builder asks about its own changes when it has to leave them.
  if (isReplaced && (!dirty || (await isInBuilder(containerFolder)))) return { choice: 'discard', containerFolder }
  // A copy without changes holds nothing that the file lacks.
  if (!dirty) return { choice: (await isInBuilder(containerFolder)) ? 'continue' : 'discard', containerFolder }
  const texts = i18n.components.panels.Apps
  const reason = isReplaced ? texts.continueReplacedFileMsg : hasClosed && texts.continueCrashedSessionConfirmMsg
  const button = await dialogs.message({
    title: texts.continueCrashedSessionConfirmTitle,
    message: [titleOfFile(filePath), reason].filter(Boolean).join('\n\n'),
    buttons: [
      texts.continueCrashedSessionConfirmYes,
      texts.continueCrashedSessionConfirmNo,
      texts.continueCrashedSessionConfirmCancel,
    ],
    act: isReplaced ? 1 : 0,
  })
  if (button === 0) return { choice: 'continue', containerFolder }
  return button === 1 ? { choice: 'discard', containerFolder } : { choice: 'cancel' }
}

async function isInBuilder(containerFolder: string): Promise<boolean> {
  const current = await BuilderService.getCurrentEntity().catch(() => undefined)
  return current?.containerFolder === containerFolder
}

/** Opens the file as it was saved, in place of the copy that an earlier session has left. */
async function openFresh(kind: EntityKind, filePath: string, callback: Opened, crashedCopy?: string): Promise<void> {
  const withNotice = noticeWhenSlow(filePath)
  const unpack = async () => {
    await entities.checkEntityArchive(kind, filePath)
    return (await withNotice(BuilderService.unzipEntity(kind, filePath))).entityContainerFolder
  }
  let containerFolder = await unpack()
  const discard = () => BuilderService.clearExtractedEntity(kind, containerFolder)
  // In leaving it, the teacher may save into this very file.
  const mayChange = crashedCopy !== undefined && (await isInBuilder(crashedCopy))
  const hasLeft = await leaveBuilder().catch(async (failure) => {
    await discard()
    throw failure
  })
  if (!hasLeft || mayChange) await discard()
  if (!hasLeft) return
  if (mayChange) containerFolder = await unpack()
  if (crashedCopy) await BuilderService.clearExtractedEntity(kind, crashedCopy)
  EntityUtils.loadEntityInOrvanta(kind, containerFolder, filePath, callback)
}

/** Says once that the file is on its way, when it lets the teacher wait. */
function noticeWhenSlow(filePath: string): <Result>(work: Promise<Result>) => Promise<Result> {
  let isTold = false
  const tell = () => {
    if (!isTold) void system.notify({ title: titleOfFile(filePath), message: i18n.notifications.fileIsLarge })
    isTold = true
  }
  return (work) => {
    const timer = setTimeout(tell, longestSilence)
    return work.finally(() => clearTimeout(timer))
  }
}

/** False when the teacher stays with what is open. Its window goes at once, for its files are gone too. */
export async function leaveBuilder(): Promise<boolean> {
  try {
    await BuilderService.exitBuilder()
    host.windows.get(WINDOW_ID.BUILDER)?.close()
    return true
  } catch (failure) {
    const { error } = failure as { error?: unknown }
    if (error === ORVANTA_NOT_LOADED) return true
    if (error === USER_CANCELLED || error === -1) return false
    throw failure
  }
}
