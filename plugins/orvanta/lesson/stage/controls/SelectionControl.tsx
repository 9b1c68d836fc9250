import { TranslationAnchor } from './anchors/TranslationAnchor.tsx'
import { controlBox, regionOf } from './frames.ts'
import type { ControlProps } from './interaction.ts'

/** Takes the press that selects a component whose own view would swallow it. */
export function SelectionControl({ model, scaleFactor, clickThrough = false, onSelectionDidCreate }: ControlProps) {
  const box = controlBox('SelectionControl', model, scaleFactor)
  if (clickThrough) return null
  return (
    <g transform={box.svgTransformWithoutScale}>
      <TranslationAnchor
        role="selection-anchor"
        transform={regionOf(box)}
        stroke="none"
        strokeWidth={0}
        cursor="pointer"
        onDragStart={(event, dragStart) => onSelectionDidCreate?.(event, dragStart, [model])}
      />
    </g>
  )
}

/** Leaves presses to the component's own view, where the interaction layer hears them in the order of the drawing. */
export function ClickThroughSelectionControl(props: ControlProps) {
  return <SelectionControl {...props} clickThrough />
}
