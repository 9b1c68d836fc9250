import { firstPlace } from '#common/shell/wheel/firstPlace.ts'
import { isOffScreen, movedOnto } from '#host/windowRules.ts'
import type { Shell } from '../../shell.ts'

/** Whoever starts the program once more doesn't see the wheel: its display may have gone, or something lies over it. */
export function bringWheelBack({ windows }: Pick<Shell, 'windows'>): void {
  const wheel = windows.get('wheel')
  if (!wheel?.isVisible()) return
  const screen = windows.screen.primary()
  const bounds = wheel.getBounds()
  wheel.setBounds(isOffScreen(bounds, screen.bounds) ? firstPlace(screen) : movedOnto(bounds, screen.bounds))
  wheel.restore()
  wheel.focus()
}
