import type { ComponentType, ReactElement } from 'react'
import { AuthRoute, type AuthRouteProps } from './AuthRoute.tsx'
import { PublicRoute } from './PublicRoute.tsx'

export interface RouteOptions extends Pick<AuthRouteProps, 'documentTitle' | 'config'> {
  /** Only signed-in users see the page. */
  auth?: boolean
  /** Longer paths, whose further segments are the page's parameters, belong to other routes. */
  exact?: boolean
}

/** What a page component gets from its route. */
export interface RouteProps {
  config?: object
  /** The segments of the path after the first. */
  params: string[]
  /** On public routes only. */
  location?: RouteLocation
}

export interface RouteLocation {
  pathname: string
}

/** The page component, whether the route is enabled, and its options. */
export type RouteDescription = readonly [
  component: ComponentType<RouteProps>,
  enabled?: boolean,
  options?: RouteOptions,
]
export type RouteEntry = readonly [path: string, description: RouteDescription]

/** The route elements of a list; of several enabled entries for a path, the first counts. */
export function AppRoutes(routes: Iterable<RouteEntry>): ReactElement[] {
  const elements = new Map<string, ReactElement>()
  for (const [path, [component, enabled = true, { auth = false, exact, ...options } = {}]] of routes) {
    if (!enabled || elements.has(path)) continue
    const Route = auth ? AuthRoute : PublicRoute
    elements.set(path, <Route key={path} path={path} nest={!exact} component={component} {...options} />)
  }
  return [...elements.values()]
}
