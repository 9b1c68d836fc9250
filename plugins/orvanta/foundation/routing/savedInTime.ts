/** In milliseconds. On a lost connection a save goes on for more than a minute. */
const PATIENCE = 3000

/** Whether a save has worked before its user, who wants to leave, would think that nothing happens. It goes on all the same. */
export function savedInTime(saving: Promise<boolean>): Promise<boolean> {
  return Promise.race([saving, new Promise<boolean>((resolve) => setTimeout(resolve, PATIENCE, false))])
}
