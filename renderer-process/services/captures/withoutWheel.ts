import { WheelWindow } from '#common/shell/wheel/WheelWindow.ts'
import { ConnectionWindow } from '../../windows/connections/ConnectionWindow.ts'

/** Until then the screen is drawn anew where the windows were. */
const redrawMs = 300

/** Hides the shell's floating windows for the time of the work, and brings back those that were seen. */
export async function withoutWheel<Result>(work: () => Promise<Result>): Promise<Result> {
  const isConnectionSeen = ConnectionWindow.isVisible()
  WheelWindow.hide()
  if (isConnectionSeen) ConnectionWindow.hide()
  try {
    await redraw()
    return await work()
  } finally {
    WheelWindow.show()
    if (isConnectionSeen) ConnectionWindow.show()
  }
}

export function redraw(): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, redrawMs))
}
