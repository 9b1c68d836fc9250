/*
 * Reuses the avatar chooser for a company's logo by replacing its picture, its texts and its two
 * storing steps. Choosing and removing both end in storeLogo, which waits for the server before it
 * tells the owner.
 */
import type { ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { showError } from '#foundation/notices/showNotice.ts'
import { ProfileService } from '#marketplace/publishing/ProfileService.ts'
import { AvatarChooser } from '../../profile/AvatarChooser.tsx'
import { PublisherLogo } from '../../profile/PublisherLogo.tsx'

/** A company's logo, which is stored as soon as it is chosen. */
export class PublisherLogoChooser extends AvatarChooser {
  override _handleSetAvatar(picture = ''): Promise<void> {
    return this.storeLogo(ProfileService.setLogo(picture), picture, lang.user.avatar.messages.logoSaveError)
  }

  override _handleRemoveAvatar(): Promise<void> {
    const request = ProfileService.deleteLogo(this.props.profile.globalId ?? '')
    return this.storeLogo(request, '', lang.user.avatar.messages.logoRemoveError)
  }

  protected override get picture(): string | undefined {
    return this.props.profile.logoPath
  }

  protected override get texts() {
    const { logoTitle, logoDirections, logoEditBtn } = lang.user.avatar
    return { title: logoTitle, directions: logoDirections, editBtn: logoEditBtn }
  }

  protected override renderPicture(): ReactNode {
    return <PublisherLogo picture={this.picture} />
  }

  /**
   * The request has already started when it arrives here. If it fails, the error is shown and the
   * method returns early, so the owner hears of no change and the chooser isn't closed. A removal
   * reports '' as the new value.
   */
  private async storeLogo(request: Promise<unknown>, value: string, failure: string): Promise<void> {
    try {
      await request
    } catch {
      showError(failure, 5000)
      return
    }
    this.props.onChange({ name: 'logo', value })
    this.close()
  }
}
