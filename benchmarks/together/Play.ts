import { generateHouseId } from '#foundation/users/houseIds.ts'
import type { Random } from '#foundation/utils/shuffleArray.ts'
import { findUserByLogin } from '#tenant-server/src/auth/users.ts'
import type { Actor } from '#tenant-server/src/resources/drive/core/Entry.ts'
import type { Store } from '#tenant-server/src/store/Store.ts'
import type { StorySchool } from '../../scenarios/support/StorySchool.ts'
import type { Device } from './Device.ts'

/** One record that two devices have open at the same time. */
export interface Play {
  /** What is on its way moves by acts here, so that there is nothing to wait for between them. */
  isQuick?: boolean
  /** Something that the user of this device does next. */
  act(device: number): unknown
  /** Everybody is connected again: waits until the pages say that all is saved, and tells what is missing or doubled. */
  settle(): Promise<string[]>
}

/** Makes a new record of one kind, and opens it on both devices. */
export type Kind = (school: StorySchool, devices: readonly Device[], random: Random) => Promise<Play>

export const idOf = (db: Store, login: string): string =>
  db.one<{ id: string }>('SELECT id FROM account WHERE login = ?', login)!.id

export function actorOf({ db }: StorySchool, login: string): Actor {
  return { db, now: Date.now(), user: findUserByLogin(db, login)!, newId: generateHouseId }
}

export async function until(isDone: () => boolean, what: string): Promise<void> {
  for (let turns = 0; !isDone(); turns++) {
    if (turns > 600) throw new Error(`It never came to this: ${what}`)
    await new Promise((resolve) => setTimeout(resolve, 50))
  }
}
