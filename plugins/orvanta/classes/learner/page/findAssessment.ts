import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import type { UserAssessmentState } from '#tenant-server/contract/sessions.ts'
import { learnerViews, type RunningAssessment } from '../learnerViews.ts'
import { LearnerSessionManager } from '../session/LearnerSessionManager.ts'

export interface FoundAssessment {
  /** The one that the learner has to work on. */
  assessment?: RunningAssessment
  isPaused?: boolean
  /** One runs in which the learner has no place. */
  mustEnrol?: boolean
}

/** What the session's assessment means for this learner. One who comes after its start is enrolled first. */
export async function findAssessment(known: UserAssessmentState): Promise<FoundAssessment> {
  const state = lacksPlace(known) ? await enrol(known.assessmentToken!) : known
  const { assessmentToken, assessmentTokenStatus, studentAssessmentToken, studentAssessmentTokenStatus: own } = state
  const isOpen = assessmentTokenStatus !== 'ENDED' && (own === 'STARTED' || own === 'CREATED')
  if (!assessmentToken || !isOpen) return { mustEnrol: lacksPlace(state) }
  const sourceSystem = CONSTANTS.COLLAB.SOURCE.ORVANTA
  return {
    assessment: { assessmentToken, studentAssessmentToken, isResumed: own === 'STARTED', sourceSystem },
    isPaused: assessmentTokenStatus === 'PAUSED',
  }
}

function lacksPlace({ assessmentToken, assessmentTokenStatus, studentAssessmentTokenStatus }: UserAssessmentState) {
  return Boolean(assessmentToken) && assessmentTokenStatus === 'STARTED' && !studentAssessmentTokenStatus
}

async function enrol(assessmentToken: string): Promise<UserAssessmentState> {
  const learner = LearnerSessionManager
  if (!learner.userToken) throw 'Empty user token'
  await (await learnerViews.loadEngine()).joinAssessment({ assessmentToken })
  return (await learner.getSessionState()).userAssessmentStateDTO
}
