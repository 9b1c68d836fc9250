import type { Size } from '#foundation/utils/geometry.ts'

/** The size at which a card of a ratio ("4:3", or 1.33) is drawn wholly inside its container. */
export function getCardDisplaySize(container: Size, ratio: string | number): Size {
  const [across = 4, down = 3] = typeof ratio === 'number' ? [ratio, 1] : ratio.split(':').map(Number)
  const scale = Math.min(container.width / across, container.height / down)
  return { width: across * scale, height: down * scale }
}
