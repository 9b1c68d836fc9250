import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import { ROUTES } from '#foundation/routing/ROUTES.ts'
import type { SessionRecord } from './sessionRecords.ts'

/** The pages on which a lesson and an assessment are presented. */
export const PRESENTER = { LESSON: ROUTES.PRESENTER, ASSESSMENT: ROUTES.ASSESSMENT_PRESENTER } as const

export function presenterRoute(page: keyof typeof PRESENTER, id: string, sectionId?: string | null): string {
  const section = sectionId ? [CONSTANTS.PRESENTER.SECTION, sectionId] : []
  return ['#', PRESENTER[page], id, ...section].join('/')
}

/** The lesson that a session presents, or the copy on which it does. */
export function findPresentedId({ tempLessonId, bluePrintLessonId }: SessionRecord): string | undefined {
  return tempLessonId || bluePrintLessonId || undefined
}

/** Where a further device joins what a session presents; nothing while it presents nothing. */
export function findPresentationRoute(session: SessionRecord): string | undefined {
  const { assessmentId, isLBA, tempLessonId, bluePrintLessonId, sectionId } = session
  if (assessmentId && !isLBA) return presenterRoute('ASSESSMENT', assessmentId, sectionId)
  const lesson = tempLessonId ? CONSTANTS.PRESENTER.JOIN : bluePrintLessonId
  return lesson ? presenterRoute('LESSON', lesson, sectionId) : undefined
}
