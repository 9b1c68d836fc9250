import type { ReactNode } from 'react'
import { NetworkCheckIndicator } from '../../header/NetworkCheckIndicator.tsx'
import { LegacyView } from '../core/LegacyView.tsx'

/** Shows in a header when the connection is weak: in the header's `pluginContainerDOM`, if it has one. */
export class NetworkCheckPlugin extends LegacyView {
  override parentViewReady(parent: LegacyView): void {
    void this.render(parent.get<Element | undefined>('pluginContainerDOM') ?? parent.element)
  }

  override _tplContent(): ReactNode {
    return <NetworkCheckIndicator />
  }
}

export default NetworkCheckPlugin
