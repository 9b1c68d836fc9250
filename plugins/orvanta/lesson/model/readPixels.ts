import type { Length } from './Component.ts'

/** Far beyond any card. Sums and turns of greater numbers may come to infinity, with which no page can be drawn. */
const GREATEST = 1_000_000_000

/**
 * A stored length as a number: 115 and "115px" give 115; a percentage, like a missing or an endless length, gives the
 * fallback.
 */
export function readPixels(length: Length | null | undefined, fallback = 0): number {
  if (typeof length === 'string' && length.includes('%')) return fallback
  const pixels = typeof length === 'string' ? Number.parseFloat(length) : length
  return typeof pixels === 'number' && Math.abs(pixels) <= GREATEST ? pixels : fallback
}
