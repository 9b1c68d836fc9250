import { refusal } from '../http/refusal.ts'
import type { Log } from '../Log.ts'
import type { Mail, SendMail } from './outbox.ts'

/** How routes send mail. */
export interface Mailer {
  /** Await it: a mail that wasn't taken fails with a refusal, which tells the user so. */
  send: (mail: Mail) => Promise<void>
  /** The server's address for links. A mail must not take it from the request, whose sender could name any other. */
  home: () => string
}

export function mailer(send: SendMail, home: () => string, log: Log): Mailer {
  return {
    home,
    send: async (mail) => {
      try {
        await send(mail)
      } catch (error) {
        log.add({ kind: 'fault', text: `A mail was not sent: ${error}` })
        throw refusal(409, 'error.mail.not.sent')
      }
    },
  }
}
