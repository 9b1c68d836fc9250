/** A stored length such as 12, "12" or "12px" as a number; nothing for a percentage or what is no finite number. */
export function toPixels(value: unknown): number | undefined {
  const isLength = typeof value === 'number' || (typeof value === 'string' && !value.includes('%'))
  const pixels = isLength ? Number.parseFloat(String(value)) : Number.NaN
  return Number.isFinite(pixels) ? pixels : undefined
}
