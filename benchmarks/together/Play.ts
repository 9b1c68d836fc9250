import type { Random } from '#foundation/utils/shuffleArray.ts'
import type { Device } from './Device.ts'
import type { School } from './School.ts'

/** One record that two devices have open at the same time. */
export interface Play {
  /** Something that the user of this device does next. */
  act(device: number): unknown
  /** Everybody is connected again: waits until the pages say that all is saved, and tells what is missing or doubled. */
  settle(): Promise<string[]>
}

/** Makes a new record of one kind, and opens it on both devices. */
export type Kind = (school: School, devices: readonly Device[], random: Random) => Promise<Play>

export async function until(isDone: () => boolean, what: string): Promise<void> {
  for (let turns = 0; !isDone(); turns++) {
    if (turns > 600) throw new Error(`It never came to this: ${what}`)
    await new Promise((resolve) => setTimeout(resolve, 50))
  }
}
