import { playedInDelivery } from '../assessmentEngine/rights.ts'
import { attachedToAssignment, givenWithAssignment, heldInResponse } from '../assignments/rights.ts'
import { attachedToPost } from '../feed/rights.ts'
import { heldByLesson } from '../learningActivities/rights.ts'
import { offeredAsProduct } from '../marketplace/rights.ts'
import { askedInPoll } from '../polls/rights.ts'
import { presentedNow } from '../sessions/rights.ts'
import { shownInSession } from '../sessions/shownToLearners.ts'
import { offeredAsWidget } from '../widgets/records.ts'
import type { Grant } from './core/Rights.ts'

/**
 * The grounds on which an entry opens to somebody who doesn't hold it: an assignment, a post, a session, a product.
 * A function, because the grants import the core in turn.
 */
export const grants = (): readonly Grant[] => [
  offeredAsWidget,
  offeredAsProduct,
  shownInSession,
  presentedNow,
  askedInPoll,
  playedInDelivery,
  attachedToPost,
  givenWithAssignment,
  heldInResponse,
  attachedToAssignment,
  heldByLesson,
]
