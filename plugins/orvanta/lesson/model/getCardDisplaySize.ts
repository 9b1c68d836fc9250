import type { Size } from '#foundation/utils/geometry.ts'

/** The size at which a card of a ratio such as "4:3" is drawn: wholly inside its container, or covering all of it. */
export function getCardDisplaySize(container: Size, aspectRatio: string, { fillContainer = false } = {}): Size {
  const [across = 4, down = 3] = aspectRatio.split(':').map(Number)
  const scales = [container.width / across, container.height / down]
  const scale = fillContainer ? Math.max(...scales) : Math.min(...scales)
  return { width: across * scale, height: down * scale }
}
