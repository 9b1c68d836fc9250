import { randomUUID } from 'node:crypto'
import { mkdirSync, renameSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

export interface Mail {
  to: string
  subject: string
  text: string
  /** The same for programs that show HTML. */
  html?: string
  /** Who gets the answers, where that isn't the school. */
  replyTo?: string
  attachments?: readonly { filename: string; contentType: string; path: string }[]
}

/** Has taken the mail once it returns, or once its promise is kept. */
export type SendMail = (mail: Mail) => unknown

/** The mail server has nothing against the mail, but doesn't know or want its receiver. */
export class RefusedAddress extends Error {}

/** Lays each mail as a file into a folder, for developers and for the demo. It reaches nobody. */
export function outbox(folder: string): SendMail {
  return ({ to, subject, text, replyTo, attachments = [] }) => {
    mkdirSync(folder, { recursive: true, mode: 0o700 })
    const time = new Date().toISOString().replaceAll(':', '-')
    const file = join(folder, `${time} ${randomUUID()}.txt`)
    const head = [
      `To: ${to}`,
      ...(replyTo ? [`Reply-To: ${replyTo}`] : []),
      `Subject: ${subject}`,
      ...attachments.map(({ filename }) => `Attachment: ${filename}`),
    ]
    writeFileSync(`${file}.part`, `${head.join('\n')}\n\n${text}\n`, { mode: 0o600 })
    renameSync(`${file}.part`, file)
  }
}
