import './registration.css'
import { type ReactNode, useEffect } from 'react'
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { lang } from '#foundation/locale/lang.ts'
import { keepLanguage } from '#foundation/rest/keepLanguage.ts'
import { MailNote } from '#ui-kit/elements/states/MailNote.tsx'

const SHOWN_FOR = 5000

/** The end of a sign-up, which leads to the home page by itself. */
export function SuccessNotice({ isTeacher }: { isTeacher: boolean }) {
  const texts = lang.registration.SuccessNotice
  useEffect(() => {
    const timer = setTimeout(redirect, SHOWN_FOR)
    return () => clearTimeout(timer)
  }, [])
  return (
    <Congratulations>
      {isTeacher && <p className="alert">{lang.security.signUp.confirmMail}</p>}
      {isTeacher && <MailNote />}
      <p>{texts.body}</p>
      <button type="button" className="button mod-link-styles" onClick={redirect}>
        {texts.redirect}
      </button>
    </Congratulations>
  )
}

export function Congratulations({ children }: { children: ReactNode }) {
  return (
    <div className="reg-success-container successnotice" role="status">
      <span className="registration-success-check p-icon-check-circle" aria-hidden="true" />
      <h1>{lang.registration.SuccessNotice.heading}</h1>
      {children}
    </div>
  )
}

/** The application is loaded anew, for a student who is signed in by now. The shell closes its window instead. */
function redirect(): void {
  const { loginService } = DesktopBridge
  if (DesktopBridge.isDesktopApp() && loginService?.onSignUpComplete) loginService.onSignUpComplete()
  else location.assign(keepLanguage(`${location.origin}/`))
}
