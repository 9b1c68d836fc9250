import type { ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { isSure } from './isSure.ts'

/** Asks before something is taken away for good. The focus begins on "Cancel". */
export function confirmRemoval(title: string, body: ReactNode, act = lang.elementModal.deleteLabel): Promise<boolean> {
  return isSure({ title, body, act, isFinal: true })
}
