/*
 * Edits the shared properties of a selection and stores them with one request for all ids. It
 * reuses the fields, validation and submitting of `DriveItemForm`, but leaves out name and
 * description and replaces the update step. The factory at the end picks this form whenever the
 * item carries an `items` array.
 */
import { showSuccess, tellGone } from '../notices.ts'
import { plain } from '../plain.ts'
import type { RawResource } from '../services/DriveResource.ts'
import { ResourceProviderService } from '../services/ResourceProviderService.ts'
import { DriveItemForm } from './DriveItemForm.tsx'
import type { FieldName } from './formValues.ts'

/** The properties that several items can have in common. What is left empty stays as each item has it. */
export class BulkPropertiesForm extends DriveItemForm {
  declare item: RawResource & { items: (RawResource & { id: string })[] }

  /**
   * The wrapper around the selection may have no id, which the base class would take for a new
   * item: it would then create instead of update, and report a cancelled creation on closing.
   */
  override get isNew(): boolean {
    return false
  }

  override get fields(): FieldName[] {
    return super.fields.filter((field) => field !== 'name' && field !== 'description')
  }

  override get title(): string {
    return this.item.name ?? ''
  }

  override get hint(): string {
    return this.lang.drive.details.form.bulkHint
  }

  override async _updateItem(value: object): Promise<void> {
    if (Object.keys(value).length > 0) {
      const items = plain(this.item.items)
      const { data = [] } = await ResourceProviderService.updateMetaData({
        ...value,
        idList: items.map(({ id }) => id),
      })
      // The source of each row is looked up by id among the items sent, so the order of the answer
      // doesn't matter.
      const saved = data.map((row) =>
        ResourceProviderService.sanitizeResource(row, undefined, items.find(({ id }) => id === row.id)?.sourceType),
      )
      this.trigger(this.EVENTS.BULK_EDIT_PROPERTIES, { items: saved })
      if (saved.length > 0) showSuccess(this.lang.drive.details.editPropsSuccess)
      tellGone(items, data)
    }
    this.close()
  }
}

export const EditPropertiesViewFactory = {
  create(item: RawResource, options: object = {}): DriveItemForm {
    const Form = Array.isArray(item.items) ? BulkPropertiesForm : DriveItemForm
    return new Form({ item, ...options })
  },
}
