import clsx from 'clsx'
import { type ReactNode, useEffect, useRef } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { IconButton } from '../../IconButton.tsx'

export interface OverlayProps {
  /** False while it fades out. */
  active: boolean
  onClose(): void
}

interface CardOverlayProps extends OverlayProps {
  label: string
  wrapperCls?: string
  /** Only its own buttons close it, as something would be lost. */
  isInsistent?: boolean
  onDoubleClick?(): void
  children: ReactNode
}

/** A panel over the canvas of a polling card. */
export function CardOverlay({
  active,
  label,
  wrapperCls,
  isInsistent,
  children,
  onClose,
  onDoubleClick,
}: CardOverlayProps) {
  const panel = useRef<HTMLDivElement>(null)
  useEffect(() => panel.current?.focus({ preventScroll: true }), [])
  return (
    // biome-ignore lint/a11y: a press beside the panel and Escape do what its close button does
    <div
      id="results-preview-panel"
      className={clsx('results-preview-panel', !active && 'closing')}
      inert={!active}
      onClick={({ target, currentTarget }) => target === currentTarget && !isInsistent && onClose()}
      onKeyDown={({ key }) => key === 'Escape' && !isInsistent && onClose()}
    >
      <div
        ref={panel}
        role="dialog"
        aria-label={label}
        tabIndex={-1}
        className={clsx('results-preview-panel-inner', wrapperCls)}
        onDoubleClick={onDoubleClick}
      >
        {children}
        {!isInsistent && (
          <IconButton
            look="results-preview-close button-secondary remove p-icon-times"
            label={lang.elementModal.closeLabel}
            onClick={onClose}
          />
        )}
      </div>
    </div>
  )
}
