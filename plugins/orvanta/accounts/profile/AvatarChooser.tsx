/*
 * Shows a user's picture with a button that opens PictureDialog, and sends what comes out of it to
 * AvatarService. Saving and removing both end in store, which waits for the request, then tells
 * onChange and closes; after a failure a notice appears and the dialog stays open for another try.
 * With onClose only the dialog is drawn. The picture, the texts and the way the picture is drawn
 * sit in protected members, so a subclass can replace them and keep the flow.
 */
import '../accounts.css'
import { Component, type ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { showNotice } from '#foundation/notices/showNotice.ts'
import { type AvatarUser, InitialsAvatar } from '#ui-kit/elements/avatars/InitialsAvatar.tsx'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { AvatarService } from './AvatarService.ts'
import { PictureDialog } from './PictureDialog.tsx'

export interface AvatarChooserProps {
  profile: AvatarUser & { logoPath?: string }
  avatarCls?: string
  canEdit?: boolean
  useCamera?: boolean
  useStock?: boolean
  /** Told once the picture is stored; the value is empty when it was removed. */
  onChange: (change: { name: string; value: string }) => unknown
  /** With it the chooser is its dialog alone, open from the start. */
  onClose?: () => unknown
}

/** A user's picture, and the way to another one, which is stored at once. */
export class AvatarChooser extends Component<AvatarChooserProps, { avatarChooserIsOpen: boolean }> {
  override state = { avatarChooserIsOpen: Boolean(this.props.onClose) }

  /**
   * Without a picture, setAvatar sends a quoted empty string as its body, and onChange gets an
   * empty value as it does after a removal.
   */
  _handleSetAvatar(picture = ''): Promise<void> {
    return this.store(AvatarService.setAvatar(picture, this.props.profile.globalId), picture)
  }

  _handleRemoveAvatar(): Promise<void> {
    return this.store(AvatarService.deleteAvatar(this.props.profile.globalId), '')
  }

  override render(): ReactNode {
    const { canEdit, useCamera, useStock, onClose } = this.props
    const { title, directions, editBtn } = this.texts
    const dialog = this.state.avatarChooserIsOpen && (
      <PictureDialog
        title={title}
        directions={directions}
        useCamera={useCamera}
        useStock={useStock}
        onSave={(picture) => this._handleSetAvatar(picture)}
        onRemove={this.picture ? () => this._handleRemoveAvatar() : undefined}
        onClose={() => this.close()}
      />
    )
    if (onClose) return dialog
    return (
      <div className="ov-avatar-chooser">
        {this.renderPicture()}
        {canEdit && (
          <Button icon="p-icon-photo" text={editBtn} action={() => this.setState({ avatarChooserIsOpen: true })} />
        )}
        {dialog}
      </div>
    )
  }

  /**
   * Also decides whether the dialog gets onRemove, and with it a button for removing.
   */
  protected get picture(): string | undefined {
    return this.props.profile.avatarPath
  }

  protected get texts(): Record<'title' | 'directions' | 'editBtn', string> {
    return lang.user.avatar
  }

  protected renderPicture(): ReactNode {
    return <InitialsAvatar user={this.props.profile} size="large" wrapperCls={this.props.avatarCls} />
  }

  protected close(): void {
    this.setState({ avatarChooserIsOpen: false })
    this.props.onClose?.()
  }

  /**
   * A failed request ends in the notice and not in a rejection. PictureDialog relies on this: it
   * leaves its busy state only when the promise it awaits is fulfilled.
   */
  private async store(request: Promise<unknown>, value: string): Promise<void> {
    try {
      await request
    } catch {
      showNotice({ type: 'error', text: lang.user.avatar.saveFailed, timeout: 0 })
      return
    }
    // Comes before closing, since onClose may make the owner unmount the chooser.
    this.props.onChange({ name: 'avatar', value })
    this.close()
  }
}
