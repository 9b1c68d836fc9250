import { action, observable } from 'mobx'

const count = observable.box(0)
const change = action((by: number) => count.set(count.get() + by))

/** Photos that are still being stored before they are put on their card. A learner's answer waits for them. */
export const comingPhotos = {
  get isComing(): boolean {
    return count.get() > 0
  },

  async note<Result>(upload: Promise<Result>): Promise<Result> {
    change(1)
    return upload.finally(() => change(-1))
  },
}
