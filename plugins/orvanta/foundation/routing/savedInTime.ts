import { LaterSaves } from '../rest/laterSaves.ts'

/** In milliseconds. On a lost connection a save goes on for more than a minute. */
const PATIENCE = 3000
const CHECK_PAUSE = 500

/** Whether a save has worked before its user, who wants to leave, would think that nothing happens. It goes on all the same. */
export function savedInTime(saving: Promise<boolean>): Promise<boolean> {
  return Promise.race([saving, losePatience()])
}

/** While the save asks which version to keep, its user knows what it waits for: another question would cover that one. */
async function losePatience(): Promise<false> {
  for (let left = PATIENCE; left > 0; left -= CHECK_PAUSE) {
    await new Promise((resolve) => setTimeout(resolve, CHECK_PAUSE))
    if (LaterSaves.asked > 0) left = PATIENCE + CHECK_PAUSE
  }
  return false
}
