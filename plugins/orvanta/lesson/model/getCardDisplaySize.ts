import type { Size } from '#foundation/utils/geometry.ts'

/** The size at which a card of a ratio ("4:3", or 1.33) is drawn: wholly inside its container, or covering all of it. */
export function getCardDisplaySize(container: Size, ratio: string | number, { fillContainer = false } = {}): Size {
  const [across = 4, down = 3] = typeof ratio === 'number' ? [ratio, 1] : ratio.split(':').map(Number)
  const scales = [container.width / across, container.height / down]
  const scale = fillContainer ? Math.max(...scales) : Math.min(...scales)
  return { width: across * scale, height: down * scale }
}
