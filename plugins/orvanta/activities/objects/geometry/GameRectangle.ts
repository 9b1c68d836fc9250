/*
 * Holds a rectangle's size on top of the position it gets from GamePoint and answers overlap and
 * hit questions in plain numbers. The fields stay public and mutable, so the tests read whatever
 * was set last. Only debugDraw touches the stage, and the one thing it keeps is its last outline.
 */
import { type Bounds, DisplayObject } from '../../kit/DisplayObject.ts'
import { Line } from '../../kit/Line.ts'
import type { Stage } from '../../kit/Stage.ts'
import { GamePoint } from './GamePoint.ts'

/** Its position is its top-left corner. */
export class GameRectangle extends GamePoint {
  width: number
  height: number
  private outline?: DisplayObject

  constructor(x = 0, y = 0, width = 0, height = 0) {
    super(x, y)
    this.width = width
    this.height = height
  }

  getWidth(): number {
    return this.width
  }

  getHeight(): number {
    return this.height
  }

  setWidth(width: number): void {
    this.width = width
  }

  setHeight(height: number): void {
    this.height = height
  }

  setWidthHeight(width: number, height: number): void {
    this.width = width
    this.height = height
  }

  /** Touching along an edge is not enough. */
  intersects(other: Bounds): boolean {
    const { x, y, width, height } = this
    return x < other.x + other.width && other.x < x + width && y < other.y + other.height && other.y < y + height
  }

  /** A point on the edge is inside. */
  containsPoint(x: number, y: number): boolean {
    return x >= this.x && x <= this.x + this.width && y >= this.y && y <= this.y + this.height
  }

  engineRectangleClone(): Bounds {
    return { x: this.x, y: this.y, width: this.width, height: this.height }
  }

  debugDraw(stage: Stage): void {
    // Drawing again replaces the old outline, so repeated calls after a move or resize leave one
    // on the stage.
    this.outline?.remove()
    this.outline = stage.world.addChild(new DisplayObject(stage))
    const { x, y, width, height } = this
    const corners = [
      { x, y },
      { x: x + width, y },
      { x: x + width, y: y + height },
      { x, y: y + height },
    ]
    // Index 0 reaches back to corners.at(-1), the last corner, so four lines close the shape
    // without repeating a corner.
    for (const [index, start] of corners.entries()) {
      this.outline.addChild(new Line(stage, { start, end: corners.at(index - 1)!, color: '#ff0000', thickness: 1 }))
    }
  }
}
