/*
 * Turns the drive's resource chooser into a picker for a single image, by giving it other defaults
 * and other actions.
 */
import { ResourceSelectDialog } from '#drive/choosers/ResourceSelectDialog.tsx'
import { objectTypesOf } from '#drive/services/componentTypes.ts'
import { SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import type { ActionSet } from '#ui-kit/legacy/layouts/FormActionMenu.tsx'

const { ORVANTA_PACK, USER_DRIVE, USER_COMMUNITY, TENANT_COMMUNITY, USER_REPO, WEB_IMAGE } = SOURCE_TYPES

/** Chooses or uploads one picture. */
export class ImagePickerFlyout extends ResourceSelectDialog {
  override get EVENTS() {
    return { ...super.EVENTS, RESOURCE_SELECTED: 'resource:select' }
  }

  override init(options: object = {}): void {
    // Categories are among the contents but not among what can be selected, so they can be listed
    // without being a valid choice.
    const settings = {
      title: this.lang.assessment.activityPanel.labelAnImage.chooseImgBtnLbl,
      allowUpload: true,
      selectable: 'single',
      selectableFilters: objectTypesOf('IMAGE'),
      contentFilters: objectTypesOf('IMAGE', 'CATEGORY'),
      providerFilters: [ORVANTA_PACK, USER_DRIVE, USER_COMMUNITY, TENANT_COMMUNITY, USER_REPO, WEB_IMAGE],
    }
    // The caller's options win; a list given there replaces the default list and isn't merged with
    // it.
    super.init({ ...settings, ...options } as object)
  }

  override createActionSet(): ActionSet {
    const { RESOURCE_SELECT, CANCEL_SELECTION } = super.createActionSet()
    // Keeps just two of the base's actions, under new keys.
    return { SELECT: { ...RESOURCE_SELECT, actionText: this.lang.bank.actions.insert }, BACK: CANCEL_SELECTION! }
  }
}
