import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { ROUTES } from '#foundation/routing/ROUTES.ts'
import { UserContext } from '#foundation/users/UserContext.ts'
import type { ActivityForm } from './ActivityHome.ts'

/** A teacher presents a saved activity to the class; a student plays it. */
export async function deliverActivity({ id, categoryObjectId }: ActivityForm): Promise<void> {
  if (UserContext.isStudent()) return AppRouter.navigate(`/${ROUTES.ACTIVITY_PLAYER}/${id}`)
  const [{ ClassSessionStore }, { showSessionFailure }] = await Promise.all([
    import('#presenter/session/store/ClassSessionStore.ts'),
    import('#presenter/session/sessionFailures.ts'),
  ])
  const item = { id: categoryObjectId, objectId: id, objectType: 'LEARNINGACTIVITY' }
  await ClassSessionStore.presentWithActiveClass(item).catch((reason) => reason && showSessionFailure(reason))
}
