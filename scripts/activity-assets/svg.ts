/*
 * Builds SVG markup as plain strings: the small helpers return elements to be joined, and
 * `svgFile` wraps them into a document. Figures come from an icon set that is read once, when the
 * module loads. `between` draws from one seed shared by its callers, so its results depend on how
 * many calls came before.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { root } from '../folders.mjs'

const FIGURES: Record<string, { body: string } | undefined> = JSON.parse(
  readFileSync(join(root, 'node_modules/@iconify-json/fluent-emoji-flat/icons.json'), 'utf8'),
).icons

/** A file of that size. `fit` says what becomes of it in a box of other proportions. */
export function svgFile(width: number, height: number, drawing: string, fit = 'none'): string {
  const size = `width="${width}" height="${height}" viewBox="0 0 ${width} ${height}" preserveAspectRatio="${fit}"`
  // Cuts, without rounding, numbers with twelve or more decimals down to three:
  // 0.30000000000000004 becomes 0.300.
  const short = drawing.replace(/(\.\d{3})\d{9,}/g, '$1')
  return `<svg xmlns="http://www.w3.org/2000/svg" ${size}>${short}</svg>\n`
}

const faded = (opacity: number) => (opacity < 1 ? ` opacity="${opacity}"` : '')

export const shape = (path: string, fill: string, opacity = 1) => `<path d="${path}" fill="${fill}"${faded(opacity)}/>`

export const line = (path: string, color: string, width: number, more = '') =>
  `<path d="${path}" fill="none" stroke="${color}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round" ${more}/>`

export const box = (x: number, y: number, width: number, height: number, fill: string, radius = 0, more = '') =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="${radius}" fill="${fill}" ${more}/>`

export const oval = (x: number, y: number, rx: number, ry: number, fill: string, opacity = 1) =>
  `<ellipse cx="${x}" cy="${y}" rx="${rx}" ry="${ry}" fill="${fill}"${faded(opacity)}/>`

export const dot = (x: number, y: number, radius: number, fill: string, opacity = 1) =>
  oval(x, y, radius, radius, fill, opacity)

export const times = (count: number, draw: (index: number) => string) =>
  Array.from({ length: count }, (_, index) => draw(index)).join('')

/** A figure whose feet stand at the point. A negative size mirrors it. */
export function figure(name: string, x: number, y: number, size: number): string {
  const body = FIGURES[name]?.body
  if (!body) throw new Error(`There is no figure "${name}"`)
  // A negative size turns `across` alone negative, so the figure is mirrored but stays upright:
  // -64 gives scale(-2 2).
  const [across, down] = [size / 32, Math.abs(size) / 32]
  // Read from right to left: the point 16, 30 of the 32-unit drawing moves to the origin, is
  // scaled there, and lands on `x`, `y`.
  return `<g transform="translate(${x} ${y}) scale(${across} ${down}) translate(-16 -30)">${body}</g>`
}

/** A figure that fills a square. */
export const portrait = (name: string, size: number) =>
  svgFile(size, size, figure(name, size / 2, (size * 30) / 32, size), 'xMidYMid')

let seed = 1

/** The same numbers in every run. */
export function between(low: number, high: number): number {
  // The product stays below 2 ** 53, so it is exact. An added or removed call shifts the numbers
  // of all later ones.
  seed = (seed * 48271) % 2147483647
  return Math.round(low + (seed / 2147483647) * (high - low))
}
