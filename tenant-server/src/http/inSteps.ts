import { workingFor } from '../work/workingFor.ts'
import { type CommonWork, Left, workTogether } from '../work/workTogether.ts'
import { type FileAnswer, redirectTo } from './FileAnswer.ts'

/**
 * Milliseconds until a browser is sent on. It goes twenty times, in which any document has its pages, and a slow computer has
 * drawn a class's photos. Each has only six connections to the school, so those of a reader who waits for more documents than
 * four soon let other requests pass.
 */
const [STEP, SHORT_STEP] = [15_000, 4000]
const MOST_WAITING = 4
/** For so long, what has taken more than a step isn't made again, whether it has failed or not. */
const KEPT = 60_000
/** A browser that was sent on is back by then, or has left. */
const ON_ITS_WAY = 10_000

interface Making extends CommonWork<Promise<unknown>> {
  isLate: boolean
}

const running = new Map<string, Making>()
/** How many requests of each person wait. */
const waiting = new Map<string, number>()

/**
 * For what a page waits for and may take minutes to make, such as the pages of a document. Meanwhile the browser is sent to the
 * same address, and so waits on without holding up all else that its pages ask or save. The `key` tells what is being made.
 */
export async function inSteps<Result>(
  key: string,
  query: object,
  make: () => Promise<Result>,
): Promise<Result | FileAnswer> {
  const person = workingFor.getStore()
  // Teachers don't wait for what learners have asked for.
  const name = `${key} ${person?.isStaff}`
  const making = running.get(name) ?? begin(name, make)
  const leave = making.join()
  const count = countWaiting(person?.name, 1)
  let timer: NodeJS.Timeout | undefined
  const next = new Promise<FileAnswer>((resolve) => {
    let isSentOn = false
    const sendOn = () => resolve(redirectTo(`?${new URLSearchParams(JSON.parse(JSON.stringify(query)))}`))
    const sendOnLate = () => {
      isSentOn = making.isLate = true
      sendOn()
    }
    timer = setTimeout(sendOnLate, count > MOST_WAITING ? SHORT_STEP : STEP)
    person?.onEnd?.(() => {
      if (isSentOn) return void setTimeout(leave, ON_ITS_WAY).unref()
      leave()
      // Nobody hears it, but what its reader asks for next may wait for this answer.
      sendOn()
    })
  })
  return Promise.race([making.result as Promise<Result>, next]).finally(() => {
    clearTimeout(timer)
    countWaiting(person?.name, -1)
  })
}

/** Strangers have no name, and nobody knows which of them share a browser. */
function countWaiting(person: string | undefined, change: number): number {
  if (!person) return 0
  const count = (waiting.get(person) ?? 0) + change
  if (count > 0) waiting.set(person, count)
  else waiting.delete(person)
  return count
}

function begin(name: string, make: () => Promise<unknown>): Making {
  const making: Making = { ...workTogether(make), isLate: false }
  running.set(name, making)
  const forget = () => void running.delete(name)
  const end = (outcome: unknown) =>
    void (making.isLate && !(outcome instanceof Left) ? setTimeout(forget, KEPT).unref() : forget())
  making.result.then(end, end)
  return making
}
