import { randomUUID } from 'node:crypto'
import { mkdirSync, renameSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

export interface Mail {
  to: string
  subject: string
  text: string
}

/** Has taken the mail once it returns, or once its promise is kept. */
export type SendMail = (mail: Mail) => unknown

/** Lays each mail as a file into a folder, from which an administrator or a mail program delivers it. */
export function outbox(folder: string): SendMail {
  return ({ to, subject, text }) => {
    mkdirSync(folder, { recursive: true, mode: 0o700 })
    const time = new Date().toISOString().replaceAll(':', '-')
    const file = join(folder, `${time} ${randomUUID()}.txt`)
    writeFileSync(`${file}.part`, `To: ${to}\nSubject: ${subject}\n\n${text}\n`, { mode: 0o600 })
    renameSync(`${file}.part`, file)
  }
}
