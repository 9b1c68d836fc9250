/*
 * Draws one button for each class in the student's tree that has an active session, and nothing
 * while the tree loads or where joining isn't permitted. The tree is fetched again when the page
 * is returned to and when news of a session comes, so buttons appear and vanish by themselves.
 */
import { useEffect, useEffectEvent } from 'react'
import { followNews } from '#foundation/collab/followNews.ts'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { onPageReturn } from '#foundation/events/onPageReturn.ts'
import { labelledText } from '#foundation/locale/labelled.ts'
import { lang } from '#foundation/locale/lang.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { ROUTES } from '#foundation/routing/ROUTES.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { ClassService } from '../../class-page/services/ClassService.ts'
import { learnerClassRoute } from '../learnerRoutes.ts'

/** A signed-in student's way into each of their classes that is live, without its code. */
export function LiveClasses({ isMain = false }: { isMain?: boolean }) {
  const mayJoin = UserStore.hasPermission('STUDENT_CLASS_JOIN')
  const { value: tree, reload } = useLoaded('', () => (mayJoin ? ClassService.getClassTree() : undefined))
  // Lets both subscriptions below call the latest `reload` without being set up again at each
  // render.
  const refresh = useEffectEvent(reload)
  useEffect(() => onPageReturn(() => refresh()), [])
  useEffect(() => (mayJoin ? followNews('session', () => refresh()) : undefined), [mayJoin])
  const live = tree?.data.folders.filter(({ sessionActive }) => sessionActive) ?? []
  // A single code, such as MATH5, leads straight into the class. With two or more, `others` isn't
  // empty and the class page opens instead.
  return live.map(({ id, name, sessionCodes: [code = '', ...others] = [] }) => (
    <Button
      key={id}
      mod="full"
      buttonType={isMain ? 1 : 2}
      icon="p-icon-sign-in"
      text={labelledText(lang.class.header.join, name)}
      // Where colleagues teach it at the same time, its page asks for the teacher.
      action={() =>
        AppRouter.navigate(others.length > 0 ? `/${ROUTES.CLASS_PAGE}/tree-s=${id}` : learnerClassRoute(code))
      }
    />
  ))
}
