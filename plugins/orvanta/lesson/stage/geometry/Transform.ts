import { radianModulo, toDeg, toRad } from '#foundation/utils/geometry.ts'
import { boxAround, type Point } from './Point.ts'
import { toPixels } from './toPixels.ts'

/** The styles that place a component. Older lessons hold lengths as texts. */
export interface BoxStyles {
  left?: unknown
  top?: unknown
  width?: unknown
  height?: unknown
  transform?: unknown
  'transform-origin'?: unknown
  transformOrigin?: unknown
  x1?: unknown
  y1?: unknown
  x2?: unknown
  y2?: unknown
}

export interface ReadOptions {
  /** Borders lie inside a box and outlines on its edge, so the box is the same with and without them. */
  encloseStrokes?: boolean
  /** The box of a line is as large as its ends lie apart. */
  openShape?: boolean
}

const DEFAULTS = {
  x: 0,
  y: 0,
  w: 10,
  h: 10,
  sx: 1,
  sy: 1,
  rangle: 0,
  ox: 0.5,
  oy: 0.5,
  defaultWidth: 800,
  defaultHeight: 600,
  precision: -1,
}

export type TransformFields = typeof DEFAULTS

/** A component's box: it lies from (x, y) to (x + w, y + h), and is then scaled and turned about its origin point. */
export class Transform implements TransformFields {
  declare x: number
  declare y: number
  declare w: number
  declare h: number
  /** Negative when flipped. */
  declare sx: number
  declare sy: number
  /** Radians, clockwise. */
  declare rangle: number
  /** The origin, as fractions of the size. */
  declare ox: number
  declare oy: number
  declare defaultWidth: number
  declare defaultHeight: number
  /** The decimals of written numbers; below 0, as many as an eye could tell apart. */
  declare precision: number

  constructor(fields: Partial<TransformFields> = {}) {
    for (const name of Object.keys(DEFAULTS) as (keyof TransformFields)[]) {
      const value = fields[name]
      this[name] = value !== undefined && Number.isFinite(value) ? value : DEFAULTS[name]
    }
  }

  static fromFundaraStyles(styles: BoxStyles = {}, { openShape = false }: ReadOptions = {}): Transform {
    const ends = openShape ? readEnds(styles) : undefined
    const span = ends && boxAround(ends)
    const w = span?.width ?? toPixels(styles.width) ?? DEFAULTS.w
    const h = span?.height ?? toPixels(styles.height) ?? DEFAULTS.h
    const [across, down] = textOf(styles['transform-origin'] ?? styles.transformOrigin)
      .trim()
      .split(/\s+/)
    const read = (name: string) => readTransformValue(styles.transform, name)
    return new Transform({
      x: toPixels(styles.left) ?? span?.left,
      y: toPixels(styles.top) ?? span?.top,
      w,
      h,
      sx: read('scaleX'),
      sy: read('scaleY'),
      rangle: radianModulo(toRad(read('rotate') ?? 0)),
      ox: readFraction(across, w),
      oy: readFraction(down, h),
    })
  }

  clone(): Transform {
    return new Transform(this)
  }

  rotate(angle: number): this {
    this.rangle = radianModulo(this.rangle + angle)
    return this
  }

  scale(sx: number, sy: number): this {
    this.sx = sx
    this.sy = sy
    return this
  }

  /** Where a point of the box's own drawing lies on the card, if the box isn't flipped. */
  positionPoint(px: number, py: number): [x: number, y: number] {
    const [dx, dy] = [px - this.ox * this.w, py - this.oy * this.h]
    const [cos, sin] = [Math.cos(this.rangle), Math.sin(this.rangle)]
    const { x, y } = this.center
    return [x + dx * cos - dy * sin, y + dx * sin + dy * cos]
  }

  /** Where a point of the box's own drawing is seen on the card, flips included. */
  toCard({ x: px, y: py }: Point): Point {
    const [originX, originY] = [this.ox * this.w, this.oy * this.h]
    const [x, y] = this.positionPoint(originX + (px - originX) * this.sx, originY + (py - originY) * this.sy)
    return { x, y }
  }

  /** The point of the box's own drawing that is seen at a point of the card. */
  fromCard({ x, y }: Point): Point {
    const [dx, dy] = [x - this.center.x, y - this.center.y]
    const [cos, sin] = [Math.cos(this.rangle), Math.sin(this.rangle)]
    return {
      x: this.ox * this.w + (dx * cos + dy * sin) / (this.sx || 1),
      y: this.oy * this.h + (dy * cos - dx * sin) / (this.sy || 1),
    }
  }

  /** The origin point on the card, which stays where it is when the box turns. */
  get center(): Point {
    return { x: this.x + this.ox * this.w, y: this.y + this.oy * this.h }
  }

  get hspan(): number {
    return Math.abs(this.w * this.sx)
  }

  get vspan(): number {
    return Math.abs(this.h * this.sy)
  }

  /** The corners as they are seen on the card, clockwise from the drawing's top left one. */
  get corners(): [Point, Point, Point, Point] {
    const at = (x: number, y: number) => this.toCard({ x, y })
    return [at(0, 0), at(this.w, 0), at(this.w, this.h), at(0, this.h)]
  }

  /** The same by name, measured from (x, y). */
  get rect(): Record<'TL' | 'TR' | 'BR' | 'BL', Point> {
    const relative = ({ x, y }: Point) => ({ x: x - this.x, y: y - this.y })
    const [TL, TR, BR, BL] = this.corners
    return { TL: relative(TL), TR: relative(TR), BR: relative(BR), BL: relative(BL) }
  }

  /** The box as a component stores it. */
  get storedStyles() {
    const { transformOrigin, ...box } = this.cssStyles
    return { ...box, 'transform-origin': transformOrigin }
  }

  get cssStyles() {
    const steps = [
      this.write(toDeg(this.rangle)) !== 0 && `rotate(${this.write(toDeg(this.rangle))}deg)`,
      this.sx !== 1 && `scaleX(${this.write(this.sx)})`,
      this.sy !== 1 && `scaleY(${this.write(this.sy)})`,
    ]
    return {
      left: this.write(this.x),
      top: this.write(this.y),
      width: this.write(this.w),
      height: this.write(this.h),
      transform: steps.filter(Boolean).join(' '),
      transformOrigin: `${this.write(this.ox * 100)}% ${this.write(this.oy * 100)}%`,
    }
  }

  get viewStyles() {
    return { position: 'absolute', ...this.cssStyles } as const
  }

  /** Places a drawing that is made in the box's own coordinates. A size factor grows it from (x, y), a flip doesn't. */
  get svgTransform(): string {
    return this.place(this.sx, this.sy)
  }

  get svgTransformWithoutScale(): string {
    return this.place(1, 1)
  }

  private place(sx: number, sy: number): string {
    const [originX, originY] = [this.ox * this.w, this.oy * this.h]
    const step = (name: string, ...values: number[]) => `${name}(${values.map((n) => this.write(n)).join(' ')})`
    return [
      step('translate', this.x + originX * Math.abs(sx), this.y + originY * Math.abs(sy)),
      step('rotate', toDeg(this.rangle)),
      step('scale', sx, sy),
      step('translate', -originX, -originY),
    ].join(' ')
  }

  private write(value: number): number {
    return (Number.isFinite(value) && Number(value.toFixed(this.precision < 0 ? 4 : this.precision))) || 0
  }
}

/** The two ends of a line as they are stored, if all four numbers are there. */
export function readEnds(styles: BoxStyles): [tail: Point, head: Point] | undefined {
  const [x1, y1, x2, y2] = [styles.x1, styles.y1, styles.x2, styles.y2].map(toPixels)
  if (x1 === undefined || y1 === undefined || x2 === undefined || y2 === undefined) return undefined
  return [
    { x: x1, y: y1 },
    { x: x2, y: y2 },
  ]
}

/** The first number that a function of a `transform` style is given, such as 45 in "rotate(45deg)". */
export function readTransformValue(transform: unknown, name: string): number | undefined {
  return toPixels(new RegExp(`${name}\\(([^)]*)`).exec(textOf(transform))?.[1])
}

/** A record that someone has sent in its place needn't have a text. */
const textOf = (style: unknown) => (typeof style === 'object' ? '' : String(style ?? ''))

const ORIGIN_WORDS: Record<string, number> = { left: 0, top: 0, right: 1, bottom: 1 }

function readFraction(text = '', whole: number): number | undefined {
  if (Object.hasOwn(ORIGIN_WORDS, text)) return ORIGIN_WORDS[text]
  return Number.parseFloat(text) / (text.endsWith('%') ? 100 : whole)
}
