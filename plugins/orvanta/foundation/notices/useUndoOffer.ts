import { useEffect, useState } from 'react'
import { lang } from '../locale/lang.ts'
import { showNotice } from './showNotice.ts'

/** A teacher reads it, and looks where the thing has gone. */
const PATIENCE = 8000

/**
 * Gives a function that says what has gone and brings it back on a press. Only the latest is offered, for as long as the
 * component is there; `withdraw` ends it before.
 */
export function useUndoOffer() {
  const [offer] = useState(() => {
    let hide: (() => void) | undefined
    const withdraw = () => hide?.()
    return {
      withdraw,
      undo(text: string, onClick: () => void) {
        withdraw()
        hide = showNotice({ text, timeout: PATIENCE, action: { text: lang.core.undo, onClick } })
      },
    }
  })
  useEffect(() => offer.withdraw, [offer])
  return offer
}
