import { ORVANTA_NOT_LOADED, USER_CANCELLED } from '../constants/BUILDER_COMMANDS.ts'
import { EVENT_TYPES, type EventType } from '../constants/EVENT_TYPES.ts'
import type { EntityKind } from '../constants/RESOURCE_TYPES.ts'
import { WINDOW_ID } from '../constants/windowId.ts'
import { host } from '../host.ts'
import { analyticsService } from '../services/analyticsService.ts'
import { BuilderService, entities } from '../services/BuilderService.ts'
import { dialogs } from '../services/dialogs.ts'
import { i18n } from '../services/i18n.ts'
import { logService } from '../services/LogService.ts'
import { RecentEntitiesService } from '../services/RecentEntitiesService.ts'
import { showWindow } from './windowUtils.ts'

type Opened = (() => unknown) | undefined

const openEvents: Record<EntityKind, EventType> = {
  lesson: EVENT_TYPES.OPEN_LESSON_BUILDER,
  activity: EVENT_TYPES.OPEN_ACTIVITY_BUILDER,
  assessment: EVENT_TYPES.OPEN_ASSESSMENT_BUILDER,
}

/** Brings files and new documents into the builder's window. */
export const EntityUtils = {
  /**
   * Opens a file, after the questions for unsaved work. Nothing is removed before the file has proved readable and the
   * builder has let go. A failure is shown to the teacher.
   */
  async openEntityFromPath(kind: EntityKind, filePath: string, callback?: Opened): Promise<void> {
    if (!filePath) return
    try {
      const { choice, containerFolder } = await askForCrashedSession(kind, filePath)
      if (choice === 'cancel') return
      if (choice === 'continue' && (await isInBuilder(containerFolder))) {
        showWindow(WINDOW_ID.BUILDER)
        callback?.()
        return
      }
      if (choice !== 'continue') await entities.checkEntityArchive(kind, filePath)
      if (!(await leaveBuilder())) return
      const extract = async () => {
        if (choice === 'discard') await BuilderService.clearExtractedEntity(kind, containerFolder)
        return BuilderService.unzipEntity(kind, filePath)
      }
      const copy = choice === 'continue' ? containerFolder : await makeInPlaceOfBuilder(extract)
      EntityUtils.loadEntityInOrvanta(kind, copy, filePath, callback)
    } catch (error) {
      await showFailure('EntityUtils -> openEntityFromPath', error)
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
      if (choice === 'continue') {
        callback(containerFolder)
        return
      }
      await entities.checkEntityArchive(kind, filePath)
      if (choice === 'discard') {
        if ((await isInBuilder(containerFolder)) && !(await leaveBuilder())) return
        await BuilderService.clearExtractedEntity(kind, containerFolder)
      }
      const { entityContainerFolder } = await BuilderService.unzipEntity(kind, filePath)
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
  | { choice: 'continue' | 'discard'; containerFolder: string }
  | { choice: 'none' | 'cancel'; containerFolder?: undefined }

/** Whether to go on with the working copy of an earlier session. One that the builder shows counts too. */
async function askForCrashedSession(kind: EntityKind, filePath: string): Promise<CrashedSession> {
  const { entity } = await BuilderService.isCrashedEntity(kind, filePath)
  if (!entity) return { choice: 'none' }
  const texts = i18n.components.panels.Apps
  const button = await dialogs.message({
    title: texts.continueCrashedSessionConfirmTitle,
    message: texts.continueCrashedSessionConfirmMsg,
    buttons: [
      texts.continueCrashedSessionConfirmYes,
      texts.continueCrashedSessionConfirmNo,
      texts.continueCrashedSessionConfirmCancel,
    ],
  })
  const { containerFolder } = entity
  if (button === 0) return { choice: 'continue', containerFolder }
  return button === 1 ? { choice: 'discard', containerFolder } : { choice: 'cancel' }
}

async function isInBuilder(containerFolder: string): Promise<boolean> {
  const current = await BuilderService.getCurrentEntity().catch(() => undefined)
  return current?.containerFolder === containerFolder
}

/** False when the teacher stays with what is open. */
export async function leaveBuilder(): Promise<boolean> {
  try {
    await BuilderService.exitBuilder()
    return true
  } catch (failure) {
    const { error } = failure as { error?: unknown }
    if (error === ORVANTA_NOT_LOADED) return true
    if (error === USER_CANCELLED || error === -1) return false
    throw failure
  }
}

/** Gives the new working copy. What the builder showed was left, so it must not stay there without its files. */
export async function makeInPlaceOfBuilder(make: () => Promise<{ entityContainerFolder: string }>): Promise<string> {
  try {
    return (await make()).entityContainerFolder
  } catch (error) {
    host.windows.get(WINDOW_ID.BUILDER)?.close()
    throw error
  }
}

async function showFailure(source: string, failure: unknown): Promise<void> {
  logService.error(source, failure)
  const { error, message } = failure as { error?: unknown; message?: string }
  await dialogs.error('An error occurred', String(error ?? message ?? failure))
}
