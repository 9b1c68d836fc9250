import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { formatUserFullname } from '#foundation/users/userNames.ts'
import { plainText } from '#question-types/rules/plainText.ts'
import texts from '#strings/en-US/class.json'
import { translateInto } from '#strings/loadLocaleBundles.ts'
import { FEED_REFUSALS } from '../../../contract/feed.ts'
import { languageOf } from '../../http/languageOf.ts'
import { refusal } from '../../http/refusal.ts'
import type { Call } from '../../http/resource.ts'
import type { Asking } from '../classes/rights.ts'
import type { Recipient } from './records.ts'

/** Parents have no account: they get a post's words by mail, each address once. */
export async function mailParents(call: Call & Asking, recipients: readonly Recipient[], html: string): Promise<void> {
  const { db, user, settings, headers } = call
  const parents = recipients.filter(({ type }) => type === 'PARENT')
  if (parents.length === 0) return
  if (!settings.mail) throw refusal(409, FEED_REFUSALS.noMail)
  const paragraphs = html
    .split(/<\/(?:p|li|div|h\d)>|<br\s*\/?>/i)
    .map(plainText)
    .filter(Boolean)
  if (paragraphs.length === 0) throw refusal(400, FEED_REFUSALS.noWordsForParent).at('content')
  const words = await translateInto(languageOf(headers), { subject: texts.parentMail.postSubject })
  const subject = stringFormat(words.subject, formatUserFullname(user)).replace(/\s+/g, ' ')
  const addresses = db.all<{ email: string }>(
    'SELECT DISTINCT email FROM parent WHERE id IN (SELECT value FROM json_each(?))',
    JSON.stringify(parents.map(({ id }) => id)),
  )
  settings.mail.claim(
    call,
    addresses.map(({ email }) => email),
  )
  for (const { email } of addresses) await settings.mail.send({ to: email, subject, text: paragraphs.join('\n\n') })
}
