import type { RouteProps } from '#foundation/routing/AppRoutes.tsx'
import { leavePage } from '#foundation/routing/leavePage.ts'
import { LearnerAssessment } from './LearnerAssessment.tsx'

const leave = () => leavePage()

/** The page on which a teacher tries an assessment as a student would. */
export default function AssessmentPreview({ params: [assessmentToken = ''] }: RouteProps) {
  return <LearnerAssessment assessmentToken={assessmentToken} onAssessmentFinish={leave} onExit={leave} />
}
