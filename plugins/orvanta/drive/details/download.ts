/*
 * Decides whether an item may be downloaded and works out the address it is fetched from. A
 * lesson, assessment or learning activity is exported by the server under its `objectId`, while
 * other items come from their stored resource or their own `url`. `downloadItem` doesn't ask
 * `canDownload` itself, so whoever offers the download has to.
 */
import { DRIVE_CONSTANTS, SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { download } from '#foundation/rest/download.ts'
import { Environment } from '#foundation/rest/Environment.ts'
import { UserContext } from '#foundation/users/UserContext.ts'
import type { ListedItem } from '../list/prepareItem.ts'
import { isOfKind } from '../services/componentTypes.ts'
import { resourceAddress } from '../services/resourceAddresses.ts'

const EXPORTS: Record<string, string> = {
  LESSON: 'lesson/export?lessonId=',
  ASSESSMENT: 'assessment/export?assessmentId=',
  LEARNING_ACTIVITY: 'learningActivity/export?learningActivityId=',
}

/** These are of no use unless they can be taken away, protected or not. */
const ALWAYS_TAKEN =
  'FLIPCHART KESTRION_FLIP_CHART PDF DOC DOCX PPT PPTX AS4A AS3A SMART_NOTEBOOK OVL LEARNINGACTIVITY'.split(' ')

export function canDownload(item: ListedItem): boolean {
  const { objectType, componentType, sourceType } = item
  const isFile =
    !item.isFolder && !isOfKind(objectType, 'ORVANTA', 'WEBPAGE', 'BEHAVIORAL_BADGE', 'CATEGORY', 'SHAREDCATEGORY')
  const isFromWeb = DRIVE_CONSTANTS.WEB_PROVIDERS.includes(sourceType)
  // Protection doesn't bind the author and owner, nor the types in `ALWAYS_TAKEN`: a colleague's
  // protected PDF passes.
  const isLocked = item.protectedItem && !item.authorAndOwner && !ALWAYS_TAKEN.includes(objectType)
  // Only an explicit `false` forbids copying; an item without `rights` isn't held back by this.
  if (!item.canDownload || item.rights?.copy === false || isFromWeb || isLocked) return false
  if (componentType === 'LESSON' && UserContext.isStudent()) return false
  if (sourceType === SOURCE_TYPES.GOOGLE_DRIVE && componentType === 'UNKNOWN') return false
  // What isn't a file can still pass if its `componentType` has an export.
  return isFile || (componentType in EXPORTS && !item.relativeExternal)
}

export async function downloadItem(item: ListedItem): Promise<void> {
  const address = downloadAddress(item)
  if (address) await download(address)
}

function downloadAddress({ componentType, objectId, url, external, driveEntry }: ListedItem): string | undefined {
  const exporting = EXPORTS[componentType]
  // Lesson 42 gives `lesson/export?lessonId=42&forceSave=true` and so on; its `url` isn't looked
  // at.
  if (exporting) return `${Environment.url}/fundara/${exporting}${objectId}&forceSave=true&humanReadable=true&version=3`
  if (!url) return undefined
  const stored = driveEntry && resourceAddress(driveEntry, false)
  if (external) return stored ?? `${url}&isDownloadable=true`
  return `${stored ?? url}&forceSave=true`
}
