import { lang } from '#foundation/locale/lang.ts'
import { SecurityErrorTexts } from './SecurityErrorTexts.ts'

const KEY_WITHOUT_TEXT = /\b(error|security|core)(\.\w+)+ ?/g

/** Why something was refused, for a form. Codes without dots would otherwise pass as texts that are ready. */
export function explainRefusal(refusal: unknown): string {
  const texts: Record<string, string> = lang.security.errorCodes
  // Without a network a request fails with the browser's own words.
  const code = refusal instanceof TypeError ? 'GATEWAY_TIMEOUT' : refusal
  const known = typeof code === 'string' && Object.hasOwn(texts, code) ? texts[code] : undefined
  const told = known ?? SecurityErrorTexts.getErrorTexts(refusal).replace(KEY_WITHOUT_TEXT, '').trim()
  return told || lang.security.errorCodes.default
}
