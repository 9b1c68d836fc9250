import { AppRouter } from './AppRouter.ts'

/** Goes back, or to the route that is named where the page was the first. */
export function leavePage(otherwise = ''): void {
  if (AppRouter.hasHistory) AppRouter.back()
  else AppRouter.replace(otherwise)
}
