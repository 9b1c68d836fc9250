/** A colour of four channels from 0 to 255. What is assigned to a channel is brought into that range and rounded down. */
export class Color {
  private channels = [0, 0, 0, 255]

  constructor(color?: Color | string)
  constructor(r: number, g: number, b: number, a?: number)
  /**
   * Without arguments this is opaque black. Text goes through fromString, which calls back with
   * numbers and so ends there.
   */
  constructor(first: Color | string | number = 0, g = 0, b = 0, a = 255) {
    const color = typeof first === 'string' ? Color.fromString(first) : first
    // Copies the list, so that a clone can be changed without its source.
    if (color instanceof Color) this.channels = [...color.channels]
    else this.channels = [color, g, b, a].map(toChannel)
  }

  get r(): number {
    return this.channels[0]!
  }
  set r(value: number) {
    this.channels[0] = toChannel(value)
  }

  get g(): number {
    return this.channels[1]!
  }
  set g(value: number) {
    this.channels[1] = toChannel(value)
  }

  get b(): number {
    return this.channels[2]!
  }
  set b(value: number) {
    this.channels[2] = toChannel(value)
  }

  get a(): number {
    return this.channels[3]!
  }
  set a(value: number) {
    this.channels[3] = toChannel(value)
  }

  clone(): Color {
    return new Color(this)
  }

  /**
   * Packs red, green and blue into 24 bits and leaves alpha out, so colours that differ only in
   * alpha have the same value. 255, 204, 0 gives 16763904, which is 0xffcc00.
   */
  valueOf(): number {
    return this.r * 65536 + this.g * 256 + this.b
  }

  toRGBHexString(): string {
    // Padding keeps the leading zeros: 0, 0, 12 would otherwise give "#c" and not "#00000c".
    return `#${this.valueOf().toString(16).padStart(6, '0')}`
  }

  toRGBColorFunctionString(): string {
    return `rgb(${this.r},${this.g},${this.b})`
  }

  /**
   * Alpha is written in tenths, so finer steps are lost: 127 becomes 0.5, and 10 becomes 0.
   */
  toRGBAColorFunctionString(): string {
    return `rgba(${this.r},${this.g},${this.b},${Math.round((this.a / 255) * 10) / 10})`
  }

  /** Reads `#rgb`, `#rrggbb`, `rgb(…)`, `rgba(…)` and `transparent`. */
  static fromString(text: string): Color {
    if (typeof text !== 'string') throw new TypeError('Color.fromString needs a string')
    if (text.toLowerCase() === 'transparent') return new Color(0, 0, 0, 0)
    return text.startsWith('#') ? Color.fromHexCodeString(text) : Color.fromColorFunctionString(text)
  }

  static fromColorFunctionString(text: string): Color {
    // Signs, percentages and capitals don't match and end in the error, as does any text without
    // "#" that isn't a colour function.
    const inner = /^rgba?\(([\d.\s,]+)\)$/.exec(text)?.[1]
    if (inner === undefined) {
      throw new TypeError(
        `Color.fromColorFunctionString needs a color function string of the form 'rgb(r,g,b)' or 'rgba(r,g,b,a)'. Instead got '${text}'`,
      )
    }
    // Numbers that are left out fall back to 0, and alpha to 1. Alpha is a share here and is
    // stretched to 255 below.
    const [r = 0, g = 0, b = 0, alpha = 1] = inner.replace(/\s/g, '').split(',').map(Number.parseFloat)
    return new Color(r, g, b, 255 * alpha)
  }

  static fromHexCodeString(text: string): Color {
    const digits = /^#([\da-f]{6}|[\da-f]{3})$/i.exec(text)?.[1]
    if (digits === undefined) {
      throw new TypeError(
        `Color.fromHexCodeString needs string starting with '#' followedby three or six hex digits. Instead got '${text}'`,
      )
    }
    // Three digits are doubled one by one: "fC0" becomes "ffCC00".
    const value = Number.parseInt(digits.length === 3 ? digits.replace(/./g, '$&$&') : digits, 16)
    return new Color(value >> 16, (value >> 8) & 255, value & 255)
  }

  /** Folds a component's opacities into its colours, in place. An alpha that a colour already had is replaced. */
  static blendIntraComponentOpacity<T extends { styles: ColorStyles }>(component: T): T {
    // The opacities stay in the styles, yet a second call changes nothing more, since alpha is
    // replaced and not multiplied.
    const { styles } = component
    const { fillOpacity = 1, baseOpacity = 1, strokeOpacity = 1 } = styles
    // The first name of each pair wins when both are set, and its colour is then written to both.
    const fill = styles.fill || styles.backgroundColor
    const stroke = styles.stroke || styles.borderColor
    if (fill) styles.fill = styles.backgroundColor = withOpacity(fill, fillOpacity * baseOpacity)
    if (stroke) styles.stroke = styles.borderColor = withOpacity(stroke, strokeOpacity * baseOpacity)
    return component
  }
}

/**
 * Opacities run from 0 to 1, and one that is missing counts as 1. baseOpacity applies to fill and
 * stroke alike.
 */
export interface ColorStyles {
  fill?: string
  backgroundColor?: string
  stroke?: string
  borderColor?: string
  baseOpacity?: number
  fillOpacity?: number
  strokeOpacity?: number
}

function toChannel(value: number): number {
  // What isn't a number becomes 0, so a channel never holds NaN.
  return Math.floor(Math.min(255, Math.max(0, Number(value) || 0)))
}

function withOpacity(text: string, opacity: number): string {
  // Transparent is black with alpha 0; a new alpha would make that black visible.
  if (text === 'transparent') return text
  const color = new Color(text)
  // The setter rounds down and limits the result: 0.2 gives 51, which is written as 0.2 again.
  color.a = 255 * opacity
  return color.toRGBAColorFunctionString()
}
