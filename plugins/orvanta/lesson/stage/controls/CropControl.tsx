/*
 * Draws the whole picture faintly behind its cropped box, outlines both, and puts handles on the
 * box that change the crop through cropBy. Everything is laid out in screen units, that is model
 * units times scaleFactor, inside the box's own transform.
 */
import { INTERACTION_MODES } from '../card/modes.ts'
import { transformOf } from '../geometry/ShapePaths.ts'
import { mediaAddress } from '../views/addresses.ts'
import { ResizeAnchors } from './anchors/ResizeAnchors.tsx'
import { controlBox, regionOf } from './frames.ts'
import type { ControlProps } from './interaction.ts'
import { ComponentContextMenuWrapper } from './menu/ComponentContextMenuWrapper.tsx'
import { cropBy, wholePicture } from './moves/crop.ts'

/** Handles that cut a picture down. What is cut away shows faintly, and can be pulled out again. */
export function CropControl(props: ControlProps) {
  const { model, scaleFactor, hideAnchors, onDragStart } = props
  const box = controlBox('CropControl', model, scaleFactor)
  // The edges are measured from the corner of the cropped box, so what is cut off at the left
  // gives a negative left. At a scale of 2, edges of -20 and 180 give a left of -40 and a width of
  // 400.
  const whole = wholePicture(model)
  const [left, top] = [whole.left * scaleFactor, whole.top * scaleFactor]
  // Carries the mirroring. The image is drawn around its own centre, then scaled and only then
  // moved into place, so a flipped picture stays where it was.
  const { sx, sy } = transformOf(model)
  const [width, height] = [whole.right * scaleFactor - left, whole.bottom * scaleFactor - top]
  // During a gesture hideAnchors takes away the menu only; the handles stay.
  return (
    <g>
      <g transform={box.svgTransformWithoutScale}>
        <image
          href={mediaAddress(model.blob.url) || undefined}
          {...{ x: -width / 2, y: -height / 2, width, height }}
          transform={`translate(${left + width / 2} ${top + height / 2}) scale(${sx} ${sy})`}
          preserveAspectRatio="none"
          opacity={0.35}
        />
        <path
          className="ov-stage-cropped"
          d={`M${left} ${top}h${width}v${height}H${left}Z M0 0H${box.w}V${box.h}H0Z`}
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
