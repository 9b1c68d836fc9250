import { useEffect, useState } from 'react'
import { offerUndo } from './offerUndo.ts'

/** Offers back what a component has deleted, for as long as it is there. `withdraw` ends that before. */
export function useUndoOffer() {
  const [offer] = useState(() => {
    let hide: (() => void) | undefined
    return {
      withdraw: () => hide?.(),
      undo: (text: string, onClick: () => void) => {
        hide = offerUndo(text, onClick)
      },
    }
  })
  useEffect(() => offer.withdraw, [offer])
  return offer
}
