import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { leaveDialog } from '../legacy/layouts/promptedPanels.ts'

/**
 * On small screens, where one thing takes another's place: lets the browser's Back lead there again, but first out of a
 * dialog that is open. `uncover` tells whether there was still something to leave.
 */
export function offerWayBack(uncover: () => boolean): void {
  AppRouter.addStep(() => {
    if (!leaveDialog()) return uncover()
    offerWayBack(uncover)
    return true
  })
}
