/*
 * Lays an instrument's buttons over its drawing and lets the keyboard work them. A key becomes a
 * made-up drag, from the button's centre to a step away from it, which `hands` runs through the
 * same handler as a pointer and stores at once.
 */
import type { KeyboardEvent, ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import type { Point } from '#lesson/stage/geometry/Point.ts'
import type { Transform } from '#lesson/stage/geometry/Transform.ts'
import { type ButtonAction, centerOf } from './findAction.ts'
import type { Properties } from './InstrumentActionBase.ts'
import type { InstrumentHands } from './InstrumentHands.ts'

interface InstrumentActionOverlayProps {
  actions: readonly ButtonAction[]
  T: Transform
  properties: Properties
  hands: InstrumentHands
  children?: ReactNode
}

const KEY_STEPS: Record<string, Point> = {
  Enter: { x: 0, y: 0 },
  ' ': { x: 0, y: 0 },
  ArrowLeft: { x: -5, y: 0 },
  ArrowRight: { x: 5, y: 0 },
  ArrowUp: { x: 0, y: -5 },
  ArrowDown: { x: 0, y: 5 },
}

/** An instrument's buttons, which turn with it. Presses are the instrument's own to find; only keys come here. */
export function InstrumentActionOverlay({ actions, T, properties, hands, children }: InstrumentActionOverlayProps) {
  function handleKeyDown(event: KeyboardEvent, action: ButtonAction): void {
    const isHandle = action.action === 'rotate' || action.action === 'resize'
    const step = KEY_STEPS[event.key]
    // Arrows work only the two handles, Enter and space only the other buttons. Any other key,
    // such as Tab, leaves here before `preventDefault` and keeps its usual effect.
    if (!step || isHandle !== event.key.startsWith('Arrow')) return
    event.preventDefault()
    // The step is along the card's axes, not the instrument's: on a ruler turned by 90° it is the
    // down arrow that lengthens it.
    hands.actuate(action, T.toCard(centerOf(action, T)), step)
  }
  return (
    <div className="ov-instrument__buttons" style={T.viewStyles}>
      {actions.map((action) => {
        const { x, y } = centerOf(action, T)
        // `radius` is the full width here: 40 at x 100 covers 80 to 120.
        const { radius, icon } = action
        const name = lang.cardTools.actions[action.action]
        return (
          <button
            key={action.action}
            type="button"
            className={`ov-instrument__button ${icon}`}
            title={name}
            aria-label={name}
            aria-pressed={action.isOn?.(properties)}
            style={{ left: x - radius / 2, top: y - radius / 2, width: radius, height: radius }}
            onKeyDown={(event) => handleKeyDown(event, action)}
          />
        )
      })}
      {children}
    </div>
  )
}
