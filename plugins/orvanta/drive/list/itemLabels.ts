import { DRIVE_CONSTANTS } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { decodeLang } from '#foundation/locale/decodeLang.ts'
import { lang } from '#foundation/locale/lang.ts'
import { UserContext } from '#foundation/users/UserContext.ts'
import { getComponentType } from '../services/componentTypes.ts'
import type { RawResource } from '../services/DriveResource.ts'

/** The name of a folder or source, which may be the key of a text. */
export function folderName({ id, name = '', text }: { id?: string; name?: string; text?: string }): string {
  const { color, background } = lang.drive.actions.labels
  if (id === 'COLOR' || id === 'BACKGROUND') return id === 'COLOR' ? color : background
  return text || (name.startsWith('drive.') && decodeLang(name, lang)) || name
}

/** An item's folder, or the way from that of its course on: next year's copy of a course has the same names in it. */
export function placeOf({ drivePath = [] }: Pick<RawResource, 'drivePath'>): string {
  const course = drivePath.findIndex(({ objectType }) => objectType === 'COURSE')
  // "My Drive" would take the room of the course on a phone. A shared folder tells more.
  const hasNamedFolder = course > 1 || (course === 1 && drivePath[0]?.objectType === 'MICRO_COMMUNITY')
  const way = drivePath.slice(hasNamedFolder ? course - 1 : course)
  return way.map(folderName).join(' › ')
}

/** What a kind of item or an object type is called; nothing when it has no name. */
export function labelOfType(type = ''): string | undefined {
  return decodeLang(type.toLowerCase(), lang.drive.details.componentTypes)
}

/** What an item of this object type is, in a word. */
export function kindLabel(objectType?: string): string {
  const kind = getComponentType(objectType)
  const seen = kind === 'SHAREDCATEGORY' && UserContext.isStudent() ? 'CATEGORY' : kind
  return labelOfType(seen) ?? lang.drive.details.componentTypes.unknown
}

/** Those that lists draw in their own way. */
const LIST_ICONS: Record<string, string> = {
  LESSON: 'p-icon-resource-icon-lesson',
  BACKGROUND: 'p-icon-photo',
  COLOR: 'p-icon-palette',
}

export function iconOf(objectType = ''): string {
  const { ICONS } = DRIVE_CONSTANTS
  return LIST_ICONS[objectType] ?? ICONS[objectType] ?? ICONS[getComponentType(objectType)] ?? ''
}

const COLORS: Record<string, string> = {
  LESSON: 'k-lesson',
  ASSESSMENT: 'k-assessment',
  ACTIVITYBANK: 'k-assessment',
  RUBRIC: 'k-assessment',
  LEARNING_ACTIVITY: 'k-activity',
  ASSIGNMENT: 'k-poll',
  NOTEBOOK: 'k-notebook',
  CATEGORY: 'k-folder',
  SHAREDCATEGORY: 'k-whiteboard',
}

/** The class that gives a kind of item its colour. */
export const colorOf = (objectType?: string): string => COLORS[getComponentType(objectType)] ?? 'k-file'
