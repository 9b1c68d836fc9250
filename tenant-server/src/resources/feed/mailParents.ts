import { stat } from 'node:fs/promises'
import { find } from 'linkifyjs'
import { formatUserFullname } from '#foundation/users/userNames.ts'
import { plainText, toHtml } from '#question-types/rules/plainText.ts'
import { FEED_REFUSALS, MOST_MAILED_BYTES } from '../../../contract/feed.ts'
import { findEmail } from '../../auth/users.ts'
import { refusal } from '../../http/refusal.ts'
import type { Call } from '../../http/resource.ts'
import type { Asking } from '../classes/rights.ts'
import { findSchool } from '../configuration/school.ts'
import type { FileStore } from '../files/FileStore.ts'
import { findFile, type StoredFile } from '../files/records.ts'
import { scalePicture } from '../files/scalePicture.ts'
import type { Attachment, Recipient } from './records.ts'
import { writeLetter } from './writeLetter.ts'

/** In pixels: a family can still print it. */
const PHOTO = { longer: 2048 }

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
  const { db, files, user, settings } = call
  const parents = recipients.filter(({ type }) => type === 'PARENT')
  if (parents.length === 0) return []
  if (!settings.mail) throw refusal(409, FEED_REFUSALS.noMail)
  const letter = writeLetter([html, ...attachments.flatMap((link) => linkBelow(html, link))].join(''))
  const chosen = attachments.flatMap(({ fileId, url }) => (fileId && !url && findFile(db, fileId)) || [])
  if (!letter.text && chosen.length === 0) throw refusal(400, FEED_REFUSALS.nothingForParent).at('content')
  const sent = await Promise.all(chosen.map((file) => shrinkPhoto(files, file)))
  const bytes = sent.reduce((sum, { size }) => sum + size, 0)
  if (bytes > MOST_MAILED_BYTES) throw refusal(400, FEED_REFUSALS.tooLargeForParent).at('attachments')
  const enclosed = sent.map((file) => ({ filename: file.name, contentType: file.type, path: files.pathOf(file) }))
  const letters = findFamilies(call, parents).map(({ email, name, children, classes }) => ({
    ...letter,
    name,
    to: email,
    subject: `${children}: ${[formatUserFullname(user), classes, findSchool(db).name].join(', ')}`.replace(/\s+/g, ' '),
    replyTo: findEmail(db, user.id),
    attachments: enclosed,
  }))
  settings.mail.claim(
    call,
    letters.map(({ to }) => to),
  )
  const missed = await settings.mail.sendAll(letters)
  return letters.filter(({ to }) => missed.includes(to)).map(({ name }) => name)
}

/** Each address once, with those of its children who are meant and the classes in which the sender teaches them. */
function findFamilies({ db, user }: Asking, parents: readonly Recipient[]) {
  const rows = db.all<{ email: string; name: string; children: string; classes: string }>(
    `SELECT parent.email, min(name) AS name, json_group_array(DISTINCT first_name ORDER BY first_name) AS children,
       json_group_array(DISTINCT title ORDER BY title) AS classes
     FROM parent JOIN account ON account.id = student_id JOIN class_student ON class_student.account_id = student_id
       JOIN class_teacher USING (class_id) JOIN class ON class.id = class_id
     WHERE parent.id IN (SELECT value FROM json_each(?)) AND class_teacher.account_id = ? GROUP BY parent.email`,
    JSON.stringify(parents.map(({ id }) => id)),
    user.id,
  )
  const list = (names: string) => (JSON.parse(names) as string[]).join(', ')
  return rows.map((row) => ({ ...row, children: list(row.children), classes: list(row.classes) }))
}

/** As rich text. A web address that was typed is in the text already. */
function linkBelow(html: string, { title, url }: Attachment): string[] {
  const typed = find(plainText(html), 'url', { defaultProtocol: 'https' }).map(({ href }) => href.replace(/\/$/, ''))
  return url && !typed.includes(url.replace(/\/$/, '')) ? [`<p><a href="${toHtml(url)}">${toHtml(title)}</a></p>`] : []
}

/** As phones take them, three photos would be too much for a mail, and they tell where they were taken. */
async function shrinkPhoto(files: FileStore, file: StoredFile): Promise<StoredFile> {
  if (file.type !== 'image/jpeg') return file
  const small = await files.variant(file, 'MAILED', () => scalePicture(files.pathOf(file), PHOTO, 'jpeg'))
  return small ? { ...file, ...small, size: (await stat(files.pathOf(small))).size } : file
}
