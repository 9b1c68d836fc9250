// Kept for its names: nothing in the product uses this file.

import { PureComponent, type ReactNode } from 'react'

export interface MountNotifierProps {
  onDidMount?: (notifier: MountNotifier) => unknown
  onWillUnmount?: (notifier: MountNotifier) => unknown
  children?: ReactNode
}

/** Tells when its children enter and leave the page. */
export class MountNotifier extends PureComponent<MountNotifierProps> {
  override componentDidMount(): void {
    this.props.onDidMount?.(this)
  }

  override componentWillUnmount(): void {
    this.props.onWillUnmount?.(this)
  }

  override render(): ReactNode {
    return this.props.children
  }
}
