/*
 * Fits the general builder page to packs. Header, module, fetching, the check of the kind and the
 * blank record all read the setup getter, so a subclass can swap them together by overriding it.
 */
import { LegacyBuilderHeader } from '#builder/older/LegacyBuilderHeader.tsx'
import { BuilderPage, type EntityRoute } from '../frame/BuilderPage.tsx'
import type { BuilderSetup } from './builder/BuilderSetup.ts'
import { PackBuilder } from './builder/PackBuilder.ts'
import { PACK_SETUP } from './PACK_SETUP.ts'
import type { Member } from './packRecords.ts'

/** Where a content bundle is put together. */
export default class PackBuilderPage extends BuilderPage {
  get setup(): BuilderSetup {
    return PACK_SETUP
  }

  override _constructHeader(): LegacyBuilderHeader {
    const { texts, headerClass } = this.setup
    return new LegacyBuilderHeader({ _builderHeader: texts().headerLbl, headerClass })
  }

  override _constructModule(): PackBuilder {
    return new PackBuilder({ setup: this.setup })
  }

  override _fetchEntity({ id }: EntityRoute): Promise<Member> {
    return this.setup.fetch(id)
  }

  /** The address may name any item of the drive. */
  override async _canEdit(entity?: Member): Promise<boolean> {
    // Without an entity there is no kind to check yet. One of another kind is refused before the
    // inherited check is asked.
    const isOwnKind = !entity || this.setup.objectTypes.includes(entity.objectType ?? '')
    return isOwnKind && super._canEdit(entity)
  }

  override _renderEntity(entity?: Member): void {
    // A new pack starts as a record that holds just its type.
    super._renderEntity(entity ?? { objectType: this.setup.objectTypes[0] })
  }
}
