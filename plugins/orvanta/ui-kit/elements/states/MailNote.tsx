import { lang } from '#foundation/locale/lang.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'

/** Stands in every form that sends mails, and says where they don't arrive. */
export function MailNote() {
  return AppConfig.keepsMails() && <p className="alert p-icon-info-circle">{lang.core.mail.kept}</p>
}
