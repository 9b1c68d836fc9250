import type { Lesson } from '#lesson/model/Lesson.ts'
import type { Assessment, AssessmentProperties } from '../model/Assessment.ts'
import type {
  ActivityOrdering,
  AssessmentSection,
  SectionOrdering,
  SectionProperties,
} from '../model/AssessmentSection.ts'
import type { Question } from '../model/Question.ts'
import { type Answer, config, sendRequest, shellService } from './sendRequest.ts'

export interface PropertyChange {
  id: string
  property: string
  value: unknown
}

/** A new assessment has no id, and names its folder or its lesson. */
export interface AssessmentToSave extends AssessmentProperties {
  id?: string | null
  /** A second save with the same one makes no second assessment. */
  draftId?: string
  parentCategoryObjectId?: string
  lessonId?: string
}

export interface StartedAssessment {
  assessmentToken: string
  /** Seconds; 0 is no limit. */
  remainingTime?: number
}

type Id = { id: string }

const engine = <Data>(operation: string, body: object) => sendRequest<Data>(`assessmentEngine/${operation}`, body)

/** Assessments with their sections and questions, and the calls that deliver one. */
export const AssessmentController = {
  /** A file is named by its container folder. */
  async fullyLoadedAssessment(id: string): Answer<Assessment> {
    if (!config.isLocalApp) return sendRequest('assessment/fullyLoaded', { id })
    return { data: (await shellService().getFullyLoadedAssessment(id)) as Assessment }
  },

  async fullyLoadedActivity(assessmentId: string, id: string): Answer<Question> {
    if (!config.isLocalApp) return sendRequest('assessment/fullyLoadedActivity', { assessmentId, id })
    return { data: (await shellService().getFullyLoadedActivity(assessmentId, id)) as Question }
  },

  /** Of an assessment or of a bank. */
  fullyLoadedQuestion: (id: string) => sendRequest<Question>('activity/fullyLoaded', { id }),

  findLBASectionsByAssessmentId: (id: string) =>
    sendRequest<AssessmentSection[]>('assessment/findLBASectionsByAssessmentId', { id }),

  getLessonById: (id: string) => sendRequest<Lesson>('lesson/findById', { id }),

  saveAssessmentProperties: (assessment: AssessmentToSave) =>
    sendRequest<Omit<Assessment, 'assessmentSections'>>('assessment/saveProperties', assessment),

  saveAssessmentProperty: (change: PropertyChange & { title?: string }) =>
    sendRequest('assessment/saveProperty', change),

  saveSectionProperties: (section: SectionProperties) =>
    sendRequest<SectionProperties & Id>('assessmentSection/saveProperties', section),

  saveSectionProperty: (change: PropertyChange) =>
    sendRequest<SectionProperties & Id>('assessmentSection/saveProperty', change),

  /** It takes the question without its temporary ids. */
  saveActivity: (question: object) => sendRequest<Question>('activity/save', question),

  cloneSection: ({ id }: Id) => sendRequest<AssessmentSection>('assessmentSection/clone', { id }),
  cloneQuestion: ({ id }: Id) => sendRequest<Question>('activity/clone', { id }),
  /** Refused where somebody has written in it since, as are the next one and that of a passage. */
  deleteSection: ({ id, activities }: Pick<AssessmentSection, 'id' | 'activities'>) => {
    const seen = activities.map(({ id, lastUpdatedOn }) => ({ id, lastUpdatedOn }))
    return sendRequest('assessmentSection/delete', { id, activities: seen })
  },
  deleteQuestion: ({ id, lastUpdatedOn }: Pick<Question, 'id' | 'lastUpdatedOn'>) =>
    sendRequest('activity/delete', { id, lastUpdatedOn }),

  updateSectionOrdering: (order: SectionOrdering[]) => sendRequest('assessmentSection/updateSectionOrdering', order),
  updateActivityOrdering: (order: ActivityOrdering[]) => sendRequest('activity/updateActivityOrdering', order),

  pasteQuestionProperties: (paste: { originalId: string; updateIds: string[] }) =>
    sendRequest<Question[]>('activity/pasteQuestionProperties', paste),

  /** `sectionId` is the class; without `assessmentSectionId` the whole assessment is delivered. */
  startAssessment: (
    assessmentId: string,
    sectionId?: string | null,
    assessmentSectionId?: string | null,
    options?: { assessmentDeliveryOptions?: object },
  ) => engine<StartedAssessment>('startAssessment', { assessmentId, sectionId, assessmentSectionId, ...options }),

  startPreview: (assessmentId: string, assessmentSectionId?: string) =>
    engine<StartedAssessment>('startPreview', { assessmentId, assessmentSectionId }),

  bindAssessmentTokenToSession: (
    assessmentToken: string,
    sessionToken: string,
    lessonId?: string | null,
    userToken?: string,
  ) => engine('bindAssessmentTokenToSession', { assessmentToken, sessionToken, lessonId, userToken }),

  pauseAssessment: (assessmentToken: string) => engine('pauseAssessment', { assessmentToken }),
  resumeAssessment: (assessmentToken: string) => engine('resumeAssessment', { assessmentToken }),
  stopAssessment: (assessmentToken: string) => engine('stopAssessment', { assessmentToken }),
}
