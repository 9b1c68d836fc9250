import { onReconnect } from './onReconnect.ts'

/** Waits until the connection is back, but no longer than so many milliseconds, and tells whether it is. */
export function reconnectedWithin(patience: number): Promise<boolean> {
  return new Promise((resolve) => {
    const end = (isBack: boolean) => {
      forget()
      clearTimeout(timer)
      resolve(isBack)
    }
    const forget = onReconnect(() => end(true))
    const timer = setTimeout(end, patience, false)
  })
}
