import type { ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { ask, noOrYes } from './ask.tsx'

/** Asks before something is taken away for good. The focus begins on "Cancel". */
export async function confirmRemoval(
  title: string,
  body: ReactNode,
  act = lang.elementModal.deleteLabel,
): Promise<boolean> {
  const answers = noOrYes(lang.elementModal.cancelLabel, act, 'caution')
  return (await ask({ title, body, answers, defaultAnswer: 'no' }).answer) === 'yes'
}
