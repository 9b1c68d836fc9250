/*
 * Turns a listed item into the texts and lists that the detail panel shows, without changing the
 * item. Most descriptive values come from the drive entry if there is one, whereas protection,
 * source and publishing are read from the item itself. The helpers below word names, authors and
 * the publish status, and put grades and standards in numeric order.
 */
import { SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { builtInName } from '#foundation/locale/builtInName.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { DateFormatter } from '#foundation/utils/DateFormatter.ts'
import type { ListedItem } from '../list/prepareItem.ts'
import type { AuthorProfile, Coded } from '../services/DriveResource.ts'
import { readersText } from './readersOf.ts'
import { remarksOf } from './remarksOf.ts'

/** An item's properties as the detail panel words them. */
export function displayFields(item: ListedItem, hasStandards: boolean) {
  const { details, search } = lang.drive
  // Either the entry or the item is used as a whole: a property that the entry lacks is not looked
  // up on the item.
  const stored = item.driveEntry ?? item
  const { startDate, completedDate } = stored as { startDate?: number; completedDate?: number }
  const shortDate = (time?: number) => DateFormatter.format(time, 'SHORT_DATE')
  const standards = byNumber(stored.learningStandardItems ?? [], ({ code }) => code ?? '')
  const isProtected = Boolean(item.protectedItem || item.protectedObject)
  return {
    userFullName: item.authorProfile && publicName(item.authorProfile),
    subjectString: nameOf(stored.subject),
    gradeLevelString: byNumber((stored.gradeLevels ?? []).map(nameOf), String).join(', '),
    regionString: (stored.regions ?? []).map((region) => (region as Coded).description || nameOf(region)).join(', '),
    languageString: nameOf(stored.language),
    learningStandards: hasStandards ? standards : [],
    description: stored.description ?? '',
    notes: remarksOf(stored),
    tags: (stored.tags ?? '')
      .split(',')
      .map((tag) => tag.trim())
      .filter(Boolean),
    startEndDate: startDate && completedDate ? `${shortDate(startDate)} - ${shortDate(completedDate)}` : '',
    durationString: stored.duration ? stringFormat(search.daysFieldLbl, stored.duration) : '',
    shareMode: readersText(item),
    sourceDomain:
      (item.source || item.external) && !item.fileId && /^https?:/i.test(item.url ?? '') ? item.url : undefined,
    publishStatusMsg: item.productId && item.sourceType !== SOURCE_TYPES.PUBLISHER_REPO ? publishStatusOf(item) : '',
    isProtected,
    _protectedStateLabel: isProtected ? details.protectedItemLbl : details.nonProtectedItemLbl,
  }
}

/**
 * A string is taken as the name itself. For an object, an empty name falls back to the title.
 */
function nameOf(value?: Coded | string | null): string {
  return builtInName(typeof value === 'string' ? value : value?.name || value?.title)
}

/** Numbers in their order, behind all that is no number, which keeps its own. */
function byNumber<Value>(values: readonly Value[], textOf: (value: Value) => string): Value[] {
  // Text that is no number gives NaN and so ranks as 0. The sort is stable and works on a copy, so
  // equal ranks keep their order and the item's own list stays as it is: 10, 9, K becomes K, 9,
  // 10.
  const rank = (value: Value) => Number(textOf(value)) || 0
  return values.toSorted((a, b) => rank(a) - rank(b))
}

/**
 * A first or last name alone isn't shown; both are needed, or the fallback is used.
 */
function publicName({ publicName, companyName, firstName, lastName }: AuthorProfile): string {
  return (
    publicName ||
    companyName ||
    (firstName && lastName ? `${firstName} ${lastName}` : lang.core.usernames.usernameFallback)
  )
}

function publishStatusOf({ revoked, driveEntry }: ListedItem): string {
  const { revokeddLbl, publishedLbl, publishedOnLbl } = lang.drive.details.publish
  const day = driveEntry?.lastPublishedOn as number | undefined
  // Comes before the date, since an item that was revoked may still carry the day it was last
  // published.
  if (revoked) return revokeddLbl
  return day ? stringFormat(publishedOnLbl, DateFormatter.format(day, 'SHORT_DATE')) : publishedLbl
}
