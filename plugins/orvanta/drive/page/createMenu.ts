/*
 * Decides which entries the create menu offers for a folder, from the folder's rights and source
 * and from what the user may do. `createMenu` narrows in two steps: no entries where nothing can
 * be created, then a lone folder entry where the place takes nothing else, and the full list
 * otherwise. The entries are plain data, and opening a builder or an upload is left to the caller.
 */
import { SHARED_ROOT_ID, SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { lang } from '#foundation/locale/lang.ts'
import { UserContext } from '#foundation/users/UserContext.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { mayBuild } from '../builderRoutes.ts'
import { iconOf } from '../list/itemLabels.ts'
import type { UploadRequest } from '../uploads/startUpload.ts'
import type { FolderRecord } from './DriveFolderTree.tsx'

/** An entry of the create menu. It has one of `builds`, `imports` and `children`, or is a folder or a link. */
export interface CreateEntry {
  text: string
  icon?: string
  type?: 'FOLDER' | 'ADD_LINK'
  /** The object type whose builder opens. */
  builds?: string
  /** What the uploader is asked for. */
  imports?: Pick<UploadRequest, 'type' | 'questionType'>
  children?: CreateEntry[]
}

export function canCreateIn(folder?: FolderRecord): boolean {
  // The shared root goes by a permission of the user, and its own `rights` aren't looked at.
  // Elsewhere the edit right decides, and a missing folder gives false.
  return folder?.id === SHARED_ROOT_ID
    ? UserStore.hasPermission('MICRO_COMMUNITY_MANAGE')
    : Boolean(folder?.rights?.edit)
}

/** Whether a folder takes more than other folders. */
export function takesItems(folder?: FolderRecord): boolean {
  // A folder in a shared community can be edited and still take only further folders.
  return Boolean(folder?.rights?.edit) && folder?.sourceType !== SOURCE_TYPES.USER_COMMUNITY
}

/** What this user can make in this folder. */
export function createMenu(folder?: FolderRecord): CreateEntry[] {
  const texts = lang.drive.create
  if (!canCreateIn(folder)) return []
  const newFolder: CreateEntry = {
    text: folder?.id === SHARED_ROOT_ID ? texts.sharedFolder : texts.folder,
    icon: 'p-icon-folder',
    type: 'FOLDER',
  }
  // Reached by shared folders with the edit right, and by a shared root that the user may manage
  // without having that right on it.
  if (!takesItems(folder)) return [newFolder]

  const builder = (builds: string, text: string) => ({ text, icon: iconOf(builds), builds })
  // The question type is given for the CSV imports alone and stays undefined for the others.
  const importer = (text: string, type: UploadRequest['type'], questionType?: string) => ({
    text,
    imports: { type, questionType },
  })
  // The order here is the order of the menu, and a text of '-' stands for a dividing line. Someone
  // without any of the permissions asked for below still gets six entries: folder, line, activity,
  // line, link and upload. As the activity has no condition, the two lines never meet.
  const entries: (CreateEntry | false)[] = [
    newFolder,
    { text: '-' },
    mayBuild('LESSON') && builder('LESSON', texts.lesson),
    mayBuild('ASSESSMENT') && builder('ASSESSMENT', texts.assessment),
    builder('LEARNINGACTIVITY', texts.activity),
    mayBuild('ASSIGNMENT') && builder('ASSIGNMENT', texts.assignment),
    mayBuild('ACTIVITYBANK') && builder('ACTIVITYBANK', texts.itemBank),
    mayBuild('RUBRIC') && builder('RUBRIC', texts.rubric),
    mayBuild('BEHAVIORAL_BADGE') && builder('BEHAVIORAL_BADGE', texts.badge),
    UserContext.isStaff() && builder('LEARNING_PACK', texts.pack),
    UserContext.isStaff() && builder('COURSE', texts.course),
    UserStore.hasPermission('NOTES_ACCESS') && builder('NOTEBOOK', texts.notebook),
    { text: '-' },
    { text: texts.link, icon: 'p-icon-chain', type: 'ADD_LINK' },
    { ...importer(texts.uploadFile, 'UPLOAD'), icon: 'p-icon-upload' },
    mayBuild('LESSON') && {
      text: texts.convert,
      icon: 'p-icon-flipchart',
      children: [
        importer(texts.flipchart, 'FLIPCHART'),
        importer(texts.powerpoint, 'POWERPOINT'),
        importer(texts.smartNotebook, 'NOTEBOOK'),
      ],
    },
    mayBuild('ASSESSMENT') && {
      text: texts.csv,
      icon: 'p-icon-table',
      children: [
        importer(texts.csvMultipleChoice, 'CSV', 'MULTIPLE_CHOICE'),
        importer(texts.csvShortText, 'CSV', 'SHORT_TEXT'),
        importer(texts.csvNumber, 'CSV', 'NUMBER'),
        importer(texts.csvMath, 'CSV', 'MATH'),
        importer(texts.qti, 'QTI'),
      ],
    },
  ]
  // Drops the entries whose condition failed, each of which left a `false` in its place.
  return entries.filter((entry) => entry !== false)
}
