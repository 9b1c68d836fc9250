import { AppRouter } from '#foundation/routing/AppRouter.ts'

/** Reports each change of the page's route. The `key=value` segments beside it hold only what is selected there. */
export function watchRoute(onChange: () => void): () => void {
  let route = currentRoute()
  const handleChange = () => {
    const next = currentRoute()
    if (next === route) return
    route = next
    onChange()
  }
  AppRouter.subscribe('change', handleChange)
  return () => AppRouter.unsubscribe('change', handleChange)
}

const currentRoute = () =>
  location.hash
    .split('/')
    .filter((segment) => segment && !segment.includes('='))
    .join('/')
