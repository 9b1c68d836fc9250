/*
 * Places a handle at each end of a line and adds the context menu where it is enabled. Each end's
 * name picks both the move that its handle performs and the join field that colours it. Drags and
 * key steps leave through the callbacks in the props; no state is kept here.
 */
import { lang } from '#foundation/locale/lang.ts'
import { FINGER, handleAt, InteractionAnchor } from './anchors/InteractionAnchor.tsx'
import { freedomsOf } from './cardInteractions.ts'
import { controlBox } from './frames.ts'
import { LINE_END_ROLE } from './Gesture.ts'
import type { ControlProps } from './interaction.ts'
import { ComponentContextMenuWrapper } from './menu/ComponentContextMenuWrapper.tsx'
import { endsOf, LINE_ENDS, moveLineEnd } from './moves/moveLineEnd.ts'

/** The control of a selected line: a handle at each end, green while that is joined to a shape. */
export function LineControl(props: ControlProps) {
  const { model, scaleFactor, inBuilder, contextMenuEnable, hideAnchors, onDragStart } = props
  const box = controlBox('LineControl', model, scaleFactor)
  const ends = freedomsOf(model, inBuilder).resize ? endsOf(model) : []
  return (
    <g>
      {ends.map(({ x, y }, index) => {
        // The ends are matched by index, so endsOf must keep the order of LINE_ENDS. The group has
        // no transform, hence the scaling by hand: at a scaleFactor of 2, an end at x 30 gets its
        // handle at 60.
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
