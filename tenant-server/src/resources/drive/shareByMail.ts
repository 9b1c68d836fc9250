import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import drive from '#strings/en-US/drive.json'
import { translateInto } from '#strings/loadLocaleBundles.ts'
import { WEB_ROOT } from '../../../contract/paths.ts'
import { languageOf } from '../../http/languageOf.ts'
import { refusal } from '../../http/refusal.ts'
import type { Call } from '../../http/resource.ts'
import type { Actor, Entry } from './core/Entry.ts'
import { invite } from './invitations.ts'

interface Share {
  emailIds: string[]
  comment: string
  shouldSendToSelf?: boolean
}

const SHARES_PER_SENDER = 10

/** Mails a link to an entry. The link needs a sign-in, and opens it to the staff among the recipients. */
export async function shareByMail(call: Call & Actor, entry: Entry, share: Share): Promise<void> {
  const { db, user, now, tries, settings, headers } = call
  const { mail } = settings
  if (!mail) throw refusal(409, 'error.mail.not.available')
  if (!tries.begin(`shares by mail from ${user.id}`, SHARES_PER_SENDER, now)) throw refusal(403, 'error.too.many.tries')
  const language = languageOf(headers)
  const texts = await translateInto(language ?? 'en-US', drive.details.share.mail)
  const subject = stringFormat(texts.subject, `${user.firstName} ${user.lastName}`, entry.name).replace(/\s+/g, ' ')
  const text = `${share.comment}\n\n${mail.home()}${WEB_ROOT}#!/drive/itemId=${entry.id}\n\n${texts.signIn}`
  const own = db.one<{ email: string | null }>('SELECT email FROM account WHERE id = ?', user.id)?.email
  for (const to of new Set([...share.emailIds, ...(share.shouldSendToSelf && own ? [own] : [])])) {
    await mail.send({ to, subject, text })
    invite(db, entry, to)
  }
}
