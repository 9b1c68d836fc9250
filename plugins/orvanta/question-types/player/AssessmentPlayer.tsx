import { joinRoute } from '#classes/learner/learnerRoutes.ts'
import { LearnerSessionManager } from '#classes/learner/session/LearnerSessionManager.ts'
import type { RouteProps } from '#foundation/routing/AppRoutes.tsx'
import { leavePage } from '#foundation/routing/leavePage.ts'
import { Redirect } from '#foundation/routing/Redirect.tsx'
import { UserStore } from '#foundation/users/UserStore.ts'
import { LearnerAssessment } from './LearnerAssessment.tsx'

/** The page on which a student takes the delivery that its address names. A stranger has to join first. */
export default function AssessmentPlayer({ params: [assessmentToken = ''] }: RouteProps) {
  const { userToken } = LearnerSessionManager
  if (!UserStore.userId() && !userToken) return <Redirect to={joinRoute()} />
  const leave = () => leavePage(UserStore.userId() ? '' : joinRoute())
  return <LearnerAssessment {...{ assessmentToken, userToken }} onAssessmentFinish={leave} onExit={leave} />
}
