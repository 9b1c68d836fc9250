/*
 * Shows the providers as a list sorted by name, with a button for adding one. Records come from
 * one of two services, depending on `client`, and are sorted before they are handed to the base
 * list. A provider being added is a row with the id `PLACEHOLDER_ID`, which the template and
 * `isTaken` treat apart from the stored ones. The list only announces that adding was asked for or
 * that the side column should hide; its owner acts on these events.
 */
import type { ReactNode } from 'react'
import { compareNames } from '#foundation/locale/compareNames.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { DateFormatter } from '#foundation/utils/DateFormatter.ts'
import type { AuthenticationProviderRecord } from '#tenant-server/contract/setup.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { EmptyState } from '#ui-kit/elements/states/EmptyState.tsx'
import { ListFailure } from '#ui-kit/elements/states/ListStates.tsx'
import type { ListItem, ListReply } from '#ui-kit/legacy/lists/ListSource.ts'
import { PagedListView } from '#ui-kit/legacy/lists/PagedListView.tsx'
import { RowText } from '../page/parts.tsx'
import { ListHead } from '../page/SetupList.tsx'
import { TenantAuthenticationService } from './TenantAuthenticationService.ts'

/** The id of the row that stands for a provider which is being added. */
export const PLACEHOLDER_ID = 'tmp'

/** The school's providers by name. */
export class AuthenticationProviderList extends PagedListView {
  declare tenantId: string
  /** The self-serve providers, in the place of those of the tenant's configuration. */
  declare client: boolean
  /**
   * Ascending by default; false reverses the order that `fetchListData` produces.
   */
  declare sortAsc: boolean

  override get EVENTS() {
    return { ...super.EVENTS, AUTHENTICATION_ADD: 'authentication:add', HIDE_RIGHT_COL: 'hide:rightcol' }
  }

  get createAuthPerm(): boolean {
    return this.hasPermission('TENANT_CONFIGURATION_ADMIN', 'AUTHENTICATION_PROVIDER_MANAGE')
  }

  override init(options: object): void {
    const listLabel = this.lang.config.tree.names.authenticationProviders
    // The caller's options are spread last, so they win over these defaults, the label included.
    super.init({ autoBind: true, autoSelectFirstItem: true, sortAsc: true, listLabel, ...options })
  }

  override async fetchListData(): Promise<ListReply> {
    // The two replies differ in shape: the self-serve one is the array itself, the other holds it
    // under `authentications`.
    const records = this.client
      ? (await TenantAuthenticationService.getClientRefAuthTypesList()).data
      : (await TenantAuthenticationService.findAuthenticationSchemas(this.tenantId)).data?.authentications
    const sign = this.sortAsc ? 1 : -1
    // `sign` turns the comparison round: where a name compares as -1, descending order makes it 1.
    // Records without a name are compared as '', `toSorted` leaves the reply's own array
    // untouched, and missing data stays undefined.
    return { data: records?.toSorted((a, b) => sign * compareNames(a.providerName ?? '', b.providerName ?? '')) }
  }

  /** Whether a stored provider other than this one has its type. */
  isTaken({ id, authProviderId }: AuthenticationProviderRecord): boolean {
    // Leaves out the record itself, so an unchanged provider does not clash with its own row, and
    // the placeholder, which is not stored. If row 7 has type 3, a new record of type 3 is taken,
    // while record 7 is not. Only rows that the source holds are searched.
    const others = this.source.items.filter((item) => item.id !== id && item.id !== PLACEHOLDER_ID)
    return others.some((item) => item.get('authProviderId') === authProviderId)
  }

  _onAddClick(): void {
    this.trigger(this.EVENTS.AUTHENTICATION_ADD)
  }

  override _onDatabound(): void {
    // Without a selection there is nothing to show beside the list, for instance when it came back
    // empty.
    this.trigger(this.EVENTS.HIDE_RIGHT_COL, { hide: !this.getCurrentSelection() })
  }

  override _listTemplate(item: ListItem): ReactNode {
    const texts = this.lang.tenantAdmin.authentication
    // The placeholder has no stored name or date, so it gets a fixed title and returns before
    // those are read.
    if (item.id === PLACEHOLDER_ID) return <RowText title={texts.newProvider} meta={[]} />
    const { providerName = '', active, readOnly, lastUpdatedOn } = item as AuthenticationProviderRecord
    // Worked out for each stored row, but shown only for editable ones; a read-only row carries
    // the operator's mark in its place.
    const changed = stringFormat(
      this.lang.drive.search.lastModifiedLbl,
      DateFormatter.format(lastUpdatedOn, 'FROM_NOW'),
    )
    return (
      <>
        <RowText title={providerName} meta={[readOnly ? texts.operatorMark : changed]} />
        {!active && <span className="ov-tag warning">{this.lang.config.list.inactive}</span>}
      </>
    )
  }

  override _getEmptyContentTemplate(): ReactNode {
    const { emptyTitle, emptyDescription } = this.lang.tenantAdmin.authentication
    // A failed load also leaves the list empty, so it is told apart first and offers a retry
    // instead of claiming that there are no providers.
    if (this.source.hasFailed) return <ListFailure onRetry={() => this.load()} />
    return <EmptyState wrapperCls="p-icon-sign-in" title={emptyTitle} description={emptyDescription} />
  }

  override _tplContent(): ReactNode {
    const { add } = this.lang.tenantAdmin.authentication
    // The add button appears only for users who pass `createAuthPerm`; the list itself is drawn
    // regardless.
    return (
      <>
        <ListHead title={this.listLabel ?? ''}>
          {this.createAuthPerm && <Button icon="p-icon-plus" text={add} action={this.proxy(this._onAddClick)} />}
        </ListHead>
        {this._constructList()}
      </>
    )
  }
}
