import { useEffect, useEffectEvent } from 'react'
import { AppRouter } from './AppRouter.ts'

/** While something lies over the page, lets the browser's Back close that in place of leaving the page. */
export function useCover(isOpen: boolean, onClose: () => unknown): void {
  const close = useEffectEvent(onClose)
  useEffect(() => (isOpen ? AppRouter.addCover(() => close()) : undefined), [isOpen])
}
