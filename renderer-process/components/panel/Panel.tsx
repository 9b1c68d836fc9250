import clsx from 'clsx'
import type { ReactNode } from 'react'
import { i18n } from '#common/shell/i18n.ts'
import { Alert, type AlertType } from '../overlays/Alert.tsx'

/** How much room a panel takes above the wheel's hub. */
export type PanelSize = 'small' | 'medium' | 'large'

export interface PanelButton {
  /** Icon name without its prefix. */
  icon: string
  action: () => unknown
  /** What it does, when that isn't going back. */
  label?: string
}

export interface PanelProps {
  title?: string
  /** Medium for anything else. */
  panelSize?: PanelSize | ''
  isFullWidth?: boolean
  /** The first two stand before the title, the third after it; a hole shows no button. */
  buttons?: Array<PanelButton | null | undefined>
  children?: ReactNode
  alertMessage?: string
  alertDismissible?: boolean
  alertType?: AlertType
  wrapperCls?: string
}

/** The frame of every wheel panel. Its title moves the window. */
export function Panel({
  title = 'Panel Title',
  panelSize = 'medium',
  isFullWidth = false,
  buttons = [],
  children,
  alertMessage = '',
  alertDismissible = false,
  alertType = '',
  wrapperCls = '',
}: PanelProps) {
  return (
    <section
      className={clsx('panel-container', wrapperCls, {
        'mod-list': isFullWidth,
        'mod-sm': panelSize === 'small',
        'mod-lg': panelSize === 'large',
      })}
    >
      <header className="panel-header">
        <div className="panel-header-actions left">
          <HeaderButton button={buttons[0]} />
          <HeaderButton button={buttons[1]} />
        </div>
        <h1 className="panel-header-title drag">{title}</h1>
        <div className="panel-header-actions right">
          <HeaderButton button={buttons[2]} />
        </div>
      </header>
      <div className="panel-body">
        <div className="panel-body-inner">
          {alertMessage && (
            <div className="panel-alert-container">
              <Alert key={alertMessage} message={alertMessage} isDismissible={alertDismissible} type={alertType} />
            </div>
          )}
          {children}
        </div>
      </div>
      <div className="panel-body-footer" />
    </section>
  )
}

function HeaderButton({ button }: { button: PanelButton | null | undefined }) {
  if (!button) return null
  const label = button.label ?? i18n.components.panel.back
  return (
    <button
      type="button"
      className={`button button-secondary p-icon-${button.icon}`}
      aria-label={label}
      title={label}
      data-way-back={button.label === undefined || undefined}
      onClick={() => button.action()}
    />
  )
}
