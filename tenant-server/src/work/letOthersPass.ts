import { ownTurn, passOnce } from './learnersTurn.ts'

/** Between two pieces of long work: answers whatever requests have come in meanwhile, and lets other learners go on before one. */
export async function letOthersPass(): Promise<void> {
  await passOnce()
  await ownTurn()
}
