import type { ReactNode } from 'react'
import { Color } from '#foundation/utils/Color.ts'
import type { Component } from '../../model/Component.ts'
import { CardComponentWrapper, holdsOpacity } from '../card/CardComponentWrapper.tsx'
import { SvgLayer } from '../card/SvgLayer.tsx'
import type { ViewProps } from '../card/ViewProps.ts'
import { readDashes } from '../geometry/dashes.ts'
import { renderPointer } from '../geometry/renderPointer.tsx'
import { ShapePaths, transformOf } from '../geometry/ShapePaths.ts'
import type { SvgPath } from '../geometry/SvgPath.ts'
import { POINTER_SHAPE_TYPES } from '../geometry/shapeTypes.ts'
import { toPixels } from '../geometry/toPixels.ts'
import { CardText } from './CardText.tsx'
import { inksOn } from './inkOn.ts'

/** The drawing has the look, not its box. */
const BARE = { borderStyle: 'none', backgroundColor: undefined, opacity: undefined }

/** How wide a line or a small shape is to a press at least, in pixels of the screen. */
const GRIP_WIDTH = 24

export function ShapeComponentView(view: ViewProps) {
  const { model, editable, scaleFactor } = view
  const path = ShapePaths.fromFundaraModel(model)
  const { hspan, vspan, sx, sy } = transformOf(model)
  const isOpen = ShapePaths.isOpenShape(model)
  const isLine = isOpen || ShapePaths.isOpenPolyline(model)
  // What was recognised from a pen's stroke may be a line, too.
  const thickness = isLine || ShapePaths.getShapeType(model) === 'hwr' ? 0 : Math.min(hspan, vspan)
  const gripWidth = GRIP_WIDTH / (scaleFactor || 1) - thickness
  const fill = model.styles.fill || model.styles.backgroundColor
  const look = {
    scale: `${Math.sign(sx)} ${Math.sign(sy)}`,
    opacity: toPixels(model.styles.baseOpacity),
    ...inksOn(fill),
  }
  return (
    <CardComponentWrapper view={view} className="ov-shape" style={BARE}>
      <SvgLayer width={1} height={1} aria-hidden="true">
        {editable && gripWidth > 0 && <path className="ov-shape__grip" d={path.encode()} strokeWidth={gripWidth} />}
        {renderDrawing(model, path, isLine)}
      </SvgLayer>
      {!isOpen && (
        // Words stay readable in a flipped shape.
        <div className="ov-shape__text" data-shape={ShapePaths.getShapeType(model)} style={look}>
          <CardText {...{ view, fill }} blank='<p style="text-align: center;"></p>' />
        </div>
      )}
    </CardComponentWrapper>
  )
}

function renderDrawing(shape: Component, path: SvgPath, isOpen: boolean): ReactNode {
  const { styles } = shape
  const type = ShapePaths.getShapeType(shape)
  const base = toPixels(styles.baseOpacity) ?? 1
  const [fill, fillOpacity] = paint(styles.fill || styles.backgroundColor, base * (toPixels(styles.fillOpacity) ?? 1))
  const [stroke, strokeOpacity] = paint(
    styles.stroke || styles.borderColor,
    base * (toPixels(styles.strokeOpacity) ?? 1),
  )
  const width = toPixels(styles.strokeWidth ?? styles.borderWidth) ?? 1
  // A line is nothing but its stroke.
  const strokeWidth = isOpen ? Math.max(width, 1) : width
  const outline = {
    stroke,
    strokeOpacity,
    strokeWidth,
    strokeDasharray: readDashes(styles.strokeDashArray).join(' ') || undefined,
  }
  if (POINTER_SHAPE_TYPES.includes(type)) return renderPointer(path, outline, type === 'dual_pointer')
  return (
    <path
      {...outline}
      d={path.encode()}
      fill={isOpen ? 'none' : fill}
      fillOpacity={fillOpacity}
      fillRule={type === 'smiley' ? 'evenodd' : undefined}
      strokeLinejoin="round"
    />
  )
}

/** The tools also fold the opacities into the colour. Such a colour mustn't be thinned a second time. */
function paint(color: string | undefined, opacity: number): [color: string, opacity: number] {
  return [
    opacity < 1 && holdsOpacity(color) ? Color.fromString(color).toRGBHexString() : color || 'transparent',
    opacity,
  ]
}
