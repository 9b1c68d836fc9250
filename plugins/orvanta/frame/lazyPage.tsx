import type { ComponentType } from 'react'
import type { RouteProps } from '#foundation/routing/AppRoutes.tsx'
import { BundlePage } from '#foundation/routing/BundlePage.tsx'
import { MainPage } from './MainPage.tsx'

/** A page whose code is fetched when it is first shown: the default export of what `load` fetches. */
export function lazyPage<Props extends object = RouteProps>(
  load: () => Promise<{ default: ComponentType<Props> }>,
  toProps: (route: RouteProps) => NoInfer<Props> = (route) => route as Props,
): ComponentType<RouteProps> {
  // biome-ignore lint/correctness/noComponentHookFactories: called once for each route
  return function LazyPage(route) {
    return <BundlePage load={load} props={toProps(route)} />
  }
}

/** The same, below the main header. A page that shows no heading of the first level gets the given one for screen readers. */
export function framed(Page: ComponentType<RouteProps>, heading?: string): ComponentType<RouteProps> {
  return function FramedPage(route) {
    return (
      <MainPage heading={heading}>
        <Page {...route} />
      </MainPage>
    )
  }
}
