import { Tries } from '../auth/Tries.ts'
import type { User } from '../auth/users.ts'
import { requireRoom } from '../http/KeptAnswers.ts'
import { refusal } from '../http/refusal.ts'
import type { Log } from '../Log.ts'
import type { Store } from '../store/Store.ts'
import { type Mail, RefusedAddress, type SendMail } from './outbox.ts'

/** How routes send mail. */
export interface Mailer {
  /** Await it: a mail that wasn't taken fails with a refusal, which tells the user so. */
  send: (mail: Mail) => Promise<void>
  /**
   * Sends to several, each of whom counts for itself, and tells `onSent` of each mail that was taken. Gives the
   * addresses that got none; it fails only when the mail server takes nothing at all.
   */
  sendAll: <One extends Mail>(mails: readonly One[], onSent?: (mail: One) => void) => Promise<string[]>
  /**
   * Call it before the first mail to addresses that a user has chosen, and outside a transaction. It refuses what only a
   * flood would need, and what the school has no room to note.
   */
  claim: (sender: { db: Store; user: User; now: number }, addresses: readonly string[]) => void
  /** Counts a mail that anybody can ask for. False: its receiver has had so many today that only a script asks for more. */
  countAsked: (receiver: string, now: number) => boolean
  /** The server's address for links. A mail must not take it from the request, whose sender could name any other. */
  home: () => string
}

/** Of one user in a day, with whatever feature: all parents of a teacher's classes, and news for them. */
const MOST_MAILS = { all: 2000, toOneAddress: 20 }
/** In a day. It is more than strangers get for somebody whose password stays: they would keep its owner out. */
const MOST_ASKED = 80

export function mailer(send: SendMail, home: () => string, log: Log): Mailer {
  const mails = new Tries(86_400_000)
  const note = (error: unknown) => log.add({ kind: 'fault', text: `A mail was not sent: ${error}` })
  return {
    home,
    claim: ({ db, user, now }, addresses) => {
      // Whoever is told to send more tomorrow may do so from the morning on.
      const all = `from ${user.id} on ${new Date(now).toDateString()}`
      const names = addresses.map((address) => `${all} to ${address.toLowerCase()}`)
      const isFlood =
        mails.countOf(all, now) + names.length > MOST_MAILS.all ||
        names.some((name) => mails.countOf(name, now) >= MOST_MAILS.toOneAddress)
      if (isFlood) throw refusal(403, 'error.too.many.mails')
      requireRoom({ db, now })
      for (const name of names) for (const counted of [all, name]) mails.add(counted, now)
    },
    countAsked: (receiver, now) => mails.begin(`asked for ${receiver}`, MOST_ASKED, now),
    send: async (mail) => {
      try {
        await send(mail)
      } catch (error) {
        note(error)
        throw refusal(409, 'error.mail.not.sent')
      }
    },
    sendAll: async (mails, onSent) => {
      const missed: string[] = []
      for (const [index, mail] of mails.entries()) {
        try {
          await send(mail)
        } catch (error) {
          note(error)
          if (error instanceof RefusedAddress) {
            missed.push(mail.to)
            continue
          }
          // The others would wait for a server that is gone.
          if (index === missed.length) throw refusal(409, 'error.mail.not.sent')
          return [...missed, ...mails.slice(index).map(({ to }) => to)]
        }
        onSent?.(mail)
      }
      return missed
    },
  }
}
