import type { DevToolsSession } from '../browser/DevTools.ts'

/** What the browser's own frame takes of a window, beside and above the page. */
export interface Frame {
  left: number
  top: number
  width: number
  height: number
}

/** Only the page tells how much of its window is its own. The lower edge of the frame is as thin as those at the sides. */
export async function frameAround(session: Pick<DevToolsSession, 'send'>): Promise<Frame> {
  const { result } = await session.send('Runtime.evaluate', {
    expression: '[outerWidth - innerWidth, outerHeight - innerHeight]',
    returnByValue: true,
  })
  const [width, height] = result.value as [number, number]
  return { left: width / 2, top: height - width / 2, width, height }
}
