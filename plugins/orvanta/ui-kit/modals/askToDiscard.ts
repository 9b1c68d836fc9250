import { lang } from '#foundation/locale/lang.ts'
import { ask, noOrYes } from './ask.tsx'

/** Tells whether what hasn't been saved may be dropped. */
export async function askToDiscard(): Promise<boolean> {
  const { title, message, yesBtn, noBtn } = lang.core.confirmation
  const answers = noOrYes(noBtn, yesBtn, 'caution')
  return (await ask({ title, body: message, answers, defaultAnswer: 'no' }).answer) === 'yes'
}
