/*
 * Keeps a line between two points, draws it as a kit line and checks it for crossings with others.
 * Setters change the configuration alone; what is shown stays as it was until `draw` replaces it.
 * Colours are held as numbers and turned into a hex string only for drawing.
 */
import { intersectLineSegments } from '#foundation/utils/geometry.ts'
import type { DisplayObject } from '../../kit/DisplayObject.ts'
import { Line } from '../../kit/Line.ts'
import { GAME_COMPONENTS } from '../GAME_COMPONENTS.ts'
import type { GameObjectConfig } from '../GameObject.ts'
import { requireConfig } from '../requireConfig.ts'
import { GamePoint } from './GamePoint.ts'

export interface GameLineConfig extends Pick<GameObjectConfig, 'activityGame'> {
  startPoint?: GamePoint
  endPoint?: GamePoint
  /** Such as 0xff0000. */
  color?: number
  thickness?: number
}

/** It holds its two points, not copies: moving one moves the line's end, from the next drawing on. */
export class GameLine {
  readonly config: Required<GameLineConfig>
  private graphic?: Line

  constructor(config: GameLineConfig) {
    requireConfig(config, 'activityGame')
    const { COLORS, DEFAULT_SIZE } = GAME_COMPONENTS.LINE
    const { startPoint = new GamePoint(), endPoint = new GamePoint() } = config
    const { activityGame, color = COLORS.DEFAULT, thickness = DEFAULT_SIZE } = config
    // A new object, so the setters leave the caller's configuration alone. The points in it are
    // still the caller's own.
    this.config = { activityGame, startPoint, endPoint, color, thickness }
  }

  /** The two cross when both flags hold. A crossing at an end doesn't count. */
  checkIntersection(other: GameLine): { onLine1: boolean; onLine2: boolean } {
    const { onLine1, onLine2 } = intersectLineSegments(...this.getEnds(), ...other.getEnds())
    return { onLine1, onLine2 }
  }

  /** Draws it anew: in the world, unless a holder is given. */
  draw(holder?: DisplayObject): void {
    const { activityGame, startPoint, endPoint, color, thickness } = this.config
    const stage = activityGame.getEngineGame()
    // The spreads copy x and y as they are now, so a point moved later leaves the drawn line alone
    // until the next `draw`.
    const stroke = { start: { ...startPoint }, end: { ...endPoint }, thickness }
    // Without this, the former graphic would stay on show with nothing left to remove it by.
    this.erase()
    this.graphic = (holder ?? stage.world).addChild(
      new Line(stage, { ...stroke, color: `#${color.toString(16).padStart(6, '0')}` }),
    )
  }

  erase(): void {
    this.graphic?.remove()
    this.graphic = undefined
  }

  getLineGraphic(): Line | undefined {
    return this.graphic
  }

  getStartPoint(): GamePoint {
    return this.config.startPoint
  }

  getStartPointX(): number {
    return this.config.startPoint.x
  }

  getStartPointY(): number {
    return this.config.startPoint.y
  }

  setStartPoint(point: GamePoint): void {
    // Swaps the point, so the line no longer follows the former one.
    this.config.startPoint = point
  }

  setStartPointX(x: number): void {
    // Moves the point itself, so other lines that hold it change too when they are next drawn.
    this.config.startPoint.setX(x)
  }

  setStartPointY(y: number): void {
    this.config.startPoint.setY(y)
  }

  setStartPointXY(x: number, y: number): void {
    this.config.startPoint.setXY(x, y)
  }

  getEndPoint(): GamePoint {
    return this.config.endPoint
  }

  getEndPointX(): number {
    return this.config.endPoint.x
  }

  getEndPointY(): number {
    return this.config.endPoint.y
  }

  setEndPoint(point: GamePoint): void {
    this.config.endPoint = point
  }

  setEndPointX(x: number): void {
    this.config.endPoint.setX(x)
  }

  setEndPointY(y: number): void {
    this.config.endPoint.setY(y)
  }

  setEndPointXY(x: number, y: number): void {
    this.config.endPoint.setXY(x, y)
  }

  private getEnds(): [number, number, number, number] {
    const { startPoint, endPoint } = this.config
    return [startPoint.x, startPoint.y, endPoint.x, endPoint.y]
  }
}

/** A theme's colour, such as "#0B7AAB", as a line takes it. */
export const toLineColor = (color: string): number => Number.parseInt(color.slice(1), 16)
