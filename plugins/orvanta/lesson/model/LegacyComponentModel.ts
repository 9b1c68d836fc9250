/*
 * Keeps one component observable and gives it back as plain data when it is stored or copied.
 * Styles and blob are filled in when missing, so that a card can read fields such as
 * `blob.components` without checking for them first.
 */
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import type { ObservableRecord } from '#ui-kit/legacy/core/ObservableRecord.ts'
import type { ComponentBlob, ComponentStyles, NewComponent } from './Component.ts'
import { copyAsNew, givenFields, LegacyModel } from './LegacyModel.ts'

/** A component as the older screens observe it. */
export class LegacyComponentModel extends LegacyModel {
  declare id?: string
  declare type: string
  declare ordinal?: number
  declare elementType?: string
  declare isDuplicate?: boolean
  declare styles: ObservableRecord & ComponentStyles
  declare blob: ObservableRecord & ComponentBlob

  override init(fields: object): void {
    // The empty objects come first so that given ones replace them.
    super.init({ styles: {}, blob: {}, ...givenFields(fields) })
  }

  override toJSON(): NewComponent {
    return super.toJSON() as NewComponent
  }

  /**
   * Starts from plain data, so the result is no model: `LegacyCardModel` wraps it again when it
   * duplicates a component.
   */
  clone(): NewComponent {
    return copyAsNew(this.toJSON()) as NewComponent
  }

  isGroup(): boolean {
    return this.type === COMPONENT_TYPE.GROUP
  }
}
