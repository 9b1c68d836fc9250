/*
 * Shows one resource in the drive's detail panel, starting from the little that the assignment
 * knows of it. The full item is fetched during init and handed to the base class when it arrives.
 */
import { DriveItemActions } from '#drive/details/DriveItemActions.ts'
import { ResourceDetailPanel } from '#drive/details/ResourceDetailPanel.tsx'
import { errorKeysOf } from '#foundation/rest/post.ts'
import type { AssignmentResource } from '#tenant-server/contract/assignments.ts'
import { loadResource } from '../resources.ts'

/** The drive's details of one resource, which it fetches itself. It offers editing to whoever the school lets edit. */
export class ResourcePanel extends ResourceDetailPanel {
  declare resource: Pick<AssignmentResource, 'id' | 'name' | 'objectType'>

  override init(options: object): void {
    // Of all the drive's actions only these three are offered, unless the options bring a set of
    // their own.
    const { EDIT, OPEN, EDIT_METADATA } = DriveItemActions.actionSet()
    super.init({
      actionSet: { EDIT, OPEN, EDIT_METADATA },
      disableLocationLink: true,
      showPreviewInDetail: true,
      ...options,
    })
    const { id, name, objectType } = this.resource
    // Init doesn't wait for this. If the read fails, the known name and type are shown with the
    // keys of the error.
    loadResource(id).then(
      (item) => this.loadResource(item),
      (error) =>
        this.loadResource({ id, name, objectType, driveEntry: { error: true, errorKeys: errorKeysOf(error) } }),
    )
  }
}
