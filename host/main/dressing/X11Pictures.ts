import { fromBlueFirst } from '../capture/pictures.ts'
import type { Picture, ScreenPictures } from './WindowDressing.ts'
import { answer, type X11Connection } from './X11Connection.ts'

const allPlanes = 0xffffffff

/** Reads pictures from the X display. A covered window shows what covers it. */
export class X11Pictures implements ScreenPictures {
  private readonly x: X11Connection

  constructor(x: X11Connection) {
    this.x = x
  }

  screen(): Promise<Picture> {
    return this.read(this.x.root)
  }

  async windows(): Promise<Array<{ id: number; title: string }>> {
    const ids = await this.x.numbers(this.x.root, '_NET_CLIENT_LIST')
    const titles = await Promise.all(ids.map((id) => this.x.bytes(id, '_NET_WM_NAME').catch(() => Buffer.alloc(0))))
    return ids.map((id, index) => ({ id, title: titles[index]!.toString() }))
  }

  window(id: number): Promise<Picture> {
    return this.read(id)
  }

  private async read(drawable: number): Promise<Picture> {
    const { client } = this.x
    const { width, height } = await answer<{ width: number; height: number }>((reply) =>
      client.GetGeometry(drawable, reply),
    )
    const image = await answer<{ data: Buffer }>((reply) =>
      client.GetImage(2, drawable, 0, 0, width, height, allPlanes, reply),
    )
    return { width, height, pixels: fromBlueFirst(image.data, width * height) }
  }
}
