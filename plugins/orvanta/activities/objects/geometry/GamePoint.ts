/**
 * Holds a pair of coordinates, zero unless given, and changes them in place, so whoever shares the
 * point sees each move. Positive distances lead right and down.
 */
export class GamePoint {
  x: number
  y: number

  constructor(x = 0, y = 0) {
    this.x = x
    this.y = y
  }

  getX(): number {
    return this.x
  }

  getY(): number {
    return this.y
  }

  setX(x: number): void {
    this.x = x
  }

  setY(y: number): void {
    this.y = y
  }

  setXY(x: number, y: number): void {
    this.x = x
    this.y = y
  }

  moveX(distance: number): void {
    this.x += distance
  }

  moveY(distance: number): void {
    this.y += distance
  }

  moveXY(right: number, down: number): void {
    this.setXY(this.x + right, this.y + down)
  }
}
