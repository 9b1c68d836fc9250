import type { ReactNode, Ref } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import type { RosterClass } from '#tenant-server/contract/setup.ts'
import { SelectableListItem } from '#ui-kit/elements/lists/SelectableListItem.tsx'
import { EmptyContainer } from '#ui-kit/elements/states/EmptyContainer.tsx'
import { nameOf, RowText } from '../page/parts.tsx'
import { type RetryingList, SetupList } from '../page/SetupList.tsx'
import type { SetupNode } from '../SETUP_CONSTANTS.ts'
import { TenantSetupService } from '../TenantSetupService.ts'

interface RosterListProps {
  ref?: Ref<RetryingList<RosterClass>>
  classDetail: SetupNode
  query: string
  onSelect: (section?: RosterClass) => void
  onOpen: () => void
}

export function RosterList({ classDetail, query, ...events }: RosterListProps) {
  return (
    <SetupList<RosterClass>
      {...events}
      listKey={`${classDetail.key} ${query}`}
      heading={(total) => stringFormat(lang.config.permissions.labels.searchResults, total)}
      itemClass={RosterListItem}
      empty={query ? undefined : <EmptyContainer description="" />}
      dataService={(pageNumber, pageSize) => TenantSetupService._findSection({ query, pageNumber, pageSize })}
    />
  )
}

class RosterListItem extends SelectableListItem<RosterClass> {
  override renderContent(): ReactNode {
    const { title, code, staff } = this.props
    return <RowText title={title} meta={[code, ...staff.map(nameOf)]} />
  }
}
