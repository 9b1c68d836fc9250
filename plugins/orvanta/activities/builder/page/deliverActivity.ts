import { askForClass } from '#drive/details/questions.tsx'
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { ROUTES } from '#foundation/routing/ROUTES.ts'
import { UserContext } from '#foundation/users/UserContext.ts'
import type { ActivityForm } from './ActivityHome.ts'

/**
 * A teacher presents a saved activity to the class that she chooses, as that of the lesson before may still be connected; a
 * student plays it.
 */
export async function deliverActivity({ id = '', name = '', categoryObjectId }: ActivityForm): Promise<void> {
  if (UserContext.isStudent()) return AppRouter.navigate(`/${ROUTES.ACTIVITY_PLAYER}/${id}`)
  const [{ ClassSessionStore }, { showSessionFailure }] = await Promise.all([
    import('#presenter/session/store/ClassSessionStore.ts'),
    import('#presenter/session/sessionFailures.ts'),
  ])
  const item = { id: categoryObjectId ?? id, objectId: id, objectType: 'LEARNINGACTIVITY' }
  try {
    const isChosen = DesktopBridge.isEmbeddedInsideDesktop() || (await askForClass(name)) !== null
    if (isChosen) await ClassSessionStore.presentWithActiveClass(item)
  } catch (reason) {
    if (reason) showSessionFailure(reason)
  }
}
