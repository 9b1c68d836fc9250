import { PERMISSION_CODES } from '#foundation/constants/PERMISSION_CODES.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import type { AssessmentSection } from '../model/AssessmentSection.ts'
import { AssessmentController } from './AssessmentController.ts'

/** The sections of a lesson's assessment, with the ids of their questions. A lesson opens without them too. */
export async function findLBASectionsByAssessmentId(assessmentId: string): Promise<AssessmentSection[]> {
  if (!UserStore.isStaff() || !UserStore.hasPermission(PERMISSION_CODES.ASSESSMENT_ACCESS)) return []
  try {
    return (await AssessmentController.findLBASectionsByAssessmentId(assessmentId)).data
  } catch (error) {
    ErrorLog.warn('findLBASectionsByAssessmentId', error)
    return []
  }
}
