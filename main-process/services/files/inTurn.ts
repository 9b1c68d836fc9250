import { resolve } from 'node:path'

const turns = new Map<string, Promise<unknown>>()

/** Works on one file follow each other in the order of the calls; those on different files don't wait. */
export function inTurn<Result>(path: string, work: () => Promise<Result>): Promise<Result> {
  const file = resolve(path)
  const turn = (turns.get(file) ?? Promise.resolve()).then(work, work)
  turns.set(file, turn)
  const leave = () => {
    if (turns.get(file) === turn) turns.delete(file)
  }
  turn.then(leave, leave)
  return turn
}

/** Resolves when no file is being written any more. */
export async function allTurnsEnded(): Promise<void> {
  while (turns.size > 0) await Promise.allSettled(turns.values())
}
