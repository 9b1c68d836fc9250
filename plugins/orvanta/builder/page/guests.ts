import { lazyPart } from '#foundation/routing/lazyPart.ts'
import type { Lesson } from '#lesson/model/Lesson.ts'

export interface QuestionImportProps {
  isActive: boolean
  /** A copy, whose `assessment` the dialog sets when it makes one. */
  lesson: Lesson
  cardId: string
  assessmentId?: string
  assessmentSectionId?: string
  onImport: (result: { importCount: number }) => unknown
  onExit: () => unknown
}

/** What the builder shows of later areas, each loaded on demand. */
export const guests = {
  LessonAssessmentImportModal: lazyPart(() => import('#assessment/import/LessonAssessmentImportModal.tsx')),
  LessonPresenterPreview: lazyPart(() => import('#presenter/page/LessonPresenterPreview.tsx')),
}
