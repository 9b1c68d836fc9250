import { Component, type ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { showError } from '#foundation/notices/showNotice.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { HeaderJewel } from '#frame/header/HeaderJewel.tsx'
import type { mountBadgingWindow } from './BadgingWindow.tsx'

let current: BadgeHeaderButton | undefined

/** The trophy in the header. It makes the window for awarding when that is first asked for, and takes it along. */
export default class BadgeHeaderButton extends Component<{ onBadgeDidAssign?: () => unknown }> {
  private window?: ReturnType<typeof mountBadgingWindow>

  /** For the user's menu on a phone, where the button stands unseen. */
  static toggleBadge(): void {
    current?.toggleAssignBadgeWindow()
  }

  override componentDidMount(): void {
    current = this
  }

  override componentWillUnmount(): void {
    if (current === this) current = undefined
    // React ends no root while it is drawing another.
    if (this.window) setTimeout(this.window.unmount)
    this.window = undefined
  }

  toggleAssignBadgeWindow = (): void => {
    // A second press while its code is being fetched doesn't close it again.
    void this.toggleVisibility(!this.window?.store.isOpen)
  }

  async toggleVisibility(isOpen?: boolean): Promise<void> {
    try {
      const { mountBadgingWindow } = await import('./BadgingWindow.tsx')
      if (current !== this) return
      this.window ??= mountBadgingWindow(() => this.props.onBadgeDidAssign?.())
      this.window.store.toggleWindowVisibility(isOpen)
    } catch (error) {
      ErrorLog.error('BadgeHeaderButton -> toggleVisibility', error)
      showError(lang.core.errors.serverError)
    }
  }

  override render(): ReactNode {
    return (
      <HeaderJewel icon="p-icon-trophy" tooltip={lang.badge.assigning.title} onClick={this.toggleAssignBadgeWindow} />
    )
  }
}
