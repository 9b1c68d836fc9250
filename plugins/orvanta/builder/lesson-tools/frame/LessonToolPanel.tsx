import clsx from 'clsx'
import { type MouseEvent, type ReactNode, useEffect, useRef, useState } from 'react'
import { PopoverMenu } from '#ui-kit/elements/buttons/PopoverMenu.tsx'
import { watchOutsidePresses } from '#ui-kit/elements/buttons/watchPresses.ts'
import { placePanel } from './placePanel.ts'

export interface PanelState {
  showPanel: boolean
  isOpenedByKey: boolean
  show(event?: MouseEvent): void
  hide(): void
}

/** Whether a tool's panel is open. A tool that becomes disabled shuts it. */
export function usePanel(disabled = false): PanelState {
  const [openedBy, setOpenedBy] = useState<{ button?: HTMLElement }>()
  if (disabled && openedBy) setOpenedBy(undefined)
  return {
    showPanel: Boolean(openedBy),
    isOpenedByKey: Boolean(openedBy?.button),
    show: (event) => setOpenedBy({ button: event?.detail === 0 ? (event.currentTarget as HTMLElement) : undefined }),
    hide() {
      openedBy?.button?.focus()
      setOpenedBy(undefined)
    },
  }
}

interface LessonToolPanelProps {
  panel: PanelState
  /** What opens it. */
  button: ReactNode
  /** It opens towards that side of its button, not evenly to both. */
  left?: boolean
  right?: boolean
  wrapperCls?: string
  /** Mounted afresh at every opening. */
  children: ReactNode
}

/** A tool's button, and the panel that floats beside it until Escape or a press anywhere else. */
export function LessonToolPanel({ panel, button, left, right, wrapperCls, children }: LessonToolPanelProps) {
  const anchor = useRef<HTMLDivElement>(null)
  const box = useRef<HTMLDivElement>(null)
  useEffect(() => (panel.showPanel ? watchOutsidePresses(() => box.current, panel.hide) : undefined), [panel])
  return (
    <div ref={anchor} className={clsx('ov-lesson-tools-panel-anchor', wrapperCls)}>
      {button}
      {panel.showPanel && (
        <PopoverMenu
          ref={box}
          className="ov-tool-dropdown ov-lesson-tools-panel"
          anchor={() => anchor.current!.getBoundingClientRect()}
          place={placePanel(left ? 1 : right ? 0 : 0.5)}
          focusFirst={panel.isOpenedByKey}
          onClose={panel.hide}
        >
          <div className="ov-lesson-tools-panel-inner">{children}</div>
        </PopoverMenu>
      )}
    </div>
  )
}
