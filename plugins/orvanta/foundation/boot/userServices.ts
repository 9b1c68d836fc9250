/** What works beside the pages of a signed-in user, in one piece of code. */
export { BoardService } from '../board/BoardService.ts'
export { ClickTracking } from '../services/ClickTracking.ts'
export { BackspaceGuard } from './BackspaceGuard.ts'
export { GhostMouseMoveFilter } from './GhostMouseMoveFilter.ts'
