import { shellPageUrl } from '#common/shell/shellPageUrl.ts'
import { wheelDisplay } from '#common/shell/windowUtils.ts'
import type { Shell } from '../../shell.ts'

export type CaptureWindowId = 'area' | 'snapshot'

const answers = { area: 'area-capture-answer', snapshot: 'source-choice-answer' } as const

/** Windows over the whole display in which the teacher chooses what to capture. */
export interface CaptureWindows {
  /** Takes a picture of the screen, opens the window over it and gives the picture. */
  openWindow(id: CaptureWindowId): Promise<string>
  /** The picture on which the calling window lies. */
  background(): Promise<string>
}

/** The windows lie on a still picture of the desktop: what is chosen is what was seen. */
export function openCaptureWindow({ windows }: Pick<Shell, 'windows'>, takeScreen: () => Promise<string>) {
  const backgrounds = new Map<string, string>()
  return (caller: string): CaptureWindows => ({
    async openWindow(id) {
      const picture = await takeScreen()
      backgrounds.set(id, picture)
      const { bounds } = wheelDisplay(windows)
      const window = await windows.open(id, shellPageUrl(`${id}Window`), {
        ...bounds,
        // The browser leaves out the lowest line of a window that is just as large as the screen.
        height: bounds.height + 1,
        kind: 'shell',
        frame: false,
        alwaysOnTop: true,
        skipTaskbar: true,
        // Its page shows it when the picture is drawn.
        hidden: true,
      })
      let isAnswered = false
      windows.events.once(answers[id], () => {
        isAnswered = true
      })
      window.onClosed(() => {
        backgrounds.delete(id)
        // Whoever closes the window otherwise gives up too.
        if (!isAnswered) windows.events.emit(answers[id], {})
      })
      return picture
    },
    background: async () => backgrounds.get(caller) ?? '',
  })
}
