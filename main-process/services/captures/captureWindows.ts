import type { CropRect } from '#common/shell/messages.ts'
import { shellPageUrl } from '#common/shell/shellPageUrl.ts'
import { wheelDisplay } from '#common/shell/windowUtils.ts'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import type { CaptureSource } from '#host/main/types.ts'
import type { Shell } from '../../shell.ts'

/** Nothing when the teacher has given up. */
export interface CaptureChoice {
  crop?: CropRect
  source?: CaptureSource
}

/** Windows over the whole display in which the teacher chooses what to capture. */
export interface CaptureWindows {
  /** Has the teacher choose on a picture of the screen, and gives that too. */
  ask(id: 'area' | 'snapshot'): Promise<CaptureChoice & { dataUrl: string }>
  /** The picture on which the calling window lies. */
  background(): Promise<string>
  /** What was chosen in the calling window, which closes. */
  answer(choice: CaptureChoice): Promise<void>
}

/** The windows lie on a still picture of the desktop: what is chosen is what was seen. */
export function openCaptureWindow({ windows }: Pick<Shell, 'windows'>, takeScreen: () => Promise<string>) {
  const asked = new Map<string, { dataUrl: string; answer(choice: CaptureChoice): void }>()
  return (caller: string): CaptureWindows => ({
    async ask(id) {
      const dataUrl = await takeScreen()
      const { promise, resolve } = withResolvers<CaptureChoice>()
      asked.set(id, { dataUrl, answer: resolve })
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
      // Whoever closes the window otherwise gives up too.
      window.onClosed(() => resolve({}))
      const choice = await promise
      asked.delete(id)
      window.close()
      return { ...choice, dataUrl }
    },
    background: async () => asked.get(caller)?.dataUrl ?? '',
    answer: async (choice) => asked.get(caller)?.answer(choice),
  })
}
