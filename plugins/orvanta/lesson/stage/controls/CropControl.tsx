import { INTERACTION_MODES } from '../card/modes.ts'
import { ResizeAnchors } from './anchors/ResizeAnchors.tsx'
import { controlBox, regionOf } from './frames.ts'
import type { ControlProps } from './interaction.ts'
import { ComponentContextMenuWrapper } from './menu/ComponentContextMenuWrapper.tsx'
import { cropBy, wholePicture } from './moves/crop.ts'

/** Handles that cut a picture down. What is cut away is marked, and can be pulled out again. */
export function CropControl(props: ControlProps) {
  const { model, scaleFactor, hideAnchors, onDragStart } = props
  const box = controlBox('CropControl', model, scaleFactor)
  const whole = wholePicture(model)
  const [left, top, right, bottom] = [whole.left, whole.top, whole.right, whole.bottom].map((at) => at * scaleFactor)
  return (
    <g>
      <g transform={box.svgTransformWithoutScale}>
        <path
          className="ov-stage-cropped"
          d={`M${left} ${top}H${right}V${bottom}H${left}Z M0 0H${box.w}V${box.h}H0Z`}
        />
        <ResizeAnchors
          role="crop-anchor"
          transform={regionOf(box)}
          rangle={box.rangle}
          fill="#000"
          moveBy={cropBy}
          onDragStart={onDragStart}
        />
      </g>
      {!hideAnchors && (
        <ComponentContextMenuWrapper {...props} interactionMode={INTERACTION_MODES.CROP_IMAGE} box={box} />
      )}
    </g>
  )
}
