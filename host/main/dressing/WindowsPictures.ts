/*
 * Takes pictures of the screen or of a single window and lists the windows worth offering. Both
 * kinds of picture go through `draw`, which sets up a bitmap in memory, lets a callback fill it,
 * reads the pixels out and frees everything again. The callback is the only difference: one copies
 * from the screen, the other has the window paint itself.
 */
import type { Rect } from '../../types.ts'
import { fromBlueFirst } from '../capture/pictures.ts'
import type { Picture, ScreenPictures } from './WindowDressing.ts'
import type { Handle, WindowsCalls } from './WindowsCalls.ts'

const copy = 0xcc0020
const withWhatTheCardDraws = 2
const moreLooks = -20
const toolWindow = 0x80
const cloaked = 14

/** Has Windows draw the screen, or one window with what others cover of it. */
export class WindowsPictures implements ScreenPictures {
  private readonly calls: WindowsCalls

  constructor(calls: WindowsCalls) {
    this.calls = calls
  }

  async screen(area: Rect = this.calls.screen()): Promise<Picture> {
    const [x, y] = [Math.round(area.x), Math.round(area.y)]
    const [width, height] = [Math.round(area.width), Math.round(area.height)]
    // `BitBlt` takes whole pixels, and the bitmap must have the same rounded size as the copy.
    return this.draw(width, height, (to, from) => this.calls.BitBlt(to, 0, 0, width, height, from, x, y, copy))
  }

  async windows(): Promise<Array<{ id: number; title: string }>> {
    const { calls } = this
    return calls
      .all()
      .filter((id) => calls.IsWindowVisible(id) && !this.isAside(id))
      .map((id) => ({ id, title: calls.titleOf(id) }))
      .filter(({ title }) => title !== '')
  }

  async window(id: Handle): Promise<Picture> {
    const place = this.calls.placeOf(id)
    if (!place) throw new Error('The window has closed')
    const { width, height } = place
    return this.draw(width, height, (to) => this.calls.PrintWindow(id, to, withWhatTheCardDraws))
  }

  /** Put away, no program's main window, or kept ready by Windows without being shown. */
  private isAside(id: Handle): boolean {
    const { calls } = this
    // Begins as zeros, so a window for which the call writes nothing doesn't count as cloaked.
    const answer = Buffer.alloc(4)
    calls.DwmGetWindowAttribute(id, cloaked, answer, answer.length)
    return (
      calls.IsIconic(id) !== 0 || (calls.GetWindowLongW(id, moreLooks) & toolWindow) !== 0 || answer.readInt32LE() !== 0
    )
  }

  private draw(width: number, height: number, draw: (to: Handle, screen: Handle) => number): Picture {
    const { calls } = this
    const screen = calls.GetDC(0)
    const canvas = calls.CreateCompatibleDC(screen)
    const bitmap = calls.CreateCompatibleBitmap(screen, width, height)
    const before = calls.SelectObject(canvas, bitmap)
    try {
      if (!draw(canvas, screen)) throw new Error('Windows gives no picture')
      const pixels = Buffer.alloc(width * height * 4)
      // `GetDIBits` wants a bitmap that is not selected into a context, so the former one goes
      // back first.
      calls.SelectObject(canvas, before)
      if (calls.GetDIBits(screen, bitmap, 0, height, pixels, formatOf(width, height), 0) === 0)
        throw new Error('Windows gives no pixels')
      return { width, height, pixels: fromBlueFirst(pixels, width * height) }
    } finally {
      // Needed where the drawing failed before the exchange above: a bitmap still selected can't
      // be deleted. After a success it changes nothing.
      calls.SelectObject(canvas, before)
      calls.DeleteObject(bitmap)
      calls.DeleteDC(canvas)
      calls.ReleaseDC(0, screen)
    }
  }
}

/** Four bytes a pixel, beginning with the uppermost row. */
function formatOf(width: number, height: number): Buffer {
  const format = Buffer.alloc(40)
  format.writeUInt32LE(format.length, 0)
  format.writeInt32LE(width, 4)
  // A negative height puts the uppermost row first; a positive one would give the picture upside
  // down.
  format.writeInt32LE(-height, 8)
  format.writeUInt16LE(1, 12)
  format.writeUInt16LE(32, 14)
  return format
}
