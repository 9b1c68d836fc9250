import { setTimeout as wait } from 'node:timers/promises'
import type { XComposite } from 'x11'
import type { Rect, Size } from '../../types.ts'
import { sharedPart } from '../../windowRules.ts'
import { fromBlueFirst } from '../capture/pictures.ts'
import type { Picture, ScreenPictures } from './WindowDressing.ts'
import { answer, type X11Connection } from './X11Connection.ts'

const allPlanes = 0xffffffff
/** Programs draw anew what was covered. */
const redrawMs = 300
/** Whoever looks at the windows takes one of them soon. */
const wholeMs = 60_000

/** Reads pictures from the X display. */
export class X11Pictures implements ScreenPictures {
  private readonly x: X11Connection
  private wholeWindows: Promise<void> | undefined

  constructor(x: X11Connection) {
    this.x = x
  }

  screen(area?: Rect): Promise<Picture> {
    return this.read(this.x.root, area)
  }

  async windows(): Promise<Array<{ id: number; title: string }>> {
    const ids = await this.x.numbers(this.x.root, '_NET_CLIENT_LIST')
    const windows = await Promise.all(
      ids.map(async (id) => ({
        id,
        title: await this.titleOf(id).catch(() => ''),
        isDesktops: await this.isDesktops(id).catch(() => false),
      })),
    )
    return windows.filter(({ isDesktops }) => !isDesktops).map(({ id, title }) => ({ id, title }))
  }

  async window(id: number): Promise<Picture> {
    this.wholeWindows ??= this.keepWhole()
    await this.wholeWindows
    return this.read(id)
  }

  /** Whether the window is the desktop itself or one of its bars. */
  private async isDesktops(id: number): Promise<boolean> {
    const types = await this.x.numbers(id, '_NET_WM_WINDOW_TYPE')
    return (
      types.includes(this.x.atom('_NET_WM_WINDOW_TYPE_DESKTOP')) ||
      types.includes(this.x.atom('_NET_WM_WINDOW_TYPE_DOCK'))
    )
  }

  /** Old programs give their title only in the old way. */
  private async titleOf(id: number): Promise<string> {
    const title = await this.x.bytes(id, '_NET_WM_NAME')
    return title.length > 0 ? title.toString() : (await this.x.bytes(id, 'WM_NAME')).toString('latin1')
  }

  /**
   * The display keeps nothing of what lies beneath other windows or beside the screen, unless somebody asks it to draw
   * each window by itself, as desktops with shadows do anyway.
   */
  private async keepWhole(): Promise<void> {
    const { client, root } = this.x
    try {
      const composite = await answer<XComposite>((reply) => client.require('composite', reply))
      const { Automatic } = composite.Redirect
      composite.RedirectSubwindows(root, Automatic)
      setTimeout(() => {
        composite.UnredirectSubwindows(root, Automatic)
        this.wholeWindows = undefined
      }, wholeMs).unref()
      await wait(redrawMs)
    } catch (error) {
      console.warn('X11Pictures -> keepWhole: covered windows will show what covers them', error)
    }
  }

  private async read(drawable: number, area?: Rect): Promise<Picture> {
    const { client } = this.x
    const size = await answer<Size>((reply) => client.GetGeometry(drawable, reply))
    const whole = { x: 0, y: 0, width: size.width, height: size.height }
    const { x, y, width, height } = sharedPart(area ?? whole, whole)
    const image = await answer<{ data: Buffer }>((reply) =>
      client.GetImage(2, drawable, x, y, width, height, allPlanes, reply),
    )
    return { width, height, pixels: fromBlueFirst(image.data, width * height) }
  }
}
