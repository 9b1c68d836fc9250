/*
 * Renders the contents of one list row from an already prepared item: thumbnail, name, a line of
 * small print, then badges and date. Being an observer, it renders again when observable fields it
 * has read change, as when the list takes over an update. It adds no handlers of its own. The
 * class mod-opens on a folder's name is what the list's click handler looks for to drill into the
 * folder.
 */
import clsx from 'clsx'
import { observer } from 'mobx-react-lite'
import { SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { joinMeta } from '#foundation/locale/joinMeta.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { DateFormatter } from '#foundation/utils/DateFormatter.ts'
import { kindLabel, placeOf } from './itemLabels.ts'
import { type ListedItem, metaTypeOf } from './prepareItem.ts'
import { ResourceThumb } from './ResourceThumb.tsx'

interface ResourceRowProps {
  item: ListedItem
  /** A search finds things of one name in several folders. */
  showsFolder?: boolean
}

/** What every list shows of an item: picture, name, type, state and date. */
export const ResourceRow = observer(function ResourceRow({ item, showsFolder }: ResourceRowProps) {
  const { list, details } = lang.drive
  const { name, lastUpdatedOn, publishStatusMsg, expirationDate } = item
  return (
    <>
      <ResourceThumb item={item} />
      <span className={clsx('ov-resource-row ov-grow', item.disabledFlag && 'mod-disabled')}>
        <span className={clsx('ov-resource-row__name ov-cut', item.isFolder && 'mod-opens')} title={name}>
          <bdi>{name}</bdi>
        </span>
        <small className="ov-cut">{joinMeta(typeLine(item), showsFolder && placeOf(item))}</small>
      </span>
      {item.isSharedWithSchool && item.sourceType !== SOURCE_TYPES.USER_COMMUNITY && (
        <span
          className="p-icon-user-group"
          role="img"
          aria-label={details.share.everyoneLbl}
          title={details.share.everyoneLbl}
        />
      )}
      {item.protectedObject && (
        <span className="p-icon-lock" role="img" aria-label={list.protectedLbl} title={list.protectedLbl} />
      )}
      {item.featured && <span className="ov-tag lead">{details.featuredLbl}</span>}
      {expirationDate && <span className="ov-tag warning">{expirationDate}</span>}
      {publishStatusMsg && (
        <span className={clsx('ov-tag', item.revoked ? 'danger' : 'success', item.statusClassName)}>
          {publishStatusMsg}
        </span>
      )}
      {!!lastUpdatedOn && (
        <small className="ov-resource-row__date ov-num" title={item.metaLastUpdated}>
          {DateFormatter.format(lastUpdatedOn, 'SHORT_DATE')}
        </small>
      )}
    </>
  )
})

/**
 * The first case that applies wins, so the order matters: an activity count goes before an item
 * count, and both go before the plain type.
 */
function typeLine(item: ListedItem): string {
  const { itemCount, objectType } = item
  const { oneItem, items } = lang.drive.list
  if (item.activityCountDisplay) return `${kindLabel(objectType)} · ${item.activityCountDisplay}`
  // Zero is a count and is shown as such; only undefined falls through. The list sets undefined
  // when it shows some types only, and a folder then gets its type here.
  if (itemCount !== undefined) return itemCount === 1 ? oneItem : stringFormat(items, itemCount)
  // An empty text leaves the small print to the folder's place, if that is shown.
  if (objectType === 'COLOR' || objectType === 'BACKGROUND') return ''
  // The general label steps in only for null or undefined, so an empty text from metaTypeOf would
  // stand.
  return metaTypeOf(item, Boolean(item.isPublisherRepo)) ?? kindLabel(objectType)
}
