import { observer } from 'mobx-react-lite'
import { lang } from '#foundation/locale/lang.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { CONVERTIBLE_TYPES } from '#tenant-server/contract/imports.ts'
import type { ListedItem } from '../list/prepareItem.ts'
import { SCHOOL_SOURCES } from '../services/fetchResourceDetail.ts'
import { converting } from '../uploads/arrivals.ts'
import { convert } from '../uploads/upload.ts'

/** Whether the user can make a lesson of a presentation, a flipchart or a notebook file. */
export function canConvert(item: ListedItem): boolean {
  const isBound = (item.protectedItem && !item.authorAndOwner) || Boolean(item.fromProduct)
  return (
    CONVERTIBLE_TYPES.some((type) => type === item.objectType) &&
    SCHOOL_SOURCES.includes(item.sourceType) &&
    Boolean(item.rights?.copy) &&
    !isBound &&
    UserStore.hasPermission('LESSON_ACCESS')
  )
}

/** The main action of what can become a lesson. */
export const ConvertButton = observer(function ConvertButton({ item }: { item: ListedItem }) {
  return (
    <button
      type="button"
      className="button button-primary mod-full p-icon-resource-icon-lesson"
      data-action="CONVERT"
      disabled={converting.has(item.id)}
      onClick={() => convert(item)}
    >
      {lang.drive.details.actions.convert}
    </button>
  )
})
