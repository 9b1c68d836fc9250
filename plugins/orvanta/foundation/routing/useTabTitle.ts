import { useLayoutEffect } from 'react'

/** Names the browser's tab after a route, before its page may do so more closely. */
export function useTabTitle(documentTitle = ''): void {
  useLayoutEffect(() => {
    document.title = documentTitle ? `Orvanta - ${documentTitle}` : 'Orvanta'
  }, [documentTitle])
}
