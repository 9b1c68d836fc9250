/*
 * Exports, deletes, renames and reads a delivered assessment, which its token identifies in each
 * call. The export only returns an address for the caller to open, while the others post at once.
 */
import { Environment } from '#foundation/rest/Environment.ts'
import { post } from '#foundation/rest/post.ts'

/** What the class page reads of a delivered assessment. */
export interface AssessmentOverview {
  description?: string
  /**
   * Sections, titles, activities and instructions may each be missing, so readers have to allow
   * for that at both levels.
   */
  assessmentSections?: { id: string; title?: string; activities?: { id: string; instructions?: string }[] }[]
}

export const DeliveredAssessmentService = {
  exportAssessment: (token: string) =>
    Environment.normalizeUrl(`/assessmentEngine/exportAssessmentSummaryForSection?assessmentToken=${token}`),
  deleteAssessmentTracker: (assessmentToken: string) =>
    post('/assessmentEngine/deleteDeliveredAssessment', { assessmentToken }),
  renameAssessmentTracker: (assessmentToken: string, assessmentTrackerTitle: string) =>
    post('/assessmentEngine/updateAssessmentTrackerTitle', { assessmentToken, assessmentTrackerTitle }),
  getAssessmentDetails: (assessmentToken: string) =>
    post<AssessmentOverview>('/assessmentEngine/viewAssessmentOverviewFullyLoaded', { assessmentToken }),
}
