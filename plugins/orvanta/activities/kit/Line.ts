/*
 * Shows a stroke between two points, on the page as a rotated bar and on the canvas as a line with
 * round caps.
 */
import { DisplayObject, type Point } from './DisplayObject.ts'
import type { Stage } from './Stage.ts'

export interface Stroke {
  start: Point
  end: Point
  color: string
  thickness: number
}

/** A straight line with round ends between two points of its own space. */
export class Line extends DisplayObject {
  private readonly stroke: Stroke

  constructor(stage: Stage, stroke: Stroke) {
    super(stage)
    this.stroke = stroke
    const { start, end, color, thickness } = stroke
    const [dx, dy] = [end.x - start.x, end.y - start.y]
    // The bar begins half a thickness before the start point and turns about that point. From (0,
    // 0) to (30, 40) with thickness 10 it is 60 long, begins at -5 and pivots 5 in, which is the
    // start again, so both round ends reach 5 beyond their points.
    Object.assign(this.element.appendChild(document.createElement('div')).style, {
      position: 'absolute',
      left: `${start.x - thickness / 2}px`,
      top: `${start.y - thickness / 2}px`,
      width: `${Math.hypot(dx, dy) + thickness}px`,
      height: `${thickness}px`,
      borderRadius: `${thickness}px`,
      background: color,
      transformOrigin: `${thickness / 2}px 50%`,
      transform: `rotate(${Math.atan2(dy, dx)}rad)`,
    })
  }

  override paint(canvas: CanvasRenderingContext2D): void {
    const { start, end, color, thickness } = this.stroke
    Object.assign(canvas, { strokeStyle: color, lineWidth: thickness, lineCap: 'round' })
    canvas.beginPath()
    canvas.moveTo(start.x, start.y)
    canvas.lineTo(end.x, end.y)
    canvas.stroke()
  }
}
