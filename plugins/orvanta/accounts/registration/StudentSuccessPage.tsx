/*
 * Congratulates the student and offers a button to the class page. Someone who isn't signed in is
 * sent to the student sign-in first, with the class page noted in a cookie as the destination.
 */
import { lang } from '#foundation/locale/lang.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { REFERRER_COOKIE } from '#foundation/routing/Referrer.ts'
import { ROUTES } from '#foundation/routing/ROUTES.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { writeCookie } from '#foundation/utils/cookies.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { ExternalPage } from '../ExternalPage.tsx'
import { Congratulations } from './SuccessNotice.tsx'

/** Leads a new student to the class, by way of the sign-in if need be. */
export default function StudentSuccessPage() {
  const { studentReady, toClassBtn } = lang.security.signUp
  return (
    <ExternalPage>
      <Congratulations>
        <p>{studentReady}</p>
        <Button buttonType={1} text={toClassBtn} action={goToClass} />
      </Congratulations>
    </ExternalPage>
  )
}

function goToClass(): void {
  const isSignedIn = UserStore.isAuthenticated()
  // Written before the navigation, so that the destination is already there when the sign-in
  // opens.
  if (!isSignedIn) writeCookie(REFERRER_COOKIE, ROUTES.CLASS_PAGE)
  AppRouter.navigate(isSignedIn ? ROUTES.CLASS_PAGE : `${ROUTES.LOGIN}/role=student`)
}
