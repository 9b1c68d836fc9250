import { AppRouter } from './AppRouter.ts'

const routeOf = (hash: string) =>
  hash
    .split('/')
    .filter((segment) => segment && !segment.includes('='))
    .join('/')

/**
 * Holds back a change of the route, and the closing of the tab, while there is something to lose. Gives back the
 * function that ends it.
 */
export function guardLeaving(isDirty: () => boolean, mayLeave: () => Promise<boolean>): () => void {
  const watch = new AbortController()
  const { signal } = watch
  let here = { hash: location.hash, state: history.state }
  const takesBack = () => {
    if (!isDirty() || routeOf(location.hash) === routeOf(here.hash)) {
      here = { hash: location.hash, state: history.state }
      return false
    }
    // A move can't be refused, only hidden from the router and taken back.
    history.pushState(here.state, '', here.hash)
    void mayLeave().then((isAllowed) => isAllowed && history.back())
    return true
  }
  // A listener of its own would come too late: the window calls even capturing ones in the order of their adding.
  AppRouter.guards.add(takesBack)
  window.addEventListener('beforeunload', (event) => isDirty() && event.preventDefault(), { signal })
  return () => {
    AppRouter.guards.delete(takesBack)
    watch.abort()
  }
}
