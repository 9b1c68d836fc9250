import { stat } from 'node:fs/promises'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { formatUserFullname } from '#foundation/users/userNames.ts'
import { onOneLine } from '#question-types/rules/formulas/onOneLine.ts'
import { plainText } from '#question-types/rules/plainText.ts'
import texts from '#strings/en-US/class.json'
import { translateInto } from '#strings/loadLocaleBundles.ts'
import { FEED_REFUSALS, MOST_MAILED_BYTES } from '../../../contract/feed.ts'
import { findEmail } from '../../auth/users.ts'
import { languageOf } from '../../http/languageOf.ts'
import { refusal } from '../../http/refusal.ts'
import type { Call } from '../../http/resource.ts'
import type { Asking } from '../classes/rights.ts'
import type { FileStore } from '../files/FileStore.ts'
import { findFile, type StoredFile } from '../files/records.ts'
import { scalePicture } from '../files/scalePicture.ts'
import type { Attachment, Recipient } from './records.ts'

/** In pixels: a family can still print it. */
const PHOTO = { width: 2048, height: 2048 }

type Content = { html: string; attachments: readonly Attachment[] }

/**
 * Parents have no account: they get a post's words, links and files by mail, each address once. Gives the names of
 * those whom no mail has reached.
 */
export async function mailParents(
  call: Call & Asking,
  recipients: readonly Recipient[],
  { html, attachments }: Content,
): Promise<string[]> {
  const { db, files, user, settings, headers } = call
  const parents = recipients.filter(({ type }) => type === 'PARENT')
  if (parents.length === 0) return []
  if (!settings.mail) throw refusal(409, FEED_REFUSALS.noMail)
  const links = attachments.filter(({ url }) => url).map(({ title, url }) => `${title}\n${url}`)
  const pieces = withAddresses(html).split(/<\/(?:p|li|div|h\d)>|<br\s*\/?>/i)
  const paragraphs = [...pieces.map(onOneLine), ...links].filter(Boolean)
  const chosen = attachments.flatMap(({ fileId, url }) => (fileId && !url && findFile(db, fileId)) || [])
  if (paragraphs.length === 0 && chosen.length === 0) throw refusal(400, FEED_REFUSALS.nothingForParent).at('content')
  const sent = fitsMail(chosen) ? chosen : await Promise.all(chosen.map((file) => shrinkPhoto(files, file)))
  if (!fitsMail(sent)) throw refusal(400, FEED_REFUSALS.tooLargeForParent).at('attachments')
  const words = await translateInto(languageOf(headers), { subject: texts.parentMail.postSubject })
  const letter = {
    subject: stringFormat(words.subject, formatUserFullname(user)).replace(/\s+/g, ' '),
    text: paragraphs.join('\n\n'),
    replyTo: findEmail(db, user.id),
    attachments: sent.map((file) => ({ filename: file.name, contentType: file.type, path: files.pathOf(file) })),
  }
  const addresses = db.all<{ email: string; name: string }>(
    'SELECT email, min(name) AS name FROM parent WHERE id IN (SELECT value FROM json_each(?)) GROUP BY email',
    JSON.stringify(parents.map(({ id }) => id)),
  )
  settings.mail.claim(
    call,
    addresses.map(({ email }) => email),
  )
  const missed = await settings.mail.sendAll(addresses.map(({ email: to }) => ({ ...letter, to })))
  return addresses.filter(({ email }) => missed.includes(email)).map(({ name }) => name)
}

const fitsMail = (files: readonly StoredFile[]) =>
  files.reduce((bytes, { size }) => bytes + size, 0) <= MOST_MAILED_BYTES

/** Three photos as phones take them would already be too much. */
async function shrinkPhoto(files: FileStore, file: StoredFile): Promise<StoredFile> {
  if (file.type !== 'image/jpeg') return file
  const small = await files.variant(file, 'MAILED', () => scalePicture(files.pathOf(file), PHOTO, 'jpeg'))
  return small ? { ...file, ...small, size: (await stat(files.pathOf(small))).size } : file
}

/** A mail shows only the words. Where these are a link, its address follows them. */
function withAddresses(html: string): string {
  return html.replace(
    /<a\b[^<>]*\bhref="(?:mailto:)?([^"]+)"[^<>]*>(.*?)<\/a>/gis,
    (_, address: string, words: string) => (plainText(words) === plainText(address) ? words : `${words} (${address})`),
  )
}
