import type { Point } from './Point.ts'

export interface PathCommandRecord {
  commandLetter: string
  args?: readonly (number | boolean)[]
  offset?: Partial<Point>
}

const TUPLE_SIZES: Record<string, number> = { A: 7, C: 6, L: 2, M: 2, Q: 4, S: 4, T: 2, Z: 2 }

/** One command of a path, with the point from which its relative coordinates are measured. */
export class PathCommand {
  /** Upper case is absolute, lower case relative. */
  commandLetter: string
  args: number[]
  offset: Partial<Point>

  constructor({ commandLetter, args = [], offset = {} }: PathCommandRecord) {
    this.commandLetter = commandLetter
    this.args = args.map(tidy)
    this.offset = { ...offset }
  }

  static unpack(packed: string): { commandLetter: string; args: number[]; offset: Point } {
    const commandLetter = packed.charAt(0)
    const numbers = packed.slice(1).split(' ').map(Number)
    // H and V have no tuple, but one number.
    const size = TUPLE_SIZES[commandLetter.toUpperCase()] ?? 1
    return { commandLetter, args: numbers.slice(0, size), offset: { x: numbers[size] ?? 0, y: numbers[size + 1] ?? 0 } }
  }

  get tupleSize(): number | undefined {
    return TUPLE_SIZES[this.commandLetter.toUpperCase()]
  }

  get isClose(): boolean {
    return this.commandLetter.toUpperCase() === 'Z'
  }

  get isRelative(): boolean {
    return this.commandLetter !== this.commandLetter.toUpperCase()
  }

  get vertexCount(): number {
    return this.tupleSize ? Math.floor(this.args.length / this.tupleSize) : 0
  }

  get lastVertex(): Point {
    return this.getVertex(this.vertexCount - 1)
  }

  getVertex(index: number): Point {
    const end = (index + 1) * (this.tupleSize ?? 0)
    return { x: this.args[end - 2] ?? 0, y: this.args[end - 1] ?? 0 }
  }

  setVertex(index: number, x: number, y: number): void {
    this.args.splice((index + 1) * (this.tupleSize ?? 0) - 2, 2, tidy(x), tidy(y))
  }

  /** A horizontal or vertical line becomes an ordinary one, so that its end is a vertex. */
  convertToAbsolute(): this {
    const { x = 0, y = 0 } = this.offset
    const [distance = 0] = this.args
    const ends: Record<string, number[]> = {
      h: [x + distance, y],
      v: [x, y + distance],
      H: [distance, y],
      V: [x, distance],
    }
    const end = ends[this.commandLetter]
    if (end) return Object.assign(this, { commandLetter: 'L', args: end.map(tidy) })
    if (!this.isRelative) return this
    for (let index = 0; index < this.vertexCount; index++) {
      const vertex = this.getVertex(index)
      this.setVertex(index, vertex.x + x, vertex.y + y)
    }
    this.commandLetter = this.commandLetter.toUpperCase()
    return this
  }

  pack(): string {
    const { x = 0, y = 0 } = this.offset
    return this.commandLetter + [...this.args.slice(0, this.tupleSize), tidy(x), tidy(y)].join(' ')
  }

  encode(): string {
    if (this.isClose) return this.commandLetter
    const text = this.args.join(' ')
    return this.commandLetter + (this.commandLetter.toUpperCase() === 'A' ? text.replace(/^(\S+ \S+) /, '$1,') : text)
  }
}

/** Three decimals; flags become 1 and 0, and so that no path breaks, what is no number becomes 0. */
function tidy(value: number | boolean): number {
  return (Number.isFinite(Number(value)) && Math.round(Number(value) * 1000) / 1000) || 0
}
