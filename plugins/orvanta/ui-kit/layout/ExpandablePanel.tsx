// Kept for its names: nothing in the product uses this file.

import clsx from 'clsx'
import { memo, type ReactNode, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { Button } from '../elements/buttons/Button.tsx'

export interface ExpandablePanelProps {
  wrapperCls?: string
  expandIcon?: string
  contractIcon?: string
  children?: ReactNode
}

/** A panel that one button makes as large as the screen, and back. */
export const ExpandablePanel = memo(function ExpandablePanel({
  wrapperCls = '',
  expandIcon = 'p-icon-fullscreen-alt',
  contractIcon = 'p-icon-fullscreen-exit-alt',
  children,
}: ExpandablePanelProps) {
  const [isFullscreen, setFullscreen] = useState(false)
  return (
    <div className={clsx('ov-expandable-panel', wrapperCls, isFullscreen && 'mod-expanded')}>
      <Button
        buttonType={4}
        icon={isFullscreen ? contractIcon : expandIcon}
        tooltip={isFullscreen ? lang.elementExpandablePanel.contract : lang.elementExpandablePanel.expand}
        wrapperCls="toggle-panel-size"
        action={() => setFullscreen(!isFullscreen)}
      />
      <div className="ov-expandable-panel__inner">{children}</div>
    </div>
  )
})
