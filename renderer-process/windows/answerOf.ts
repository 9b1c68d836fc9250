import { host } from '../host.ts'

/** Nobody will answer any more. */
export class WindowClosed extends Error {}

/** Waits for what the page of that window tells by an event. Rejects at once when the window closes, or has closed, before. */
export function answerOf<Answer>(windowId: string, answer: Promise<Answer>): Promise<Answer> {
  return new Promise((resolve, reject) => {
    const giveUp = () => reject(new WindowClosed(`The window "${windowId}" has closed`))
    const window = host.windows.get(windowId)
    if (window) window.onClosed(giveUp)
    else giveUp()
    answer.then(resolve, reject)
  })
}
