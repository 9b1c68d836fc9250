import type { Length } from './Component.ts'

/** A stored length as a number: 115 and "115px" give 115; a percentage, like a missing length, gives the fallback. */
export function readPixels(length: Length | null | undefined, fallback = 0): number {
  if (typeof length === 'string' && length.includes('%')) return fallback
  const pixels = typeof length === 'string' ? Number.parseFloat(length) : length
  return typeof pixels === 'number' && Number.isFinite(pixels) ? pixels : fallback
}
