import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'

/** Why the server has refused a file or left something of it out, and where: a row's number or an item's name. */
export interface Reason {
  key: string
  at?: string | number
}

export function reasonText({ key, at }: Reason): string {
  const texts: Record<string, string> = { ...lang.security.errorCodes, ...lang.drive.uploader.reasons }
  return stringFormat(texts[key] ?? lang.security.errorCodes.default, at)
}
