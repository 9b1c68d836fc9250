import { useSyncExternalStore } from 'react'
import { AppRouter } from './AppRouter.ts'

/** The current route for the component router, which so shares one history with the older screens. */
export function useRoute(): [path: string, navigate: (path: string, options?: { replace?: boolean }) => void] {
  return [useSyncExternalStore(subscribe, readPath), navigate]
}

useRoute.hrefs = (path: string) => `#!${path}`

/** What stands after a "?" belongs to the page. */
const readPath = () => `/${AppRouter.route.replace(/\?.*/s, '')}`

function subscribe(notify: () => void): () => void {
  AppRouter.subscribe('change', notify)
  return () => AppRouter.unsubscribe('change', notify)
}

function navigate(path: string, { replace = false } = {}): void {
  if (replace) AppRouter.replace(path)
  else AppRouter.navigate(path)
}
