import { SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { Environment } from '#foundation/rest/Environment.ts'
import { UserContext } from '#foundation/users/UserContext.ts'
import { escapeHtml } from '#foundation/utils/escapeHtml.ts'
import type { Row } from '../list/ResourceListView.tsx'
import { isOfKind, objectTypesOf } from '../services/componentTypes.ts'
import { ResourceSelectDialog } from './ResourceSelectDialog.tsx'

const { ORVANTA_PACK, USER_DRIVE, USER_COMMUNITY, TENANT_COMMUNITY, USER_REPO, WEB_IMAGE } = SOURCE_TYPES
const SOURCES = [ORVANTA_PACK, USER_DRIVE, USER_COMMUNITY, TENANT_COMMUNITY, USER_REPO]

/** Chooses a picture or a sound for a rich text. `RESOURCE_SELECT` carries its markup as `htmlValue`. */
export class RichTextResourcePicker extends ResourceSelectDialog {
  /** In pixels. */
  declare maxResourceWidth?: number
  declare maxResourceHeight?: number

  override init(options: object = {}): void {
    const settings = {
      allowUpload: true,
      selectable: 'single',
      selectableFilters: objectTypesOf('IMAGE', 'AUDIO'),
      contentFilters: objectTypesOf('IMAGE', 'AUDIO', 'CATEGORY'),
      // Whoever reads a student's text is shown no pictures from outside the school.
      providerFilters: UserContext.isStudent() ? SOURCES : [...SOURCES, WEB_IMAGE],
    }
    super.init({ ...settings, ...options } as object)
  }

  override announce(item?: Row | Row[]): void {
    super.announce(item, { htmlValue: this.toMarkup([item].flat()[0]) })
  }

  /** What is uploaded from a text belongs into it. */
  protected override handleUploaded(): void {
    void this._onResourceSelected()
  }

  private toMarkup(item?: Row): string {
    const source = escapeHtml(Environment.getMappedURL(item?.formattedURL))
    if (isOfKind(item?.objectType, 'AUDIO')) {
      return `<span class="cke-audio"><audio controls><source src="${source}"></audio><p></p></span>`
    }
    const limits = `max-width: ${Number(this.maxResourceWidth) || 400}px; max-height: ${Number(this.maxResourceHeight) || 300}px`
    return isOfKind(item?.objectType, 'IMAGE') ? `<img style="${limits}" src="${source}">` : ''
  }
}
