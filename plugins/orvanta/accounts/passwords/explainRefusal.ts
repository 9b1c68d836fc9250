import { lang } from '#foundation/locale/lang.ts'
import { SecurityErrorTexts } from './SecurityErrorTexts.ts'

/** Why something was refused, for a form. Codes without dots would otherwise pass as texts that are ready. */
export function explainRefusal(refusal: unknown): string {
  const texts: Record<string, string> = lang.security.errorCodes
  const known = typeof refusal === 'string' && Object.hasOwn(texts, refusal) ? texts[refusal] : undefined
  return known ?? SecurityErrorTexts.getErrorTexts(refusal)
}
