import type { Rect } from '../../types.ts'
import type { X11Connection } from './X11Connection.ts'

const inputKind = 2
const includeInferiors = 1
const copyFromParent = 0

/** A part of the screen as it was a moment ago, over everything, so that nobody sees what goes on beneath. */
export class StillPicture {
  private readonly x: X11Connection
  private readonly window: number

  /** The area counts in pixels of the screen. */
  constructor(x: X11Connection, { x: left, y: top, width, height }: Rect) {
    this.x = x
    const { client, root } = x
    const [picture, pen] = [client.AllocID(), client.AllocID()]
    this.window = client.AllocID()
    client.CreatePixmap(picture, root, x.depth, width, height)
    client.CreateGC(pen, root, { subwindowMode: includeInferiors })
    client.CopyArea(root, picture, pen, left, top, 0, 0, width, height)
    client.CreateWindow(
      this.window,
      root,
      left,
      top,
      width,
      height,
      0,
      copyFromParent,
      copyFromParent,
      copyFromParent,
      {
        backgroundPixmap: picture,
        overrideRedirect: 1,
      },
    )
    // Presses go through to what lies beneath.
    x.shape.Rectangles(0, inputKind, this.window, 0, 0, [])
    client.MapWindow(this.window)
    client.FreeGC(pen)
    client.FreePixmap(picture)
  }

  remove(): void {
    this.x.client.DestroyWindow(this.window)
  }
}
