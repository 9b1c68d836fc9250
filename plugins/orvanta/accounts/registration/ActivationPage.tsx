/*
 * Activates a new account with the user id and key from the route as soon as the page opens.
 * Success redirects to the teacher's success page, while a refusal is shown with one button that
 * fits its reason. Until an outcome is there, a spinner is shown.
 */
import { useState } from 'react'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { lang } from '#foundation/locale/lang.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { Redirect } from '#foundation/routing/Redirect.tsx'
import { ROUTES } from '#foundation/routing/ROUTES.ts'
import { useRoute } from '#foundation/routing/useRoute.ts'
import { REGISTRATION_REFUSALS } from '#tenant-server/contract/registration.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { LoadingSpinner } from '#ui-kit/elements/states/loading.tsx'
import { ExternalPage } from '../ExternalPage.tsx'
import { FormError } from '../passwords/FormError.tsx'
import { RegistrationError } from '../passwords/RegistrationError.ts'
import { goToSignIn } from '../sign-in/goToSignIn.ts'
import { RegistrationService } from './RegistrationService.ts'

/** The page behind the link of a new teacher's mail. */
export default function ActivationPage() {
  const [route] = useRoute()
  // The first two pieces of the route are skipped: one that splits into a, b, 42 and k gives
  // userId 42 and key k. Missing pieces become empty texts.
  const [, , userId = '', key = ''] = route.split('/')
  const [round, setRound] = useState(0)
  // The round is part of the loading key, so a retry, which raises it from 0 to 1, sends the
  // request again for the same route. The catch turns a refusal into an ordinary value, so that
  // outcome is either the answer or the error.
  const { value: outcome } = useLoaded(`${round} ${route}`, () =>
    RegistrationService.activateAccount(userId, key).catch((error: RegistrationError) => error),
  )
  if (outcome === true) return <Redirect to={`/${ROUTES.REGISTER_SUCCESS_TEACHER}`} />
  return (
    <ExternalPage>
      <h1>{lang.security.activation.title}</h1>
      {outcome instanceof RegistrationError ? (
        <Refusal error={outcome} onRetry={() => setRound(round + 1)} />
      ) : (
        <LoadingSpinner />
      )}
    </ExternalPage>
  )
}

interface Way {
  text: string
  action: () => void
}

function Refusal({ error, onRetry }: { error: RegistrationError; onRetry: () => void }) {
  const { alreadyActive, badLink, nameTaken, emailTaken, off } = REGISTRATION_REFUSALS
  const signIn: Way = { text: lang.security.login.submitBtn, action: () => void goToSignIn('teacher') }
  const signUp = {
    text: lang.security.activation.signUpAgainBtn,
    action: () => AppRouter.navigate(`${ROUTES.REGISTER}/teacher`),
  }
  // Where signing up again wouldn't help, the button leads to the sign-in; a bad link or a taken
  // name leads back to the registration.
  const ways: Record<string, Way> = {
    [alreadyActive]: signIn,
    [emailTaken]: signIn,
    [off]: signIn,
    [badLink]: signUp,
    [nameTaken]: signUp,
  }
  // Only the first code decides. With no code, or one not in the table, the button retries the
  // activation.
  const way = ways[error.formLevelCodes[0] ?? ''] ?? { text: lang.drive.list.retry, action: onRetry }
  return (
    <>
      <FormError text={error.getFormErrors().join(' ') || lang.security.errorCodes.default} />
      <Button buttonType={1} {...way} />
    </>
  )
}
