import type { User } from '../auth/users.ts'
import type { Store } from '../store/Store.ts'
import { refusal } from './refusal.ts'

/**
 * What the school stores for one student in a day, so that none fills the disk on which everybody's work is saved: ten films
 * at their largest, as much again of all else, and a post or comment a minute from morning to evening.
 */
const MOST = { files: 1024 ** 3, all: 2 * 1024 ** 3, posts: 500 }

export const TOO_MUCH_SENT = 'error.too.much.sent'
const tooMuch = () => refusal(403, TOO_MUCH_SENT)

interface Spender {
  db: Store
  user: Pick<User, 'id' | 'type'> | null | undefined
  now: number
}

const days = new WeakMap<Store, { date: string; spent: Map<string, number> }>()

export function spendOnFiles(spender: Spender, bytes: number): void {
  spend(spender, 'files', bytes)
  spend(spender, 'all', bytes)
}

/** Asked where a short request of a student has the school write much, such as a copy. */
export function spendOnWork(spender: Spender, bytes: number): void {
  spend(spender, 'all', bytes)
}

/** For a post or a comment. Asked last, as what is refused for another reason doesn't count. */
export function spendMessage(spender: Spender): void {
  spend(spender, 'posts', 1)
}

/** The school's data for a request of so many bytes. A student who has used up the day can still read. */
export function storeFor(spender: Spender, bytes: number): Store {
  return take(spender, 'all', bytes) ? spender.db : spender.db.forReading(tooMuch)
}

function spend(spender: Spender, part: keyof typeof MOST, amount: number): void {
  if (!take(spender, part, amount)) throw tooMuch()
}

/** Tells whether anything was left: the last file may be a whole film. */
function take({ db, user, now }: Spender, part: keyof typeof MOST, amount: number): boolean {
  if (user?.type !== 'STUDENT') return true
  // Whoever is told to send the rest tomorrow may do so from the morning on.
  const date = new Date(now).toDateString()
  const known = days.get(db)
  const { spent } = known?.date === date ? known : { spent: new Map<string, number>() }
  days.set(db, { date, spent })
  const key = `${part} ${user.id}`
  const before = spent.get(key) ?? 0
  if (before >= MOST[part]) return false
  spent.set(key, before + amount)
  return true
}
