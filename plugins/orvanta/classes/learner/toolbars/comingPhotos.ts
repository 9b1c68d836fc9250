import { action, observable } from 'mobx'

const count = observable.box(0)
const change = action((by: number) => count.set(count.get() + by))

/** A learner's photos that are still being uploaded. An answer waits for them. */
export const comingPhotos = {
  get isComing(): boolean {
    return count.get() > 0
  },

  async note<Result>(upload: Promise<Result>): Promise<Result> {
    change(1)
    return upload.finally(() => change(-1))
  },
}
