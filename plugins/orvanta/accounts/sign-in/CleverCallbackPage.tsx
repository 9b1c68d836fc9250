import { useEffect } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { showError } from '#foundation/notices/showNotice.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { ROUTES } from '#foundation/routing/ROUTES.ts'
import { Spinner } from '#ui-kit/elements/lists/Spinner.tsx'
import { finishCleverSignIn } from './finishCleverSignIn.ts'

/** Where Clever sends the browser back with a code. */
export default function CleverCallbackPage() {
  useEffect(() => {
    finishCleverSignIn(location.href).then(goOn, () => {
      showError(lang.security.externalFailure)
      AppRouter.replace(ROUTES.LOGIN)
    })
  }, [])
  return <Spinner isFullHeight />
}

/** The application is loaded anew also where only the route differs. */
function goOn(address: string | undefined): void {
  if (!address) return
  history.replaceState(null, '', address)
  location.reload()
}
