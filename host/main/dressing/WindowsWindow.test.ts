/*
 * Checks that a window lands at the right pixels when two displays differ in density, and that
 * only later moves are reported. A fake of the Windows calls keeps the window's place in `shown`,
 * which `SetWindowPos` writes and `placeOf` reads. Each case dresses the wheel, waits for its
 * place, then moves it by hand.
 */
import { expect, test, vi } from 'vitest'
import { createScreen } from '../../createScreen.ts'
import { withCorners } from '../../pixels.ts'
import type { Display, Rect } from '../../types.ts'
import type { WindowsCalls } from './WindowsCalls.ts'
import { WindowsWindow } from './WindowsWindow.ts'

const at = (x: number, y: number, width: number, height: number): Rect => ({ x, y, width, height })
const display = (id: string, scaleFactor: number, bounds: Rect): Display => ({
  id,
  bounds,
  workArea: bounds,
  scaleFactor,
})
/**
 * 1280 by 720 at density 1.5 makes 1920 by 1080 pixels, the same as the board, so size alone can't
 * tell which is which.
 */
const laptop = (x: number, y = 0) => display('laptop', 1.5, at(x, y, 1280, 720))
const board = (x: number) => display('board', 1, at(x, 0, 1920, 1080))

/** Both have as many pixels. The last two are the wheel's place as the browser counts, and in pixels. */
test.each<[string, Display[], Rect[], Rect, Rect]>([
  [
    'on the board beside the laptop',
    [laptop(0), board(1280)],
    [at(0, 0, 1920, 1080), at(1920, 0, 1920, 1080)],
    at(1380, 50, 90, 90),
    at(2020, 50, 90, 90),
  ],
  [
    'on the laptop beside the board',
    [board(0), laptop(1920, 360)],
    [at(1920, 540, 1920, 1080), at(0, 0, 1920, 1080)],
    at(2020, 410, 90, 90),
    at(2070, 615, 135, 135),
  ],
  [
    'on the laptop to the left of the board',
    [board(0), laptop(-1280)],
    [at(-1920, 0, 1920, 1080), at(0, 0, 1920, 1080)],
    at(-1180, 50, 90, 90),
    at(-1770, 75, 135, 135),
  ],
])(
  'with displays of two densities the wheel has its place and size %s',
  async (_, displays, inPixels, place, pixels) => {
    // In the second case the wheel is 100 right of and 50 below the laptop's corner. Times 1.5
    // that is 150 and 75, hence 1920 + 150 = 2070 and 540 + 75 = 615.
    const known = withCorners(displays, inPixels)
    let shown = at(0, 0, 500, 500)
    let hasCome = false
    const calls = {
      GetWindowLongW: () => 0,
      SetWindowLongW: () => 0,
      SetWindowRgn: () => 1,
      GetWindowRgnBox: () => 1,
      ExtCreateRegion: () => 1,
      IsIconic: () => 0,
      placeOf: () => shown,
      SetWindowPos(_id: number, _after: number, x: number, y: number, width: number, height: number, flags: number) {
        // Calls that keep the size carry a rectangle of zeros, which must not overwrite `shown`.
        if (flags & 1) return 1
        // The browser answers to the new density.
        shown = hasCome ? at(x, y, width, height) : at(x, y, width * 2, height * 2)
        hasCome = true
        return 1
      },
    } as Partial<WindowsCalls> as WindowsCalls
    const session = { send: async () => ({ result: { value: [0, 0] } }), tell() {} } as never
    const wheel = new WindowsWindow(
      calls,
      1,
      session,
      createScreen(() => known),
      () => 0,
    )
    const moves: Rect[] = []
    wheel.onMoved((bounds) => moves.push(bounds))

    const look = { frame: false, alwaysOnTop: true, skipTaskbar: true, focusable: true, shape: null }
    wheel.dress(look, place, true)
    // `dress` returns before the frame is measured, and `look` does nothing until then.
    await vi.waitFor(() => expect(shown).toEqual(pixels))
    wheel.look()
    expect(moves).toEqual([])
    shown = { ...pixels, y: pixels.y + 30 }
    wheel.look()
    // 30 pixels down are 20 in the browser's count on the laptop, 30 on the board.
    expect(moves).toEqual([{ ...place, y: place.y + 30 / (pixels.width / 90) }])
  },
)
