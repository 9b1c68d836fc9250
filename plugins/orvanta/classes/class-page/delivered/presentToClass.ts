import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { presenterRoute } from '#presenter/session/presenterRoute.ts'
import { showSessionFailure } from '#presenter/session/sessionFailures.ts'
import { connectSession } from '#presenter/session/store/connectSession.ts'

/** Goes to the presenter of a lesson or an assessment, once the teacher's session is the class's. */
export async function presentToClass(item: { objectType: string; objectId?: string }, classId: string): Promise<void> {
  try {
    if (!(await connectSession(classId))) return
    AppRouter.navigate(
      presenterRoute(item.objectType === 'ASSESSMENT' ? 'ASSESSMENT' : 'LESSON', item.objectId ?? '', classId),
    )
  } catch (failure) {
    showSessionFailure(failure)
  }
}
