import { action, observable, when } from 'mobx'

const count = observable.box(0)
const askFirst = (event: Event) => event.preventDefault()
const change = action((by: number) => {
  count.set(count.get() + by)
  if (count.get() > 0) addEventListener('beforeunload', askFirst)
  else removeEventListener('beforeunload', askFirst)
})

/**
 * Edits that are still being made ready, such as a picture that is being stored. Whoever leaves the lesson meanwhile has made
 * them all the same, and a learner's answer waits for them.
 */
export const comingEdits = {
  get isComing(): boolean {
    return count.get() > 0
  },

  /** The work ends with the edit itself. */
  async note<Result>(work: Promise<Result>): Promise<Result> {
    change(1)
    return work.finally(() => change(-1))
  },

  /** Goes on once none is coming, and at once if none is. */
  afterwards(goOn: () => void): void {
    when(() => count.get() === 0, goOn)
  },
}
