/*
 * Puts copies of the chosen items into a folder and reports each copy by an event. Items of the
 * user's own sources go the way of the folder chooser: walk, submit, putInto. Web items skip the
 * walk; showFolders asks about a name that is taken and calls putInto with the root itself, behind
 * a spinner.
 */
import type { ReactNode } from 'react'
import { DRIVE_CONSTANTS, SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { post } from '#foundation/rest/post.ts'
import { LoadingSpinner } from '#ui-kit/elements/states/loading.tsx'
import { confirm } from '../details/questions.tsx'
import { folderName } from '../list/itemLabels.ts'
import type { ListedItem } from '../list/prepareItem.ts'
import { OWN_SOURCES } from '../list/toListRequest.ts'
import { showSuccess } from '../notices.ts'
import type { DriveResource, RawResource } from '../services/DriveResource.ts'
import { ResourceProviderService } from '../services/ResourceProviderService.ts'
import { type Destination, FolderChooser } from './FolderChooser.tsx'

/** Copies items into a folder of the user's. What comes from outside the school's servers goes into the root at once. */
export class AddToResourcesPanel extends FolderChooser {
  override get EVENTS() {
    return { ...super.EVENTS, ITEM_DUPLICATED: 'item:duplicated' }
  }

  get submitText(): string {
    return this.lang.drive.details.addtomyresources.addBtn
  }

  /**
   * One item with a source, or of an own source type, is enough to bring the folders back for the
   * whole selection.
   */
  get isWebItem(): boolean {
    return this.items.every(({ source, sourceType }) => !source && !OWN_SOURCES.includes(sourceType))
  }

  /**
   * For web items the work counts as done whatever came of it, so the panel closes even after a
   * refusal: it has no folders from which to try again.
   */
  override async showFolders(): Promise<void> {
    if (!this.isWebItem) return super.showFolders()
    await this.work(async () => {
      if (await this.mayAdd()) {
        const id = ResourceProviderService.getProviderIdForSourceType(SOURCE_TYPES.USER_DRIVE) ?? ''
        await this.putInto({ id, text: this.lang.drive.search.orvantaDriveLbl })
      }
      return true
    })
  }

  /**
   * Web providers get one request per item, the others one for the whole selection. If the second
   * of three web items fails, two copies are announced, both notices appear, and the result is
   * false, so a chooser with folders stays open for another try.
   */
  async putInto(folder: Destination): Promise<boolean> {
    const { added, severalAdded, importError } = this.lang.drive.details.addtomyresources
    const { items } = this
    // What the web search finds lies on many servers, and some don't answer.
    const results = await Promise.allSettled<DriveResource | DriveResource[]>(
      DRIVE_CONSTANTS.WEB_PROVIDERS.includes(items[0]!.sourceType)
        ? items.map((item) => addFromWeb(item, folder.id))
        : [ResourceProviderService.copyResources(items, folder.id)],
    )
    const failure = results.find((result) => result.status === 'rejected')
    // Results stand in the order of the items, so index finds the original of a copy. The single
    // request for a whole selection has no copies when it fails, so its index is never used for
    // that.
    const copies = results.flatMap((result, index) => {
      if (result.status === 'rejected') return []
      // The answer to a copy leaves out what is in it. A list reads an item's details when it has none.
      return [result.value].flat().map((copy) => ({
        item: { ...copy, driveEntry: undefined },
        // A second press brings what is still selected.
        unselected: failure && items[index],
      }))
    })
    for (const copy of copies) this.trigger(this.EVENTS.ITEM_DUPLICATED, copy)
    // Without a copy there is no name either, and the success notice is left out.
    const [text, what] = copies.length > 1 ? [severalAdded, copies.length] : [added, copies[0]?.item.name]
    if (what) showSuccess(stringFormat(text, what, folderName(folder)))
    if (failure) showRefusal(failure.reason, importError)
    return !failure
  }

  /** Asks first if the drive has one of that name. */
  private async mayAdd(): Promise<boolean> {
    const { duplicateLabel, duplicateBtnConfirmMessage, importError } = this.lang.drive.details.addtomyresources
    try {
      const { warnMsgs } = await ResourceProviderService.nameExistsInCloudFolder(this.items.map(_getResourceUrl))
      if (warnMsgs?.[0] !== 'exist') return true
      return await confirm({ title: duplicateLabel, msg: duplicateBtnConfirmMessage })
    } catch (error) {
      // If the check itself fails, nothing is added.
      showRefusal(error, importError)
      return false
    }
  }

  override _tplContent(): ReactNode {
    return this.isWebItem ? <LoadingSpinner wrapperCls="ov-drive-waiting" /> : super._tplContent()
  }
}

/**
 * The url must already have a query, as more is joined on with "&". Encoding keeps a name such as
 * "A&B" in one piece, as "A%26B".
 */
function _getResourceUrl({ url, name, objectType }: ListedItem): string {
  return `${url}&filename=${encodeURIComponent(name)}&resourceType=${encodeURIComponent(objectType)}`
}

export async function addFromWeb({ componentType, name, url }: ListedItem, categoryId: string) {
  const added = await post<RawResource>('/drive/addFromWeb', { componentType, name, url, categoryId })
  return ResourceProviderService.sanitizeResource(added, undefined, SOURCE_TYPES.USER_DRIVE)
}
