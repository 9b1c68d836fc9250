/*
 * Offers the work on lesson, activity and assessment files to the pages as two services, one for
 * the shell and one for the pages that edit a working copy. Most calls go on to the modules beside
 * this one; what is added here is who is asking, taken from the desk and from the caller's window.
 * That decides which copies a page gets to see, who owns a change, and whether a copy may be
 * thrown away. Both services share one saver and the lists of working copies on disk.
 */
import { basename } from 'node:path'
import type { EntityKind } from '#common/entities/RESOURCE_TYPES.ts'
import { i18n } from '#common/shell/i18n.ts'
import { isAtHand, isThere } from '#host/main/isThere.ts'
import type { ServiceCaller } from '#host/main/types.ts'
import type { Settings } from '../../settings.ts'
import type { Shell } from '../../shell.ts'
import type { Desk } from '../../windows/Desk.ts'
import { copyActivityIntoLesson } from '../lesson/copyActivityIntoLesson.ts'
import { resourceFiles } from '../lesson/resourceFiles.ts'
import { Whiteboards } from '../lesson/Whiteboards.ts'
import { attachPicture } from './attachPicture.ts'
import { checkEntityArchive } from './checkEntityArchive.ts'
import { getExtractedEntityContainer } from './entityPaths.ts'
import {
  getExtractedEntities,
  isCrashedEntity,
  listWorkingCopies,
  noteCopy,
  setExtractedEntities,
  updateExtractedEntity,
} from './extractedEntities.ts'
import { convertFlipChart } from './flipChartConverter.ts'
import { generateLessonFromImages } from './generateLessonFromImages.ts'
import { addToRecentEntitiesList, listRecentFiles } from './recentEntities.ts'
import { EntitySaver } from './saveEntity.ts'
import { uploadEntityFile } from './uploadEntityFile.ts'
import {
  clearExtractedEntity,
  createNewEntityExtracted,
  type EntityDocument,
  overwriteLessonJson,
  readActivityOfLesson,
  readDocument,
  recoverDraft,
  unzipEntity,
  writeDocument,
} from './workingCopies.ts'

/** Lessons, activities and assessments in files, for the shell's own pages. */
export type EntityService = ReturnType<typeof entityService>

/** The working copy that a builder's page edits. */
export type OpenEntityService = ReturnType<typeof openEntityService>

export function registerEntities(shell: Shell, desk: Desk, settings?: Pick<Settings, 'flipChartConverter'>): void {
  // Both services need the same saver: the shell's isCrashedEntity asks it about copies that were
  // written through the other service. With a saver for each, work that is still open would look
  // like work left by an ended application.
  const saver = new EntitySaver(shell)
  shell.services.provide<EntityService>('entities', ['shell'], () => entityService(shell, desk, saver, settings))
  // The factory takes the caller, because the owner of a change, the whiteboard mark and the
  // window for chooseTarget depend on who asks.
  shell.services.provide<OpenEntityService>('open-entity', ['offline', 'whiteboard'], (caller) =>
    openEntityService(shell, desk, saver, caller),
  )
}

/** Removes a working copy. What a teacher has changed and not saved stays for her when somebody else throws it away. */
async function discard(desk: Desk, kind: EntityKind, containerFolder: string): Promise<void> {
  // A folder that isn't in the list gives no entry, and is cleared like an unchanged copy. Only a
  // copy that is dirty and not the desk's own is kept: it stays in the list with its changes and
  // is marked isRefused, until noteChange takes the mark away.
  const entry = (await getExtractedEntities(kind)).find((entry) => entry.containerFolder === containerFolder)
  if (!entry?.dirty || desk.isOwn(entry)) await clearExtractedEntity(kind, containerFolder)
  else await updateExtractedEntity(kind, { containerFolder, isRefused: true })
}

function entityService(shell: Shell, desk: Desk, saver: EntitySaver, settings?: Pick<Settings, 'flipChartConverter'>) {
  return {
    checkEntityArchive: (kind: EntityKind, filePath: string) =>
      checkEntityArchive(filePath, getExtractedEntityContainer(kind)),
    unzipEntity,
    createNewEntityExtracted,
    clearExtractedEntity: (kind: EntityKind, containerFolder: string) => discard(desk, kind, containerFolder),
    // Entries whose folder is gone are dropped from the list on the way, so this call can write to
    // disk. Copies that belong to others are left out of the answer but stay in the list.
    getExtractedEntities: async (kind: EntityKind) =>
      (await listWorkingCopies(kind)).filter((entry) => !desk.isOthers(entry)),
    async readTitle(kind: EntityKind, containerFolder: string): Promise<string> {
      const { name, title } = (await readDocument(kind, containerFolder)).document
      // An assessment carries its title in `title`, the other kinds in `name`. A document without
      // one gives an empty text instead of "undefined".
      return String((kind === 'assessment' ? title : name) ?? '')
    },
    setExtractedEntities,
    updateExtractedEntity,
    /** `hasClosed` tells that the application has ended over the unsaved work. */
    async isCrashedEntity(kind: EntityKind, filePath: string) {
      const found = await isCrashedEntity(kind, filePath, desk)
      // True only for a dirty copy that this run's saver hasn't written. A copy changed a minute
      // ago in an open window is dirty too, but the saver knows its folder, so the answer is
      // false. Without a found entity it is false as well.
      const hasClosed = found.entity?.dirty === true && !saver.hasWritten(found.entity.containerFolder)
      return { ...found, hasClosed }
    },
    addToRecentEntitiesList: (kind: EntityKind, filePath: string) =>
      addToRecentEntitiesList(kind, filePath, desk.getOwner()),
    listRecentFiles: (kind: EntityKind) => listRecentFiles(kind, desk),
    isThere,
    isAtHand,
    generateLessonFromImages,
    // Without settings the converter's path is undefined, and convertFlipChart falls back to the
    // program beside the application.
    convertFlipChart: (filePath: string, outputPath: string) =>
      convertFlipChart(shell, filePath, outputPath, settings?.flipChartConverter),
  }
}

function openEntityService(shell: Shell, desk: Desk, saver: EntitySaver, caller: ServiceCaller) {
  const whiteboards = new Whiteboards(shell, saver)
  return {
    ...resourceFiles,
    copyActivityIntoLesson,
    readDocument,
    recoverDraft,
    readActivityOfLesson,
    noteCopy,
    clearExtractedEntity: (kind: EntityKind, containerFolder: string) => discard(desk, kind, containerFolder),
    async generateExtractedLesson(lesson: EntityDocument) {
      // The copy has to be created before it is marked, since updateExtractedEntity rejects for a
      // folder that isn't in the list.
      const answer = await createNewEntityExtracted('lesson', lesson)
      if (caller.kind === 'whiteboard')
        await updateExtractedEntity('lesson', { containerFolder: answer.entityContainerFolder, isWhiteboard: true })
      return answer
    },
    keepWhiteboard: (containerFolder: string) => whiteboards.keep(containerFolder, i18n.notifications.whiteboardSaved),
    recoverWhiteboards: (inUse: string) => whiteboards.recover(inUse),
    overwriteLessonJson,
    /** What the list knows of the working copy, without the place of its file. */
    async getState(kind: EntityKind, containerFolder: string) {
      const entries = await getExtractedEntities(kind)
      // A copy that was left can stay in the list for the sake of the clipboard. It no longer
      // counts as open, so the page gets undefined for it, as for an unknown folder.
      const entry = entries.find((entry) => entry.containerFolder === containerFolder && !entry.isLeft)
      return entry && { dirty: entry.dirty, fileName: basename(entry.filePath) }
    },
    write: (kind: EntityKind, containerFolder: string, document: EntityDocument) =>
      saver.write(kind, containerFolder, document, desk.getHolder(caller.windowId)),
    async keepDraft(kind: EntityKind, containerFolder: string, values?: object) {
      // Called without values, this sets draft to undefined. The update copies that over the old
      // draft, and JSON leaves the member out, so the draft is gone from the list.
      const draft = values && { values, owner: desk.getHolder(caller.windowId) }
      await updateExtractedEntity(kind, { containerFolder, draft })
    },
    chooseTarget: (kind: EntityKind, containerFolder: string, wish?: { name?: string; saveAs?: boolean }) =>
      saver.chooseTarget(kind, containerFolder, wish, caller.windowId),
    // The owner is looked up at each call from the caller's window, not once when the service is
    // made, so it follows a change of holder.
    save: (kind: EntityKind, containerFolder: string, document: EntityDocument, uploadForm?: EntityDocument) =>
      saver.save(kind, containerFolder, document, { uploadForm, owner: desk.getHolder(caller.windowId) }),
    /** Writes what is no change to the work itself, such as where it was uploaded to. */
    writeDocument,
    attachPicture: (kind: EntityKind, containerFolder: string, dropped?: string) =>
      attachPicture(shell, kind, containerFolder, dropped),
    upload: (kind: EntityKind, containerFolder: string, forDelivery: boolean) =>
      uploadEntityFile(shell, kind, containerFolder, forDelivery),
  }
}
