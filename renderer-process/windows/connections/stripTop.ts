import type { ManagedWindow } from '#host/types.ts'
import { WINDOW_ID } from '../../constants/windowId.ts'

interface Windows {
  get(id: string): Pick<ManagedWindow, 'getBounds' | 'setBounds'> | undefined
}

/** The height of a builder's header and bar, whose buttons a teacher needs during a class too. */
const BUILDER_BARS = 128

/** Where the strip begins: at the screen's edge, or below the bars of an open builder. */
export function stripTop(windows: Windows): number {
  return windows.get(WINDOW_ID.BUILDER) ? BUILDER_BARS : 0
}

/** For a builder that has just opened or closed. A strip that the teacher has put elsewhere stays there. */
export function followBuilder(windows: Windows): void {
  const strip = windows.get(WINDOW_ID.CONNECTION)
  if (strip && [0, BUILDER_BARS].includes(strip.getBounds().y)) strip.setBounds({ y: stripTop(windows) })
}
