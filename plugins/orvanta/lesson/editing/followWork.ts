import { followNews } from '#foundation/collab/followNews.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { showNotice } from '#foundation/notices/showNotice.ts'
import { post } from '#foundation/rest/post.ts'
import { FailedRequest } from '#foundation/rest/request.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { ROUTES } from '#foundation/routing/ROUTES.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import type { WorkOfLesson } from '#tenant-server/contract/assignments.ts'

/** Leads a student who has a lesson open to the assignment that it is part of, once that has been turned in or closed. */
export function followWork(lessonId: string): () => void {
  if (!UserStore.isStudent()) return () => {}
  return followNews('work', async () => {
    const work = await findEndedWork(lessonId)
    if (!work) return
    AppRouter.navigate(routeOf(work))
    showNotice({ text: describeEnd(work), timeout: 8000 })
  })
}

export async function findEndedWork(lessonId: string): Promise<WorkOfLesson | undefined> {
  if (!UserStore.isStudent()) return undefined
  try {
    const work = await post<WorkOfLesson>('/assignment/student/findWorkOfLesson', { id: lessonId })
    return work.isOpen ? undefined : work
  } catch (error) {
    // Most lessons are part of none.
    if (!(error instanceof FailedRequest)) ErrorLog.warn('findEndedWork', error)
    return undefined
  }
}

export const routeOf = ({ id }: WorkOfLesson): string => `/${ROUTES.ASSIGNMENT_RESPONSE}/${id}`

export function describeEnd({ status, submittedBy }: Pick<WorkOfLesson, 'status' | 'submittedBy'>): string {
  const { closed, turnedIn, turnedInBy } = lang.lesson.workEnded
  if (status !== 'COMPLETED') return closed
  return submittedBy ? stringFormat(turnedInBy, submittedBy) : turnedIn
}
