import { SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { mayMove } from '../details/questions.tsx'
import { folderName } from '../list/itemLabels.ts'
import { showSuccess, tellGone } from '../notices.ts'
import { ResourceProviderService } from '../services/ResourceProviderService.ts'
import { type Destination, FolderChooser } from './FolderChooser.tsx'

interface Movable {
  id: string
  name?: string
}

/** Moves items into another folder: what dragging does, by touch and keyboard. */
export class MovePanel extends FolderChooser {
  override get EVENTS() {
    return { ...super.EVENTS, ITEM_MOVED: 'item:moved' }
  }

  get submitText(): string {
    return this.lang.drive.details.move.moveBtn
  }

  /** The community's own folders stay in it. */
  override get sourceTypes(): string[] {
    const isShelf = this.items.some(({ sourceType, owner }) => sourceType === SOURCE_TYPES.USER_COMMUNITY && !owner)
    if (isShelf) return [SOURCE_TYPES.USER_COMMUNITY]
    // Only its author takes a work out of the shared folders.
    const isOthers = this.items.some(
      ({ sourceType, authorAndOwner }) => sourceType === SOURCE_TYPES.MICRO_COMMUNITY && !authorAndOwner,
    )
    return isOthers ? [SOURCE_TYPES.MICRO_COMMUNITY] : super.sourceTypes
  }

  async putInto(folder: Destination): Promise<boolean> {
    const { items } = this
    const isSure = await mayMove(items, folder, { dragged: false })
    const hasMoved = isSure && (await moveItems(items, folder))
    if (hasMoved) this.trigger(this.EVENTS.ITEM_MOVED, { item: items[0], items, folder })
    return hasMoved
  }
}

/** Moves all of them or none, and tells the user which it was. What colleagues have deleted meanwhile holds up nothing. */
export async function moveItems(items: Movable[], folder: Destination): Promise<boolean> {
  const { moved, movedToShared, error: failed } = lang.drive.details.move
  try {
    const moves = items.map(({ id }) => ({ id, categoryId: folder.id }))
    const there = await ResourceProviderService.moveResource(moves)
    if (there.length > 0) {
      showSuccess(stringFormat(folder.isSharedWithSchool ? movedToShared : moved, folderName(folder)))
    }
    tellGone(items, there)
    return true
  } catch (error) {
    showRefusal(error, failed)
    return false
  }
}
