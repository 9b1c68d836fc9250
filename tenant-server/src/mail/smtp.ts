import { createTransport } from 'nodemailer'
import { RefusedAddress, type SendMail } from './outbox.ts'

/** Somebody waits for the answer. */
const TIMES = { connectionTimeout: 10_000, greetingTimeout: 10_000, socketTimeout: 30_000 }

/** Hands each mail to the mail server at an "smtp:" or "smtps:" address, and fails when that doesn't take it. */
export function smtp(url: string, from: string): SendMail {
  const address = readAddress(url)
  for (const [name, time] of Object.entries(TIMES)) {
    if (!address.searchParams.has(name)) address.searchParams.set(name, String(time))
  }
  const transport = createTransport(address.href)
  return async ({ to, replyTo, attachments, subject, text, html }) => {
    const mail = {
      from,
      // As plain text, one address with a comma would be several.
      to: { name: '', address: to },
      replyTo: replyTo && { name: '', address: replyTo },
      attachments: attachments && [...attachments],
      subject,
      text,
      html,
    }
    await transport.sendMail(mail).catch((error: unknown) => {
      throw isAddressAtFault(error) ? new RefusedAddress(String(error)) : error
    })
  }
}

/** It may hold a password, so no error repeats it. */
function readAddress(url: string): URL {
  if (!/^smtps?:\/\//.test(url)) throw new Error('SMTP_URL must begin with smtp:// or smtps://')
  const address = URL.canParse(url) ? new URL(url) : undefined
  // A slash in the password would end the host's name, and the host would stand behind it.
  if (!address || /@/.test(address.pathname + address.search + address.hash)) {
    throw new Error(
      "SMTP_URL can't be read. In its user name and password write % as %25, # as %23, / as %2F, ? as %3F and @ as %40.",
    )
  }
  return address
}

/** The mail server took the sender and refused the receiver. */
function isAddressAtFault(error: unknown): boolean {
  const { code, command } = error as { code?: string; command?: string }
  return code === 'EENVELOPE' && command !== 'MAIL FROM'
}
