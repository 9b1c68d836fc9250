/*
 * Gives one look in two ways, as CSS on the element for the page and as canvas drawing for a
 * picture of the stage, both from the same constants and colour.
 */
import { DisplayObject } from './DisplayObject.ts'
import type { Stage } from './Stage.ts'

const LINE = 3
const GROUND = 'rgb(255 255 255 / 75%)'

/** A pale field within a dashed line, at whatever size. */
export class DashedBox extends DisplayObject {
  private readonly color: string

  constructor(stage: Stage, color: string) {
    super(stage)
    this.color = color
    const { style } = this.element
    Object.assign(style, {
      border: `${LINE}px dashed ${color}`,
      borderRadius: 'var(--ov-radius-l)',
      background: GROUND,
    })
  }

  override paint(canvas: CanvasRenderingContext2D): void {
    const { boxWidth: width, boxHeight: height } = this
    Object.assign(canvas, { fillStyle: GROUND, strokeStyle: this.color, lineWidth: LINE, lineJoin: 'round' })
    canvas.setLineDash([2 * LINE, 2 * LINE])
    canvas.beginPath()
    // A stroke lies half outside its path, so the path is inset by half a line: at width 100 it
    // runs from -48.5 to 48.5.
    canvas.rect((LINE - width) / 2, (LINE - height) / 2, width - LINE, height - LINE)
    canvas.fill()
    canvas.stroke()
  }
}
