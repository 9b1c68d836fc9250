/*
 * Edits one authentication provider: it loads a record into a form, follows the changes, and
 * saves, resets or deletes. `loadDetails` comes first; it sets `item`, the record being edited,
 * `resetState`, the one to go back to, and `snapshot`, against which unsaved changes are measured.
 * Each choice of type fires `AUTHENTICATION_PROVIDERS`, and the listener must answer with
 * `setDuplicate`, which is where the form's actions are built. Finished saves and deletions are
 * announced by events, so that the owner can update its list. `client` decides throughout which
 * group of service calls is used.
 */
import type { ReactNode } from 'react'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { showError } from '#foundation/notices/showNotice.ts'
import { reasonOf, showRefusal } from '#foundation/notices/showRefusal.ts'
import { errorKeysOf } from '#foundation/rest/post.ts'
import { guardLeaving } from '#foundation/routing/guardLeaving.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import type { AuthenticationProviderRecord, ProviderType } from '#tenant-server/contract/setup.ts'
import { ListFailure } from '#ui-kit/elements/states/ListStates.tsx'
import { ActionPanel } from '#ui-kit/legacy/layouts/ActionPanel.tsx'
import { askToDiscard } from '#ui-kit/modals/askToDiscard.ts'
import { confirmRemoval } from '#ui-kit/modals/confirmRemoval.ts'
import { showDone } from '../notices.ts'
import { PLACEHOLDER_ID } from './AuthenticationProviderList.tsx'
import { ProviderFields } from './ProviderFields.tsx'
import { providerErrorTexts } from './providerErrorTexts.ts'
import { providerFlags } from './providerFlags.ts'
import { TenantAuthenticationService as service } from './TenantAuthenticationService.ts'

type Provider = AuthenticationProviderRecord

const NOTICE_TIME = 5000

/** The form of one provider. Its record is replaced by each change, so that `resetState` stays as it was loaded. */
export class AuthenticationProviderEditor extends ActionPanel {
  /**
   * `declare` gives the type without creating a field, so nothing overwrites a value that the base
   * class has already set from the constructor's options.
   */
  declare tenantId: string
  declare client: boolean
  /**
   * The record as edited so far, with its two switches already adjusted to the type.
   */
  declare item?: Provider
  declare resetState?: Provider
  /** The record is new. */
  declare saveState: boolean
  declare duplicateAuthProvider: boolean
  declare types?: ProviderType[]
  /**
   * The last attempt to load the types failed, so a retry is shown in place of the form.
   */
  declare hasNoTypes?: boolean
  declare isSaving?: boolean
  /** The record as it is stored. */
  declare private snapshot?: string

  override get EVENTS() {
    return {
      ...super.EVENTS,
      AUTHENTICATION_SAVE: 'authentication:save',
      AUTHENTICATION_PROVIDERS: 'authentication:providers',
      AUTHENTICATION_DELETE: 'authentication:delete',
    }
  }

  override afterRender(): void {
    super.afterRender()
    // Both sides are JSON text, so members that are undefined make no difference. Before the first
    // record is loaded both are undefined, and leaving is not held up.
    this.untilDestroyed(guardLeaving(() => JSON.stringify(this.item) !== this.snapshot, askToDiscard))
  }

  get authProviderError(): string | false {
    const { authProviderError, unknown } = this.lang.tenantAdmin.authentication
    // Is false unless the type is taken. The type's name may still be missing while the types are
    // loading, hence the fallback text.
    return this.duplicateAuthProvider && stringFormat(authProviderError, this.type?.shortName || unknown)
  }

  async loadDetails(record: Provider, isNew: boolean): Promise<void> {
    // Takes out the four audit members, so that they are neither compared as edits nor sent back
    // on saving.
    const { createdOn: _a, createdBy: _b, lastUpdatedOn: _c, lastUpdatedBy: _d, ...copy } = record
    // Must be set before `_onProviderSelected`, whose event leads to `setDuplicate`, which reads
    // it to name and permit the actions.
    this.saveState = isNew
    this.resetState = copy
    this.title = isNew ? this.lang.tenantAdmin.authentication.newProvider : record.providerName
    this._onProviderSelected(copy)
    // Taken after `_onProviderSelected`, not from `copy`: a missing `driveEnabled` has become
    // false by then, and comparing with the raw record would report a change that nobody made.
    this.snapshot = JSON.stringify(this.item)
    await this.loadTypes()
  }

  /** The module's answer to `AUTHENTICATION_PROVIDERS`. */
  setDuplicate(isTaken: boolean): void {
    const { save, update, reset } = this.lang.tenantAdmin.datasource
    const isEditable = () => !this.item?.readOnly
    // A read-only record can be neither saved nor deleted, whatever the permissions.
    // AUTHENTICATION_PROVIDER_MANAGE is considered only for the self-serve providers.
    const maySave = () =>
      isEditable() &&
      this.hasPermission('TENANT_CONFIGURATION_ADMIN', ...(this.client ? ['AUTHENTICATION_PROVIDER_MANAGE'] : []))
    this.duplicateAuthProvider = isTaken
    // The actions are rebuilt with each answer, because `enabled` is a plain value fixed here,
    // whereas the `capable` functions look at the current `item` when they are called.
    void this.loadItemActions(this.item, {
      SAVE: {
        actionText: this.saveState ? save : update,
        actionIcon: 'save',
        capable: maySave,
        enabled: !isTaken,
        handler: this.proxy(this._onFormUpdateClick),
      },
      RESET: {
        actionText: reset,
        actionIcon: 'undo',
        capable: isEditable,
        handler: this.proxy(this._onFormResetClick),
      },
      DELETE: {
        actionText: this.lang.config.actions.delete,
        actionIcon: 'trash-o',
        // A record that was never stored has nothing to delete.
        capable: () => maySave() && !this.saveState,
        handler: this.proxy(this._onDeleteClick),
      },
    })
  }

  /** The settings of one type are of no use to another. */
  _onProviderChanged(type?: ProviderType): void {
    const { id, active, providerName } = this.item ?? {}
    // `this.type` is still the former type here, since `item` has not been replaced yet. A name
    // equal to that type's name is taken as a default and follows the new type; a name such as
    // 'Our login' is kept. With no type chosen, a default name is cleared.
    const isOwnName = providerName && providerName !== this.type?.name
    this._onProviderSelected({
      id,
      active,
      authProviderId: type?.id,
      providerName: isOwnName ? providerName : type?.name,
    })
  }

  _onProviderSelected(record: Provider): void {
    // The switches survive only where the type supports them. A record with `driveEnabled: true`
    // whose type lacks `keepsDrive` ends up with false, and a missing value also becomes false.
    const { keepsLogin = false, keepsDrive = false } = providerFlags(record.authProviderId, this.client)
    this.item = {
      ...record,
      uiLoginEnabled: keepsLogin && Boolean(record.uiLoginEnabled),
      driveEnabled: keepsDrive && Boolean(record.driveEnabled),
    }
    // Comes after `item` is set, because the listener's answer builds actions that depend on it.
    this.trigger(this.EVENTS.AUTHENTICATION_PROVIDERS, { data: this.item })
  }

  _onFormResetClick(): void {
    // Goes through `_onProviderSelected` instead of assigning `item`, so the switches are adjusted
    // as on loading and the check for a taken type runs again.
    if (this.resetState) this._onProviderSelected(this.resetState)
  }

  async _onFormUpdateClick(): Promise<void> {
    // Both are read before the request, so the later steps speak of the record that was sent even
    // if another has been loaded meanwhile.
    const { item, saveState: isSave } = this
    if (!item || this.isSaving) return
    // The placeholder id exists only in the list, so a new record is sent with a null id.
    const record = { ...item, id: item.id === PLACEHOLDER_ID ? null : item.id }
    const save = this.client ? service.saveClientAuthenticationType : service.saveAuthenticationType
    this.isSaving = true
    try {
      const { data } = await save(record, record.id, this.tenantId)
      // A reply without data brings no notice and no event, and the snapshot stays, so the edits
      // still count as unsaved. `finally` clears `isSaving` on this path too.
      if (!data) return
      // Precedes the event, so that listeners which change the list's selection find a form
      // without unsaved changes.
      this.snapshot = JSON.stringify(item)
      showDone(this.lang.tenantAdmin.authentication.saveSuccess, NOTICE_TIME)
      this.trigger(this.EVENTS.AUTHENTICATION_SAVE, { data, isSave })
    } catch (failure) {
      // A key without a text of its own is shown as it is. Only an empty list of keys yields ''
      // and thereby the general server error.
      const text = this._translateErrorKey(errorKeysOf(failure)) || this.lang.core.errors.serverError
      showError(text, NOTICE_TIME)
    } finally {
      this.isSaving = false
    }
  }

  _translateErrorKey(keys: string[]): string {
    return keys.map((key) => reasonOf(key, providerErrorTexts()) ?? key).join(' ')
  }

  async _onDeleteClick(): Promise<void> {
    const { deleteTitle, unnamed, deleteAuthentication } = this.lang.tenantAdmin.authentication
    // Uses the record as loaded, so the question names the provider by its loaded name and not by
    // one just typed.
    const { id, providerName } = this.resetState ?? {}
    if (!id || !(await confirmRemoval(stringFormat(deleteTitle, providerName || unnamed), deleteAuthentication))) return
    try {
      const { data } = await (this.client ? service.deleteClientAuthentication(id) : service.deleteAuthentication(id))
      if (data) this.trigger(this.EVENTS.AUTHENTICATION_DELETE, { id })
    } catch (failure) {
      showRefusal(failure, this.lang.config.details.errors.deleteFailed)
    }
  }

  override _panelContent(): ReactNode {
    const { item, types } = this
    // A failure is tested first, because `types` is also unset then and the next line would draw
    // nothing instead of the retry.
    if (this.hasNoTypes) return <ListFailure onRetry={() => void this.loadTypes()} />
    if (!item || !types) return null
    return (
      // The answer takes the place of what is shown.
      <div inert={this.isSaving}>
        <ProviderFields
          record={item}
          types={types}
          flags={providerFlags(item.authProviderId, this.client)}
          typeError={this.authProviderError || undefined}
          onTypeChange={this.proxy(this._onProviderChanged)}
          onChange={(changes) => (this.item = { ...this.item, ...changes })}
        />
      </div>
    )
  }

  private get type(): ProviderType | undefined {
    return this.types?.find(({ id }) => id === this.item?.authProviderId)
  }

  private async loadTypes(): Promise<void> {
    this.hasNoTypes = false
    try {
      // The types are fetched once and kept for later records. After a failure `types` is still
      // unset, so a retry or the next `loadDetails` asks again.
      this.types ??= (await (this.client ? service.getClientRefAuthProviders() : service.getRefAuthProviders())).data
    } catch (error) {
      ErrorLog.error('AuthenticationProviderEditor -> loadTypes', error)
      this.hasNoTypes = true
    }
  }
}
