/*
 * Mails a link to a list of addresses and reports those that no mail reached. For a drive entry,
 * the addresses are first split into staff and strangers; the staff go on to the general mailer
 * with a callback that invites a recipient to the entry. Without such a callback the same mailer
 * sends a link that needs no sign-in.
 */
import { z } from 'zod'
import { isEmailAddress, MOST_RECIPIENTS } from '#drive/details/emailAddresses.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { formatUserFullname } from '#foundation/users/userNames.ts'
import drive from '#strings/en-US/drive.json'
import { translateInto } from '#strings/loadLocaleBundles.ts'
import { WEB_ROOT } from '../../../contract/paths.ts'
import { findEmail } from '../../auth/users.ts'
import { languageOf } from '../../http/languageOf.ts'
import type { Read } from '../../http/readFields.ts'
import { refusal } from '../../http/refusal.ts'
import type { Call } from '../../http/resource.ts'
import type { Actor, Entry } from './core/Entry.ts'
import { invite, isOfStaff } from './invitations.ts'

export const SHARE_FIELDS = {
  emailIds: z.array(z.string().max(254).refine(isEmailAddress)).min(1).max(MOST_RECIPIENTS),
  comment: z.string().max(2000).default(''),
  shouldSendToSelf: z.boolean().optional(),
}

type Share = Read<typeof SHARE_FIELDS>

interface ShareResult {
  /** The addresses that no mail has reached. */
  unreached: string[]
  /** Those to which none was sent, as nobody there could open the link. */
  strangers?: string[]
}

interface Link {
  name: string
  route: string
  /** For a link that needs a sign-in: lets a recipient in. */
  admit?: (recipient: string) => void
}

/** Mails a link to an entry to the staff among the recipients, whom it lets in. The link needs their sign-in. */
export async function shareByMail(call: Call & Actor, entry: Entry, share: Share): Promise<ShareResult> {
  const emailIds = share.emailIds.filter((address) => isOfStaff(call.db, address))
  const strangers = share.emailIds.filter((address) => !emailIds.includes(address))
  // Returns before the mailer is called, so a list of strangers alone gets this answer even where
  // mail isn't set up.
  if (emailIds.length === 0) return { unreached: [], strangers }
  const admit = (recipient: string) => invite(call.db, entry, recipient)
  const link = { name: entry.name, route: `drive/itemId=${entry.id}`, admit }
  // The filtered list replaces the one in share, which keeps strangers from getting a letter.
  return { ...(await mailLink(call, link, { ...share, emailIds })), strangers }
}

export async function mailLink(call: Call & Actor, { name, route, admit }: Link, share: Share): Promise<ShareResult> {
  const { db, user, settings, headers } = call
  const { mail } = settings
  if (!mail) throw refusal(409, 'error.mail.not.available')
  const language = languageOf(headers)
  const texts = await translateInto(language, drive.details.share.mail)
  // Runs of white space, line breaks included, become one space, so a name with a line break in it
  // still gives a subject of one line.
  const subject = stringFormat(texts.subject, formatUserFullname(user), name).replace(/\s+/g, ' ')
  const text = [share.comment, `${mail.home()}${WEB_ROOT}#!/${route}`, ...(admit ? [texts.signIn] : [])].join('\n\n')
  const own = findEmail(db, user.id)
  // The Set drops equal addresses: a sender who lists their own and also asks for a copy gets one
  // letter, not two.
  const recipients = [...new Set([...share.emailIds, ...(share.shouldSendToSelf && own ? [own] : [])])]
  mail.claim(call, recipients)
  const letters = recipients.map((to) => ({ to, subject, text, replyTo: own }))
  return { unreached: await mail.sendAll(letters, ({ to }) => admit?.(to)) }
}
