import { GamePoint } from './GamePoint.ts'

/** Its position is its top-left corner. */
export class GameRectangle extends GamePoint {
  width: number
  height: number

  constructor(x = 0, y = 0, width = 0, height = 0) {
    super(x, y)
    this.width = width
    this.height = height
  }

  setWidthHeight(width: number, height: number): void {
    this.width = width
    this.height = height
  }

  /** A point on the edge is inside. */
  containsPoint(x: number, y: number): boolean {
    return x >= this.x && x <= this.x + this.width && y >= this.y && y <= this.y + this.height
  }
}
