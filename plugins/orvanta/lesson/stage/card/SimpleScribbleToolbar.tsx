/*
 * Draws a small palette that writes straight to the shared PenState, where the drawing tools'
 * mode, width and colour are kept. Mounting saves the settings and takes the blue pen, a click
 * switches, and unmounting writes the saved settings back.
 */
import './stage.css'
import clsx from 'clsx'
import { observer } from 'mobx-react-lite'
import { useLayoutEffect } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { PEN_MODE, type PenMode, PenState } from '../ink/PenState.ts'

const COLORS = { blue: '#2479C8', green: '#7ED321', orange: '#F5A623', red: '#F75959' }

/** Four pens and an eraser. The pen that was in use before is back when the palette goes. */
export const SimpleScribbleToolbar = observer(function SimpleScribbleToolbar({
  onChange,
}: {
  onChange?: () => unknown
}) {
  // A layout effect runs before the browser paints, so blue is already marked when the palette
  // first appears.
  useLayoutEffect(() => {
    // The mode in use comes last because takePen also switches to it. With the eraser in use the
    // list is pen, eraser, eraser, and restoring it ends on the eraser.
    const before = [PEN_MODE.PEN, PEN_MODE.ERASER, PenState.penMode].map((mode) => {
      const kept = PenState.flattenColorAndWidth(mode)
      return [mode, PenState.penWidthForMode(kept), PenState.penColorForMode(kept)] as const
    })
    takePen(PEN_MODE.PEN, 1, COLORS.blue)
    return () => {
      for (const pen of before) takePen(...pen)
    }
  }, [])

  function renderButton(name: keyof typeof COLORS | 'eraser') {
    const color = name === 'eraser' ? undefined : COLORS[name]
    const isCurrent = color ? PenState.penColor === color : PenState.penMode === PEN_MODE.ERASER
    const label = name === 'eraser' ? lang.tools.eraser : lang.card.stage.pens[name]
    return (
      <div key={name} className={clsx('wrapper', isCurrent && 'selected')}>
        <button
          type="button"
          className={clsx('button', name, !color && 'p-icon-eraser')}
          style={{ backgroundColor: color }}
          title={label}
          aria-label={label}
          aria-pressed={isCurrent}
          onClick={() => {
            takePen(color ? PEN_MODE.PEN : PEN_MODE.ERASER, color ? 1 : 20, color)
            onChange?.()
          }}
        />
      </div>
    )
  }

  const buttons = (['blue', 'green', 'orange', 'red', 'eraser'] as const).map(renderButton)
  return <div className="simple-scribble-toolbar">{buttons}</div>
})

/**
 * Without a colour, as for the eraser button, penColor is not written.
 */
function takePen(mode: PenMode, width: number, color?: string): void {
  PenState.penMode = mode
  PenState.penWidth = width
  if (color) PenState.penColor = color
}
