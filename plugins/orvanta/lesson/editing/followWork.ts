import { followNews } from '#foundation/collab/followNews.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { showNotice } from '#foundation/notices/showNotice.ts'
import { explain } from '#foundation/notices/showRefusal.ts'
import { post } from '#foundation/rest/post.ts'
import { FailedRequest } from '#foundation/rest/request.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { ROUTES } from '#foundation/routing/ROUTES.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { hasError } from '#foundation/utils/hasError.ts'
import { ASSIGNMENT_REFUSALS, type WorkOfLesson } from '#tenant-server/contract/assignments.ts'

/** How a student's work on a lesson has ended, and where they read on. */
interface WorkEnd {
  text: string
  route: string
}

/** Leads a student who has a lesson open to the assignment that it is part of, once that has been turned in or closed. */
export function followWork(lessonId: string): () => void {
  if (!UserStore.isStudent()) return () => {}
  return followNews('work', async () => {
    const end = await findWorkEnd(lessonId)
    if (!end) return
    AppRouter.navigate(end.route)
    showNotice({ text: end.text, timeout: 8000 })
  })
}

export async function findWorkEnd(lessonId: string): Promise<WorkEnd | undefined> {
  if (!UserStore.isStudent()) return undefined
  try {
    const work = await post<WorkOfLesson>('/assignment/student/findWorkOfLesson', { id: lessonId })
    return work.isOpen ? undefined : { text: describeEnd(work), route: `/${ROUTES.ASSIGNMENT_RESPONSE}/${work.id}` }
  } catch (error) {
    if (hasError(error, ASSIGNMENT_REFUSALS.hasLeft)) return { text: explain(error, ''), route: '/' }
    // Most lessons are part of none.
    if (!(error instanceof FailedRequest)) ErrorLog.warn('findWorkEnd', error)
    return undefined
  }
}

export function describeEnd({ status, submittedBy }: Pick<WorkOfLesson, 'status' | 'submittedBy'>): string {
  const { closed, turnedIn, turnedInBy } = lang.lesson.workEnded
  if (status !== 'COMPLETED') return closed
  return submittedBy ? stringFormat(turnedInBy, submittedBy) : turnedIn
}
