/*
 * Draws a focusable SVG group that acts as a button on the stage. Mouse clicks go straight to
 * `onClick`, while Enter and Space pass through `handleKeyDown`, since a `g` raises no click of
 * its own for keys. The group is shifted to `x`, `y`, so children draw around 0, 0.
 */
import clsx from 'clsx'
import type { KeyboardEvent, ReactNode, Ref } from 'react'
import { HIT_SIZE } from './InteractionAnchor.tsx'

export interface StageButtonProps {
  ref?: Ref<SVGGElement>
  /** Its middle, around which its children are drawn. */
  x: number
  y: number
  anchorRole: string
  label: string
  hidden?: boolean

  opensMenu?: boolean
  onClick: (event: { type: string; detail: number }) => void
  children: ReactNode
}

/** A handle that is clicked, not dragged. */
export function StageButton({ ref, x, y, anchorRole, label, hidden, opensMenu, onClick, children }: StageButtonProps) {
  function handleKeyDown(event: KeyboardEvent): void {
    if (event.key !== 'Enter' && event.key !== ' ') return
    // Without this, Space would also scroll the page.
    event.preventDefault()
    // A detail of 0 is what browsers report for clicks made by keyboard.
    onClick({ type: 'click', detail: 0 })
  }
  return (
    // biome-ignore lint/a11y/useSemanticElements: a drawing can't hold a button element
    <g
      ref={ref}
      role="button"
      tabIndex={0}
      aria-label={label}
      aria-haspopup={opensMenu ? 'menu' : undefined}
      className={clsx('ov-stage-button', hidden && 'hidden')}
      data-anchor-role={anchorRole}
      transform={`translate(${x} ${y})`}
      onClick={onClick}
      onKeyDown={handleKeyDown}
    >
      <title>{label}</title>
      <circle r={HIT_SIZE / 2} fill="transparent" />
      {children}
    </g>
  )
}
