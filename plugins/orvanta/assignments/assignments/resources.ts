import { ResourceSelectDialog } from '#drive/choosers/ResourceSelectDialog.tsx'
import { folderName } from '#drive/list/itemLabels.ts'
import { listOne, loadItemDetails } from '#drive/list/loadItemDetails.ts'
import type { ListedItem } from '#drive/list/prepareItem.ts'
import { showSuccess } from '#drive/notices.ts'
import { ResourceProviderService } from '#drive/services/ResourceProviderService.ts'
import { SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'

/** A resource as the drive's previews and actions read it. */
export async function loadResource(id: string): Promise<ListedItem> {
  const [item] = (await listOne(id)).data
  const resource = { ...item!, ...(await loadItemDetails(item!)) }
  // The drive lets only owners download. Here teachers and students get each other's files.
  return { ...resource, canDownload: resource.rights?.copy }
}

/** A dialog that asks for a folder of the user's drive, and copies the resource there. */
export function createCopyDialog({ id, name }: { id: string; name: string }): ResourceSelectDialog {
  const dialog = new ResourceSelectDialog({
    title: lang.assignment.builder.selectFolderTitle,
    selectable: 'single',
    providerFilters: [SOURCE_TYPES.USER_DRIVE],
    addToResources: true,
  })
  dialog.bind(dialog.EVENTS.RESOURCE_SELECT, async () => {
    const { added, importError } = lang.drive.details.addtomyresources
    const folder = dialog.currentDirectory!
    try {
      await ResourceProviderService.copyResources([{ id }], folder.id)
      showSuccess(stringFormat(added, name, folderName(folder)))
    } catch (error) {
      showRefusal(error, importError)
    }
  })
  return dialog
}
