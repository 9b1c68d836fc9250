import { PathCommand, type PathCommandRecord } from './PathCommand.ts'
import { type Box, boxAround, type Point, stretch } from './Point.ts'

type Flag = number | boolean

/** A path that is built command by command, and whose vertices can be read and moved. */
export class SvgPath {
  readonly decomp: PathCommand[] = []
  /** The command that opens the current subpath. */
  previousOpeningCmdIndex = 0
  cursor: Point = { x: 0, y: 0 }

  constructor(source?: string | readonly PathCommandRecord[] | SvgPath) {
    const records =
      typeof source === 'string' ? SvgPath.unpack(source) : source instanceof SvgPath ? source.decomp : source
    if (!Array.isArray(records)) return
    for (const record of records) this.append(new PathCommand(record))
    const { x = 0, y = 0 } = this.decomp.at(-1)?.offset ?? {}
    this.cursor = { x, y }
  }

  /** Reads what `pack` wrote. Each command begins with its letter, whatever stands between them. */
  static unpack(packed: string): PathCommandRecord[] {
    return (packed.match(/[achlmqstvz][-\d. ]*/gi) ?? []).map((text) => PathCommand.unpack(text.trim()))
  }

  M(x: number, y: number): this {
    return this.draw('M', [x, y])
  }

  L(x: number, y: number): this {
    return this.draw('L', [x, y])
  }

  A(rx: number, ry: number, rotation: number, large: Flag, sweep: Flag, x: number, y: number): this {
    return this.draw('A', [rx, ry, rotation, large, sweep, x, y])
  }

  a(rx: number, ry: number, rotation: number, large: Flag, sweep: Flag, dx: number, dy: number): this {
    return this.draw('a', [rx, ry, rotation, large, sweep, dx, dy])
  }

  h(distance: number): this {
    return this.draw('h', [distance])
  }

  get Z(): this {
    const opening = this.decomp[this.previousOpeningCmdIndex]
    this.append(new PathCommand({ commandLetter: 'Z', offset: this.cursor }))
    if (opening) this.cursor = endOf(opening)
    return this
  }

  extend(other: SvgPath): this {
    for (const command of other.decomp) this.append(new PathCommand(command))
    this.cursor = { ...other.cursor }
    return this
  }

  convertToAbsolute(): this {
    for (const command of this.decomp) command.convertToAbsolute()
    return this
  }

  vertices<Result>(each: (vertex: Point, index: number) => Result): Result[] {
    const absolute = this.decomp.map((command) => new PathCommand(command).convertToAbsolute())
    return absolute.flatMap(verticesOf).map((vertex, index) => each(vertex, index))
  }

  getVertex(index: number): Point | undefined {
    return this.vertices((vertex) => vertex)[index]
  }

  containsCurve(): boolean {
    return this.decomp.some(({ commandLetter }) => /[acqst]/i.test(commandLetter))
  }

  /** The box around the vertices; a curve may bulge beyond it. */
  calcExtrema(): Box {
    return boxAround(this.vertices((vertex) => vertex))
  }

  /** Moves every point, those that steer a curve too. An arc's radii grow as the distances along their axes do. */
  destructiveTransform(move: (point: Point) => Point): this {
    const [origin, unit] = [move({ x: 0, y: 0 }), move({ x: 1, y: 1 })]
    const [across, down] = [unit.x - origin.x, unit.y - origin.y]
    this.convertToAbsolute().decomp.forEach(({ commandLetter, args, offset, isClose }, index) => {
      const [rx = 0, ry = 0, rotation = 0, large = 0, sweep = 0] = args
      const isArc = commandLetter === 'A'
      const moved = isArc
        ? [rx * Math.abs(across), ry * Math.abs(down), rotation, large, across * down < 0 ? 1 - sweep : sweep]
        : []
      for (let at = moved.length; !isClose && at + 1 < args.length; at += 2) {
        const { x, y } = move({ x: args[at]!, y: args[at + 1]! })
        moved.push(x, y)
      }
      this.decomp[index] = new PathCommand({ commandLetter, args: moved, offset: move({ x: 0, y: 0, ...offset }) })
    })
    this.cursor = move(this.cursor)
    return this
  }

  /** Mirrors the path about a point: the middle of its extent, unless another is given. */
  destructiveFlip({ horizontally = false, vertically = false }, about = middleOf(this.calcExtrema())): this {
    return this.destructiveTransform(({ x, y }) => ({
      x: horizontally ? 2 * about.x - x : x,
      y: vertically ? 2 * about.y - y : y,
    }))
  }

  /** Has the path fill a box of that size at the origin. */
  destructiveRevertToOrigin(width: number, height: number): this {
    const extent = this.calcExtrema()
    const [across, down] = [stretch(extent.width, width), stretch(extent.height, height)]
    return this.destructiveTransform(({ x, y }) => ({ x: (x - extent.left) * across, y: (y - extent.top) * down }))
  }

  /** The text that a polyline keeps in its blob. */
  pack(): string {
    return this.decomp.map((command) => command.pack()).join('|')
  }

  encode(): string {
    return this.decomp.map((command) => command.encode()).join(' ')
  }

  toString(): string {
    return this.encode()
  }

  private draw(commandLetter: string, args: Flag[]): this {
    const command = new PathCommand({ commandLetter, args, offset: this.cursor })
    this.append(command)
    this.cursor = endOf(command)
    return this
  }

  private append(command: PathCommand): void {
    this.decomp.push(command)
    if (command.isClose) this.previousOpeningCmdIndex = this.decomp.length
  }
}

const endOf = (command: PathCommand) => new PathCommand(command).convertToAbsolute().lastVertex

const middleOf = ({ left, top, width, height }: Box): Point => ({ x: left + width / 2, y: top + height / 2 })

/** A close that was read from its packed text holds numbers, but they are no vertex. */
function verticesOf(command: PathCommand): Point[] {
  return Array.from({ length: command.isClose ? 0 : command.vertexCount }, (_, index) => command.getVertex(index))
}
