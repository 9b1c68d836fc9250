import { type LaterSave, MESSAGE_KEYS } from '#tenant-server/contract/paths.ts'
import type { Reply } from './repeatRequest.ts'

/** What the school has got since a page loaded it. */
export const LaterSaves = {
  /** Asks the user whether theirs may take the place of that save. The page gives it. */
  askToReplace: undefined as ((later: LaterSave) => Promise<boolean>) | undefined,
  /** So many of these questions wait for an answer. */
  asked: 0,
}

const keepers = new Set<() => void>()

/** For what outlasts a reload: it goes with its user, or for that save once they want it. Gives back what ends this. */
export function onGivenUp(forget: () => void): () => void {
  keepers.add(forget)
  return () => void keepers.delete(forget)
}

export function giveUpKept(): void {
  for (const forget of keepers) forget()
}

/** Where the school refuses to undo somebody's save: that save, once the user wants it replaced. */
export async function agreedReplacement({ status, text }: Reply): Promise<string | undefined> {
  if (status !== 409 || !text.includes(MESSAGE_KEYS.savedMeanwhile)) return undefined
  const { data: later }: { data: LaterSave } = JSON.parse(text)
  LaterSaves.asked += 1
  try {
    return (await LaterSaves.askToReplace?.(later)) ? String(later.lastUpdatedOn) : undefined
  } finally {
    LaterSaves.asked -= 1
  }
}
