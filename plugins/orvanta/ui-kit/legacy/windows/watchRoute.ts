/*
 * Compares the route taken from the address before and after each router change, so a change that
 * keeps the same route never reaches the listener.
 */
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { routeOf } from '#foundation/routing/routeOf.ts'

/** Reports each change of the page's route. */
export function watchRoute(onChange: () => void): () => void {
  let route = routeOf(location.hash)
  const handleChange = () => {
    const next = routeOf(location.hash)
    if (next === route) return
    route = next
    onChange()
  }
  AppRouter.subscribe('change', handleChange)
  return () => AppRouter.unsubscribe('change', handleChange)
}
