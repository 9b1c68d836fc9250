import { AssessmentController as controller } from './AssessmentController.ts'
import { askEngine } from './AssessmentEngineService.ts'

const { bindAssessmentTokenToSession, pauseAssessment, resumeAssessment, stopAssessment } = controller

/** What a class session does with an assessment. */
export const AssessmentDeliveryService = {
  bindAssessmentTokenToSession,
  pauseAssessment,
  resumeAssessment,
  stopAssessment,

  /** `options` may hold `assessmentDeliveryOptions`; without them the stored settings hold. */
  startAssessment: async (assessmentId: string, sectionId?: string, assessmentSectionId?: string, options?: unknown) =>
    (await controller.startAssessment(assessmentId, sectionId, assessmentSectionId, Object(options))).data,

  getAssessmentResults: (assessmentToken: string) =>
    askEngine<{ students: { studentId: string; hasCompleted: boolean }[] }[]>('getAssessmentResults', {
      assessmentToken,
    }),
}
