import { AppRouter } from './AppRouter.ts'

/** Goes back, or to the route that is named where the page was the first. */
export function leavePage(otherwise = ''): void {
  if (AppRouter.hasHistory) AppRouter.leave()
  else AppRouter.replace(otherwise)
}

/** Leaves for a route. Whoever came from there goes back: twice in the history, that page couldn't be left by one step. */
export function returnTo(path: string): void {
  if (`/${AppRouter.getHistoryEntry(-1)}` === path) AppRouter.leave()
  else AppRouter.replace(path)
}
