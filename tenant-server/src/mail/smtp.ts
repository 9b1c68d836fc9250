import { createTransport } from 'nodemailer'
import { RefusedAddress, type SendMail } from './outbox.ts'

/** Somebody waits for the answer. */
const TIMES = { connectionTimeout: 10_000, greetingTimeout: 10_000, socketTimeout: 30_000 }

/** Hands each mail to the mail server at an "smtp:" or "smtps:" address, and fails when that doesn't take it. */
export function smtp(url: string, from: string): SendMail {
  // The address may hold a password, so no error repeats it.
  if (!/^smtps?:/.test(url) || !URL.canParse(url)) throw new Error('SMTP_URL must begin with smtp:// or smtps://')
  const address = new URL(url)
  for (const [name, time] of Object.entries(TIMES)) {
    if (!address.searchParams.has(name)) address.searchParams.set(name, String(time))
  }
  const transport = createTransport(address.href)
  return async ({ to, replyTo, attachments, subject, text }) => {
    const mail = {
      from,
      // As plain text, one address with a comma would be several.
      to: { name: '', address: to },
      replyTo: replyTo && { name: '', address: replyTo },
      attachments: attachments && [...attachments],
      subject,
      text,
    }
    await transport.sendMail(mail).catch((error: unknown) => {
      throw isAddressAtFault(error) ? new RefusedAddress(String(error)) : error
    })
  }
}

/** The mail server took the sender and refused the receiver. */
function isAddressAtFault(error: unknown): boolean {
  const { code, command } = error as { code?: string; command?: string }
  return code === 'EENVELOPE' && command !== 'MAIL FROM'
}
