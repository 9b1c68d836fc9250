import type { Rect, Shape } from '#host/types.ts'
import { movedOnto } from '#host/windowRules.ts'
import type { PanelSize } from '#renderer-process/components/panel/Panel.tsx'
import { COLLAPSED_SIZE, EXPANDED_SIZE } from './sizes.ts'

/** What the wheel's window shows: its size and shape follow from it. */
export type View = { name: 'hub' | 'ring' | 'half ring' } | { name: 'panel'; size: PanelSize }

const panelWidth = 350
const panelHeights: Record<PanelSize, number> = { small: 440, medium: 560, large: 700 }
/** Below a panel lies the hub. */
const hubRoom = 182

/** The height of a panel's window, never more than the screen has. */
export function getPanelHeight(size: PanelSize, workArea: Pick<Rect, 'height'>): number {
  return Math.min(panelHeights[size], workArea.height)
}

/** Where the view's window lies for a hub whose centre is at this point. Ring and panels stay on the screen, so the hub may move; the ring may reach over a task bar. */
export function boundsOf(view: View, hub: { x: number; y: number }, workArea: Rect, screen = workArea): Rect {
  if (view.name === 'hub') return around(hub, COLLAPSED_SIZE)
  if (view.name !== 'panel') return movedOnto(around(hub, EXPANDED_SIZE), screen)
  const height = getPanelHeight(view.size, workArea)
  const lowest = screen.y + screen.height - COLLAPSED_SIZE / 2
  const left = hub.x - panelWidth / 2
  const mostLeft = workArea.x + workArea.width - panelWidth
  return {
    x: Math.max(workArea.x, Math.min(left, mostLeft)),
    y: Math.max(workArea.y, Math.min(hub.y, lowest) + EXPANDED_SIZE / 2 - height),
    width: panelWidth,
    height,
  }
}

/** The centre of the hub in a window of the wheel. */
export function hubOf({ x, y, width, height }: Rect): { x: number; y: number } {
  return { x: x + width / 2, y: y + height - Math.min(height, EXPANDED_SIZE) / 2 }
}

/** What shows of the window: nothing but the wheel. */
export function shapeOf(view: View, { width, height }: Pick<Rect, 'width' | 'height'>): Shape {
  const hub = hubShape(hubOf({ x: 0, y: 0, width, height }))
  const radius = EXPANDED_SIZE / 2
  switch (view.name) {
    case 'hub':
      return hub
    case 'ring':
      return [{ circle: [radius, radius, radius] }]
    case 'half ring':
      return [{ dome: [radius, radius, radius] }, ...hub]
    case 'panel':
      return [{ rect: { x: 0, y: 0, width, height: height - hubRoom }, radius: 18 }, ...hub]
  }
}

/** The hub with the sign-in light that juts out of it. */
export function hubShape({ x, y }: { x: number; y: number }): Shape {
  return [{ circle: [x, y, COLLAPSED_SIZE / 2] }, { circle: [x + 32, y + 28, 12] }]
}

function around({ x, y }: { x: number; y: number }, size: number): Rect {
  return { x: x - size / 2, y: y - size / 2, width: size, height: size }
}
