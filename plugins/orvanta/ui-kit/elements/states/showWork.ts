import './showWork.css'
import { PageNotices } from '#foundation/rest/PageNotices.ts'

/** What is asked of the school so soon after a press follows from it. */
const SOON = 1000
/** From then on, people think that their press wasn't heard, and press again. */
const NOTICEABLE = 500
/** One answer leads to the next request, and the sign isn't to blink in between. */
const PAUSE = 100

/** Shows a thin line over the page while the school works at what a press has asked for. */
export function showWork(): void {
  const sign = document.createElement('div')
  sign.className = 'ov-work-sign'
  let lastPress = -Infinity
  let running = 0
  let timer: ReturnType<typeof setTimeout> | undefined

  const rest = () => {
    if (running > 0) return
    clearTimeout(timer)
    timer = undefined
    sign.remove()
  }
  const end = () => {
    running -= 1
    setTimeout(rest, PAUSE)
  }
  PageNotices.followWork = (work) => {
    if (!timer && performance.now() - lastPress > SOON) return
    running += 1
    timer ??= setTimeout(() => document.body.append(sign), NOTICEABLE)
    work.then(end, end)
  }
  const notePress = () => {
    lastPress = performance.now()
  }
  addEventListener('click', notePress, true)
  addEventListener('keydown', ({ key }) => key === 'Enter' && notePress(), true)
}
