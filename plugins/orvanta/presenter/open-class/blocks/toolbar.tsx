/*
 * Supplies the toolbar, its sections and the label that counts connections, all drawn from their
 * props alone.
 */
import clsx from 'clsx'
import { memo, type ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'

interface PartProps {
  wrapperCls?: string
  children?: ReactNode
}

export function OVOCMToolbar({ wrapperCls, isSplit, children }: PartProps & { isSplit?: boolean }) {
  return <div className={clsx('ov-ocm-toolbar', isSplit && 'mod-split', wrapperCls)}>{children}</div>
}

export function OVOCMToolbarSection({ wrapperCls, children }: PartProps) {
  return <div className={clsx('ov-ocm-toolbar-section', wrapperCls)}>{children}</div>
}

export const OVOCMConnectionsCount = memo(function OVOCMConnectionsCount({
  wrapperCls,
  connectionsCount = 0,
}: {
  wrapperCls?: string
  connectionsCount?: number
}) {
  // The badge is drawn for 0 as well; only the mod-has-connections class depends on there being at
  // least one. The explicit space is needed because JSX drops the line break between text and
  // badge.
  return (
    <span className={clsx('ov-ocm-connections-count', connectionsCount > 0 && 'mod-has-connections', wrapperCls)}>
      {lang.elementOpenClass.connectionsPanelToolbar.connectionsPlural}{' '}
      <span className="badge mod-quiet">{connectionsCount}</span>
    </span>
  )
})
