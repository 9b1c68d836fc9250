/*
 * Shows the screens by which a user links an outside drive, one through a sign-in window and one
 * through a form for server, name and password. The shared base draws the back button and leaves
 * the rest to `renderContent`. Both views set `isBusy` around their request, report success by an
 * event that carries the provider, and turn a failure into a notice. Neither opens the drive
 * itself, so whoever creates the view has to listen for its event.
 */
import type { FormEvent, ReactNode } from 'react'
import { DRIVE_CONSTANTS } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { MessageKeys } from '#foundation/locale/MessageKeys.ts'
import { clearNotices, showError } from '#foundation/notices/showNotice.ts'
import { errorKeysOf } from '#foundation/rest/post.ts'
import { UserSessionService } from '#foundation/users/UserSessionService.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { AS_TYPED } from '#ui-kit/elements/form/AS_TYPED.ts'
import { TextField } from '#ui-kit/elements/form/Field.tsx'
import { EmptyState } from '#ui-kit/elements/states/EmptyState.tsx'
import { LegacyView } from '#ui-kit/legacy/core/LegacyView.tsx'
import { ResourceProviderService } from '../services/ResourceProviderService.ts'
import type { FolderRecord } from './DriveFolderTree.tsx'

/** Stands in the list's place while an outside account isn't connected. */
abstract class ConnectView extends LegacyView {
  /**
   * The folder record that is to be connected. Its `name` is the title, and each subclass takes
   * from it what its request needs: the `id` in one, the `domain` in the other.
   */
  declare provider: FolderRecord
  /**
   * True while a request runs. The buttons show it as their loading state.
   */
  declare isBusy?: boolean
  /** On a phone, back to the trees. */
  declare onBack: () => void

  abstract renderContent(): ReactNode

  override get elementCls(): string {
    return 'ov-connect-view'
  }

  override _tplContent(): ReactNode {
    return (
      <>
        <Button
          buttonType={3}
          wrapperCls="ov-connect-view__back"
          icon="p-icon-angle-left"
          text={this.lang.drive.search.backBtn}
          action={this.onBack}
        />
        {this.renderContent()}
      </>
    )
  }
}

/** Connects a cloud drive by its own sign-in, in a second window. */
export class ProviderConnectView extends ConnectView {
  override get EVENTS() {
    return { ...super.EVENTS, PROVIDER_CONNECTED: 'provider:connected' }
  }

  async connectProvider(): Promise<void> {
    const { connectPopupErrorMessage, providerConnectErrorMessage } = this.lang.drive.errors
    const { provider } = this
    // The provider's id picks the name of a `UserSessionService` method. An id without an entry
    // gives undefined, and the call below then throws inside the `try`, so the user gets the
    // general error message.
    const operation = DRIVE_CONSTANTS.PROVIDERS[provider.id as keyof typeof DRIVE_CONSTANTS.PROVIDERS]
    this.isBusy = true
    try {
      await UserSessionService[operation]()
      this.trigger(this.EVENTS.PROVIDER_CONNECTED, { provider })
    } catch (failure) {
      // A rejection may carry nothing at all, hence the optional chain. Only one with
      // `error.popupWindowFailed` set gets the message about the popup; any other gets the general
      // one.
      const isBlocked = (failure as { error?: { popupWindowFailed?: boolean } } | undefined)?.error?.popupWindowFailed
      showError(isBlocked ? connectPopupErrorMessage : providerConnectErrorMessage)
    } finally {
      this.isBusy = false
    }
  }

  renderContent(): ReactNode {
    const { connectHint, connectBtn } = this.lang.drive.provider
    return (
      <EmptyState wrapperCls="p-icon-cloud-download" title={this.provider.name} description={connectHint}>
        <Button buttonType={1} text={connectBtn} isLoading={this.isBusy} action={() => this.connectProvider()} />
      </EmptyState>
    )
  }
}

/** Connects the user's drive on another server, by name and password there. */
export class UserRepoLoginView extends ConnectView {
  declare serverUrl: string
  declare username: string
  declare password: string

  override get EVENTS() {
    return { ...super.EVENTS, USER_REPO_CONNECTED: 'user_repo:connected' }
  }

  override init(options: object): void {
    // The empty strings come before the options, so a caller can still pass a name to begin with,
    // and the fields have a string as their value from the start.
    super.init({ username: '', password: '', ...options })
    // Must follow `super.init`, as `provider` comes in with the options. The address is only a
    // proposal that the user can overwrite in the form.
    this.serverUrl = this.provider.domain ?? ''
  }

  async _onConnectClick(event: FormEvent): Promise<void> {
    // Without this the browser would submit the form itself and leave the page.
    event.preventDefault()
    // The form can also be submitted by the Enter key, so a second submit is dropped here while
    // the first is under way.
    if (this.isBusy) return
    // Read once before the wait, so that the address in the event is the one that was connected,
    // even if the field is edited meanwhile.
    const { username, password, serverUrl } = this
    this.isBusy = true
    try {
      const { data: userRepoId } = await ResourceProviderService.userRepoConnect(username, password, serverUrl)
      // The event gets a copy of the provider with the new repository id and the typed address;
      // `this.provider` keeps its old values. Name and password aren't passed on.
      this.trigger(this.EVENTS.USER_REPO_CONNECTED, { provider: { ...this.provider, userRepoId, domain: serverUrl } })
    } catch (error) {
      // Only the first key counts. With an empty list it is undefined, which the parameter's
      // default turns into an empty string.
      this._showMessage(errorKeysOf(error)[0])
    } finally {
      this.isBusy = false
    }
  }

  _showMessage(key = ''): void {
    // A key without a text of its own falls back to the general connection error.
    const path = DRIVE_CONSTANTS.ERROR_LANG_KEYS[key] ?? 'drive.errors.connectErrorMessage'
    clearNotices()
    showError(MessageKeys.getValueByKey(this.lang, path))
  }

  renderContent(): ReactNode {
    const texts = this.lang.drive.provider
    // The name serves both as the field's name and as the property it reads and writes, so it must
    // match a property of this view.
    const field = (name: 'serverUrl' | 'username' | 'password') => ({
      name,
      required: true,
      value: this[name],
      onChange: (text: string) => this.set(name, text),
    })
    return (
      <EmptyState wrapperCls="p-icon-chain" title={this.provider.name} description={texts.repositoryHint}>
        <form className="ov-connect-view__form" onSubmit={this.proxy(this._onConnectClick)}>
          <TextField {...field('serverUrl')} label={texts.serverLbl} inputMode="url" />
          <TextField {...field('username')} label={texts.userNameLbl} autoComplete="off" {...AS_TYPED} />
          <TextField {...field('password')} label={texts.passwordLbl} type="password" autoComplete="off" />
          <Button buttonType={1} type="submit" text={texts.connectBtn} isLoading={this.isBusy} />
        </form>
      </EmptyState>
    )
  }
}
