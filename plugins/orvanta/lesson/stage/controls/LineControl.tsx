import { lang } from '#foundation/locale/lang.ts'
import type { Component } from '../../model/Component.ts'
import { toPixels } from '../geometry/toPixels.ts'
import { type CustomDrawing, FINGER, handleAt, InteractionAnchor } from './anchors/InteractionAnchor.tsx'
import { TranslationAnchor } from './anchors/TranslationAnchor.tsx'
import { freedomsOf } from './cardInteractions.ts'
import { controlBox } from './frames.ts'
import { LINE_END_ROLE } from './Gesture.ts'
import type { ControlProps } from './interaction.ts'
import { ComponentContextMenuWrapper } from './menu/ComponentContextMenuWrapper.tsx'
import { endsOf, LINE_ENDS, moveLineEnd } from './moves/moveLineEnd.ts'

/** How wide a line is to hit, beside its own width. */
const HIT_WIDTH = 24

/** The control of a selected line: a handle at each end, green while that is joined to a shape. */
export function LineControl(props: ControlProps) {
  const { model, scaleFactor, inBuilder, contextMenuEnable, hideAnchors, onDragStart } = props
  const box = controlBox('LineControl', model, scaleFactor)
  const ends = freedomsOf(model, inBuilder).resize ? endsOf(model) : []
  return (
    <g>
      <TranslationAnchor custom={alongLine(model, scaleFactor)} onDragStart={onDragStart} />
      {ends.map(({ x, y }, index) => {
        const end = LINE_ENDS[index]!
        return (
          <InteractionAnchor
            key={end}
            role={LINE_END_ROLE}
            intraregion={handleAt(0, 0, x * scaleFactor, y * scaleFactor)}
            hit={FINGER}
            fill={model.blob[`join${end}`] ? '#5E8745' : undefined}
            cursor="crosshair"
            onInteractionMove={moveLineEnd(end)}
            onDragStart={onDragStart}
            label={lang.cardTools.actions.resize}
            onStep={props.onStep}
          />
        )
      })}
      {contextMenuEnable && !hideAnchors && <ComponentContextMenuWrapper {...props} box={box} />}
    </g>
  )
}

/** Draws an anchor as an unseen band along a line: its box would cover all that it points past. */
function alongLine(line: Component, scaleFactor: number) {
  const points = endsOf(line).map(({ x, y }) => `${x * scaleFactor},${y * scaleFactor}`)
  const strokeWidth = HIT_WIDTH + (toPixels(line.styles.strokeWidth) ?? 0) * scaleFactor
  return ({ props, style }: CustomDrawing) => (
    <polyline
      {...props}
      points={points.join(' ')}
      fill="none"
      stroke="transparent"
      strokeWidth={strokeWidth}
      strokeLinecap="round"
      style={{ ...style, pointerEvents: 'stroke' }}
    />
  )
}
