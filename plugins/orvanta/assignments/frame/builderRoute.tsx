import { type ComponentType, useState } from 'react'
import type { RouteProps } from '#foundation/routing/AppRoutes.tsx'
import { LegacyPage } from '#frame/LegacyPage.tsx'

/** The route of a `BuilderPage`, which `load` fetches. Another address gets another page, but for that of a first save. */
export function builderRoute(load: () => Promise<unknown>): ComponentType<RouteProps> {
  // biome-ignore lint/correctness/noComponentHookFactories: called once for each route
  return function BuilderRoute(route) {
    const params = route.params.filter((segment) => !segment.includes('='))
    const address = params.join('/')
    const [shown, setShown] = useState({ address, key: address })
    if (shown.address !== address)
      setShown({ address, key: history.state?.savedFrom === shown.address ? shown.key : address })
    return <LegacyPage key={shown.key} load={load} config={{ params }} />
  }
}
