import { lang } from '#foundation/locale/lang.ts'
import { isSure } from './isSure.ts'

/** Tells whether what hasn't been saved may be dropped. */
export function askToDiscard(): Promise<boolean> {
  const { title, message: body, yesBtn: act, noBtn: stay } = lang.core.confirmation
  return isSure({ title, body, act, stay, isFinal: true })
}
