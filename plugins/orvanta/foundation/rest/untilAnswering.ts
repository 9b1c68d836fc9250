import { isAnswering } from './isAnswering.ts'
import { showTrying } from './PageNotices.ts'

const PAUSE = 3000

/** Waits until the school can be reached, and says so if that isn't now. */
export async function untilAnswering(): Promise<void> {
  if (await isAnswering(PAUSE)) return
  const hide = showTrying()
  do await new Promise((resolve) => setTimeout(resolve, PAUSE))
  while (!(await isAnswering(PAUSE)))
  hide()
}
