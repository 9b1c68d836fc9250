/** White text is readable on each theme's `primary`; `shadow` is the lower edge of its tiles, `swatch` its light tone. */
export const THEME_COLORS = {
  BLUE: { primary: '#0B7AAB', shadow: '#075478', swatch: '#3DBFED' },
  GREEN: { primary: '#0E8160', shadow: '#09573F', swatch: '#2DC195' },
  PURPLE: { primary: '#7A62AE', shadow: '#53407F', swatch: '#8C79B4' },
  ORANGE: { primary: '#C25100', shadow: '#873800', swatch: '#FF7900' },
  RED: { primary: '#D23B3B', shadow: '#962626', swatch: '#F05B5B' },
} as const

export type ThemeName = keyof typeof THEME_COLORS

export const THEME_NAMES = Object.keys(THEME_COLORS) as ThemeName[]
