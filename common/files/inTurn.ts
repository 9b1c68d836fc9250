import { resolve } from 'node:path'
import { Turns } from '#host/Turns.ts'

const turns = new Turns()

/** Works on one file follow each other in the order of the calls; those on different files don't wait. */
export function inTurn<Result>(path: string, work: () => Promise<Result>): Promise<Result> {
  return turns.take(work, resolve(path))
}

/** Resolves when no file is being written any more. */
export const allTurnsEnded = (): Promise<void> => turns.allEnded()
