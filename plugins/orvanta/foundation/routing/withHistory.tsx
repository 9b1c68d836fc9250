import type { ComponentType } from 'react'
import { AppRouter } from './AppRouter.ts'

/** The page's history, as newer pages use it. */
export interface PageHistory {
  readonly location: { pathname: string; state?: unknown }
  push(path: string): void
  /** The page stays, under the address that its first save has given it. */
  replace(path: string): void
  goBack(): void
}

const pageHistory: PageHistory = {
  get location() {
    return { pathname: `/${AppRouter.route}`, state: window.history.state }
  },
  push: (path) => AppRouter.navigate(path),
  replace: (path) => AppRouter.replace(path, true, { savedFrom: '' }),
  goBack: () => AppRouter.back(),
}

/** Hands a component the page's history as `history`. */
export function withHistory<Props extends object>(Page: ComponentType<Props & { history: PageHistory }>) {
  return function WithHistory(props: Props) {
    return <Page {...props} history={pageHistory} />
  }
}
