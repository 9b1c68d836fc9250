import { SHARED_ROOT_ID } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import type { ActionSet } from '#ui-kit/legacy/layouts/FormActionMenu.tsx'
import type { Row } from '../list/ResourceListView.tsx'
import { ResourceBrowseDialog } from './ResourceBrowseDialog.tsx'

/** The dialog under the names that most callers know its actions by. With `addToResources` it chooses a folder. */
export class ResourceSelectDialog extends ResourceBrowseDialog {
  /** The choice is the folder on show: owners read `sender.currentDirectory`. */
  declare addToResources?: boolean

  override init(options: { addToResources?: boolean; actionSet?: ActionSet } = {}): void {
    const forFolders = {
      autoSelectFirstItem: false,
      hideFolderInfo: true,
      contentFilters: ['CATEGORY'],
      useContentFilters: true,
    }
    super.init({ ...options, ...((options.addToResources ?? this.addToResources) && forFolders) })
  }

  override createActionSet(): ActionSet {
    const { SELECT, CANCEL } = super.createActionSet()
    return { RESOURCE_SELECT: SELECT!, CANCEL_SELECTION: CANCEL! }
  }

  override get canChoose(): boolean {
    if (!this.addToResources) return super.canChoose
    return this.currentDirectory !== undefined && this.currentDirectory.id !== SHARED_ROOT_ID
  }

  override async _onResourceSelected(): Promise<void> {
    if (this.addToResources) this.announce(this.resourceList.getCurrentSelection() as Row | undefined)
    else await super._onResourceSelected()
  }
}
