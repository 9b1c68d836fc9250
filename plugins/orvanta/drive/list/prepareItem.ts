/*
 * Works out everything a list row shows for a resource and writes it onto the resource itself.
 * prepareItem gathers the parts: the icon and folder name come from the item labels, the picture
 * from thumbnailOf, the expiry text from subscriptionLabel and the type line from metaTypeOf.
 * Texts and the user's role are read at the time of the call, so a prepared item keeps its old
 * words until it is prepared again.
 */
import { DRIVE_CONSTANTS } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { Environment } from '#foundation/rest/Environment.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { UserContext } from '#foundation/users/UserContext.ts'
import { cssUrl } from '#foundation/utils/cssUrl.ts'
import { DateFormatter } from '#foundation/utils/DateFormatter.ts'
import { schoolNow } from '#foundation/utils/schoolTime.ts'
import type { DriveResource, SubscriptionInfo } from '../services/DriveResource.ts'
import { thumbnailPath } from '../services/resourceAddresses.ts'
import { folderName, iconOf } from './itemLabels.ts'

/** A resource with what its row shows. */
export interface ListedItem extends DriveResource {
  /** A style's value: a picture or a colour. */
  formattedThumbnail?: string | null
  iconType?: string
  /**
   * Holds the word "isFolder" or an empty string, not a boolean; empty also for a folder that
   * can't be opened here.
   */
  isFolder?: string
  metaType?: string
  metaLastUpdated?: string
  publishStatusMsg?: string
  statusClassName?: string
  expirationDate?: string | null
  /** "disabled" when it can't be chosen here. */
  disabledFlag?: string
  /** The number of its questions in words, where that matters. */
  activityCountDisplay?: string | false
}

/**
 * What the list around the item decides: hideFolderInfo keeps folders from opening, and isEnabled
 * set to false marks the row as disabled.
 */
interface Surroundings {
  hideFolderInfo?: boolean
  isPublisherRepo?: boolean
  isEnabled?: boolean
}

/** Adds to a resource what its row shows. */
export function prepareItem(
  item: ListedItem,
  { hideFolderInfo, isPublisherRepo = false, isEnabled = true }: Surroundings = {},
) {
  const { details, search } = lang.drive
  const iconType = iconOf(item.objectType)
  const expiry = item.subscriptionInfo?.expirationDate
  // Without an end date, or with 0, a subscription doesn't run out.
  const hasExpired = !!expiry && expiry < schoolNow()
  const opens = !hideFolderInfo && !hasExpired && DRIVE_CONSTANTS.FOLDER_OBJECT_TYPES.includes(item.objectType)
  // Changes and returns the item passed in, not a copy. The new values are all computed before the
  // first is written, so thumbnailOf and folderName still see the old fields. An external item
  // without an id takes its objectId or a generated one; an item that isn't external gets an empty
  // id.
  return Object.assign(item, {
    id: item.id || (item.external ? item.objectId || generateHouseId(false) : ''),
    formattedThumbnail: thumbnailOf(item),
    iconType,
    assessment: item.hasAssessment,
    protectedIcon: item.protectedObject ? 'icon-protected' : '',
    iconTypeComplete: item.hasAssessment ? `${iconType} has-assessment` : iconType,
    name: item.objectType === 'CATEGORY' ? folderName(item) : item.name,
    isFolder: opens ? 'isFolder' : '',
    duration: item.duration || 0,
    statusClass: item.statusClass || '',
    isPublisherRepo,
    metaType: metaTypeOf(item, isPublisherRepo) ?? item.objectType?.toLowerCase() ?? '',
    isPublished: item.productId,
    publishStatusMsg: item.productId ? (item.revoked ? details.publish.revokeddLbl : details.publish.publishedLbl) : '',
    statusClassName: item.productId ? (item.revoked ? 'removed-product' : 'published-product') : '',
    metaLastUpdated: stringFormat(search.lastModifiedLbl, DateFormatter.format(item.lastUpdatedOn, 'FULL_DATE')),
    expirationDate: expiry ? subscriptionLabel(item.subscriptionInfo!, expiry) : null,
    disabledFlag: isEnabled ? '' : 'disabled',
  })
}

/**
 * The date is checked before the status, so a withdrawn subscription whose end has passed reads as
 * expired, not as removed.
 */
function subscriptionLabel({ status }: SubscriptionInfo, expiry: number): string {
  const { details, search } = lang.drive
  if (expiry < schoolNow()) return search.expiredLbl
  // What its publisher or the school has withdrawn opens no longer, however long it was paid for.
  if (status === 'DELETED') return details.publish.revokeddLbl
  return stringFormat(search.expirationLbl, DateFormatter.format(expiry, 'SHORT_DATE'))
}

/**
 * The first match wins: the resource's own thumbnail, then none if the item opts out, then a
 * colour, then a picture's address.
 */
function thumbnailOf(item: ListedItem): string | null {
  const { objectType, url = '', thumbnailResourceId } = item
  // Comes before the ignoreThumbInDrive check, so that flag doesn't hide a thumbnail with an id.
  if (thumbnailResourceId) return cssUrl(Environment.url + thumbnailPath(thumbnailResourceId))
  if (item.ignoreThumbInDrive) return null
  // A colour is the bare value, not wrapped by cssUrl: a url of "#ff0000" is used as it is, any
  // other gives way to the item's name.
  if (objectType === 'COLOR') return url.startsWith('#') ? url : item.name
  // A video without a picture of its own would be fetched whole.
  const picture = item.componentType === 'VIDEO' && item.thumbnailURL === item.formattedURL ? '' : item.thumbnailPath
  if (picture) return cssUrl(picture)
  return objectType === 'BACKGROUND' ? cssUrl(url) : null
}

/** The type line of the types that have words of their own for it. */
export function metaTypeOf({ objectType, hasAssessment }: Partial<ListedItem>, isPublisherRepo = false) {
  const { list, results } = lang.drive
  const labels: Record<string, string> = {
    CATEGORY: isPublisherRepo ? results.publisherLabel : results.categoryLabel,
    MICRO_COMMUNITY: UserContext.isStudent() ? results.categoryLabel : list.microCommunityLabel,
    LESSON: hasAssessment ? list.lessonHasAssessmentsLbl : list.lessonLabel,
    ASSESSMENT: list.assessmentLabel,
    ACTIVITYBANK: list.activityBankLabel,
    ASSIGNMENT: list.assignmentLabel,
    LEARNINGPACK: list.learningPackLabel,
    LEARNING_PACK: list.learningPackLabel,
    LEARNINGACTIVITY: list.learningActivityLabel,
    LEARNING_ACTIVITY: list.learningActivityLabel,
    FOLDER: list.folderLabel,
    SMART_NOTEBOOK: list.smartNotebookLbl,
    SCRIBORA: list.scriboraLbl,
    AS3A: list.scriboraLbl,
    AS4A: list.scriboraLbl,
    THREE_D_MODEL: list.three_d_model,
    SIMULATION: list.simulation,
    GRAPH_CALCULATOR: list.graph_calculator,
    AUGMENTED_REALITY: list.augmented_reality,
  }
  // Undefined for a type without an entry, so prepareItem falls back to the type in lower case:
  // "URL" becomes "url".
  return labels[objectType ?? '']
}
