import { createRef, type ReactNode, type RefObject } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { StandardsService } from '#foundation/services/StandardsService.ts'
import type { AdminJurisdiction } from '#tenant-server/contract/setup.ts'
import { SelectableListItem } from '#ui-kit/elements/lists/SelectableListItem.tsx'
import { EmptyContainer } from '#ui-kit/elements/states/EmptyContainer.tsx'
import { RowText } from '../page/parts.tsx'
import { type RetryingList, SetupList } from '../page/SetupList.tsx'
import { SetupListView } from '../page/SetupListView.tsx'
import type { SetupNode } from '../SETUP_CONSTANTS.ts'
import { JurisdictionDetail } from './JurisdictionDetail.tsx'

/** The school's sets of standards, and which of their standards it offers. */
export class StandardsSetupModule extends SetupListView<AdminJurisdiction> {
  declare list: RefObject<RetryingList<AdminJurisdiction> | null>

  override init(options: object): void {
    super.init(options)
    this.list = createRef()
  }

  updateJurisdiction(jurisdiction: AdminJurisdiction): void {
    this.list.current?.updateItem(jurisdiction)
  }

  protected override _listContent(node: SetupNode): ReactNode {
    return (
      <SetupList<AdminJurisdiction>
        {...this.listEvents}
        ref={this.list}
        listKey={node.key ?? node.id}
        heading={(total) => stringFormat(lang.config.list.heading, node.name, total)}
        itemClass={JurisdictionListItem}
        empty={<EmptyContainer />}
        dataService={(pageNumber) => StandardsService.getAllAdminJurisdictions<AdminJurisdiction>(pageNumber + 1)}
      />
    )
  }

  protected override _detailContent(jurisdiction: AdminJurisdiction): ReactNode {
    return (
      <JurisdictionDetail
        key={jurisdiction.id}
        jurisdictionItem={jurisdiction}
        onDetailsDidChange={this.proxy(this.updateJurisdiction)}
      />
    )
  }
}

class JurisdictionListItem extends SelectableListItem<AdminJurisdiction> {
  override renderContent(): ReactNode {
    const { name, selectedStandards, totalStandards } = this.props
    const { selectedLabel } = lang.standards.standardsSetup.standardsList
    return (
      <>
        <span className="object-label notebook p-icon-bookmark" aria-hidden />
        <RowText title={name} meta={[`${selectedLabel} ${selectedStandards}/${totalStandards}`]} />
      </>
    )
  }
}
