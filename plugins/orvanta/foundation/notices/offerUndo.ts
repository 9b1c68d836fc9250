import { lang } from '../locale/lang.ts'
import { showNotice } from './showNotice.ts'

/** A teacher reads it, and looks where the thing has gone. */
const PATIENCE = 8000

let withdraw: (() => void) | undefined

/** Says what has gone, and brings it back on a press. Only the latest is offered, until the answer is called. */
export function offerUndo(text: string, onClick: () => void): () => void {
  withdraw?.()
  withdraw = showNotice({ text, timeout: PATIENCE, action: { text: lang.core.undo, onClick } })
  return withdraw
}
