import { ANCHOR_TYPES, InteractionAnchor } from './anchors/InteractionAnchor.tsx'
import { controlBox, regionOf } from './frames.ts'
import type { ControlProps } from './interaction.ts'
import { ComponentContextMenuWrapper } from './menu/ComponentContextMenuWrapper.tsx'

/** A learning activity in the builder: it can be selected and removed, but fills its card and stays. */
export function NoOpActivityControl(props: ControlProps) {
  const box = controlBox('NoOpActivityControl', props.model, props.scaleFactor)
  return (
    <g>
      <g transform={box.svgTransformWithoutScale}>
        <InteractionAnchor
          type={ANCHOR_TYPES.SQUARE}
          transform={regionOf(box)}
          fill="transparent"
          onInteractionMove={({ selectedComponents }) => selectedComponents}
          onDragStart={props.onDragStart}
        />
      </g>
      <ComponentContextMenuWrapper {...props} box={box} />
    </g>
  )
}
