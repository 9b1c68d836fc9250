import { Color } from './Color.ts'

/** The colours that pickers offer by their names, as browsers draw them. */
export const NAMED_COLORS = {
  red: '#ff0000',
  pink: '#ffc0cb',
  green: '#008000',
  blue: '#0000ff',
  orange: '#ffa500',
  yellow: '#ffff00',
  teal: '#008080',
  steelblue: '#4682b4',
  lime: '#00ff00',
  gray: '#808080',
  black: '#000000',
  cyan: '#00ffff',
  purple: '#800080',
  brown: '#a52a2a',
  aqua: '#00ffff',
  white: '#ffffff',
}

const COLORS: Record<string, string> = {
  ...NAMED_COLORS,
  // Those of word processors.
  fuchsia: '#ff00ff',
  magenta: '#ff00ff',
  maroon: '#800000',
  navy: '#000080',
  olive: '#808000',
}

/** A colour as styles write it, or nothing for a text that names none. */
export function readColor(text: string): Color | undefined {
  const name = text.trim().toLowerCase()
  try {
    return new Color(Object.hasOwn(COLORS, name) ? COLORS[name]! : text)
  } catch {
    return undefined
  }
}
