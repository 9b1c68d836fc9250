import { askForClass } from '#drive/details/questions.tsx'
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { lang } from '#foundation/locale/lang.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { ROUTES } from '#foundation/routing/ROUTES.ts'
import { UserContext } from '#foundation/users/UserContext.ts'
import type { ActivityForm } from './ActivityHome.ts'

/**
 * A teacher presents a saved activity to the class that she chooses, as that of the lesson before may still be connected; a
 * student plays it.
 */
export async function deliverActivity({ id = '', categoryObjectId }: ActivityForm): Promise<void> {
  if (UserContext.isStudent()) return AppRouter.navigate(`/${ROUTES.ACTIVITY_PLAYER}/${id}`)
  const [{ ClassSessionStore }, { presenterRoute }, { showSessionFailure }] = await Promise.all([
    import('#presenter/session/store/ClassSessionStore.ts'),
    import('#presenter/session/presenterRoute.ts'),
    import('#presenter/session/sessionFailures.ts'),
  ])
  const item = { id: categoryObjectId, objectId: id, objectType: 'LEARNINGACTIVITY' }
  try {
    const { deliverLbl } = lang.activityBuilder.builderHeader
    const classId = DesktopBridge.isEmbeddedInsideDesktop() ? '' : await askForClass(deliverLbl)
    if (classId) AppRouter.navigate(presenterRoute('LESSON', id, classId))
    else if (classId !== null) await ClassSessionStore.presentWithActiveClass(item)
  } catch (reason) {
    if (reason) showSessionFailure(reason)
  }
}
