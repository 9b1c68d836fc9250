/** A colour that belongs to an id, so that an item without a picture can still be told from the others. */
export function generateColorFromId(id?: string, alpha: number | string = '0.8'): string {
  const digits = id?.replace(/[^0-9a-f]/gi, '') ?? ''
  if (!digits) return `rgba(192,192,192,${alpha})`
  const length = Math.ceil(digits.length / 3)
  const padded = digits.padEnd(length * 3, '0')
  const [red, green, blue] = [0, 1, 2].map((part) => {
    const significant = padded.slice(part * length, (part + 1) * length).replace(/^0+/, '')
    return Number.parseInt(significant.slice(0, 2) || '0', 16)
  })
  return `rgba(${red},${green},${blue},${alpha})`
}
