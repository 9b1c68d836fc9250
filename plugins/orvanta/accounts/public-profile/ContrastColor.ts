export const ContrastColor = {
  /** The colour of a text on a ground of six hexadecimal digits. */
  getContrastBW(color: string): 'black' | 'white' {
    const [red = 0, green = 0, blue = 0] = [0, 2, 4].map((at) => Number.parseInt(color.slice(at, at + 2), 16))
    return (299 * red + 587 * green + 114 * blue) / 1000 >= 128 ? 'black' : 'white'
  },
}
