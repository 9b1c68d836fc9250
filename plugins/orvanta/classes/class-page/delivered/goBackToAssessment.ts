import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { ROUTES } from '#foundation/routing/ROUTES.ts'
import { ClassSessionController } from '#presenter/session/ClassSessionController.ts'
import { findPresentationRoute } from '#presenter/session/presenterRoute.ts'
import { showSessionFailure } from '#presenter/session/sessionFailures.ts'

/** Opens the page on which a running assessment is paused and stopped. One that a colleague gives is only looked at. */
export async function goBackToAssessment(assessmentToken: string): Promise<void> {
  try {
    const session = await ClassSessionController.getSession()
    const own = session.assessmentToken === assessmentToken && findPresentationRoute(session)
    AppRouter.navigate(own || `/${ROUTES.RESULT_VIEWER}/${assessmentToken}`)
  } catch (failure) {
    showSessionFailure(failure)
  }
}
