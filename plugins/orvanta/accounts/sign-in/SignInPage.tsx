import { useRef, useState } from 'react'
import { DEVICE_QUERIES } from '#foundation/components/MEDIA_QUERIES.ts'
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { lang } from '#foundation/locale/lang.ts'
import { Redirect } from '#foundation/routing/Redirect.tsx'
import { ROUTES } from '#foundation/routing/ROUTES.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { HashState } from '#foundation/utils/HashState.ts'
import { LegacyStorageHelper } from '#foundation/utils/StorageHelper.ts'
import { LegacyViewRenderer } from '#ui-kit/legacy/LegacyViewRenderer.tsx'
import { AccountPage } from '../AccountPage.tsx'
import { LAST_ROLE, type SignInOptions, SignInView } from './SignInView.tsx'

type Role = NonNullable<SignInOptions['role']>

const ROLES: readonly Role[] = ['teacher', 'student']

/** The page on which everybody signs in. Its address may name the role and, for the desktop shell, a provider. */
export default function SignInPage() {
  const provider = HashState.get('provider', true)
  const [config, setConfig] = useState<SignInOptions>({
    role: findRole(),
    provider: typeof provider === 'string' ? provider : undefined,
  })
  const view = useRef<SignInView>(undefined)
  // Whoever has taken the wrong entrance needn't type everything again.
  const goTo = (role: Role) => {
    const { account = '', password = '' } = view.current ?? {}
    if (role !== config.role) setConfig({ role, account, password })
  }
  // Only the desktop shell has users sign in anew, with a provider, while this window still knows somebody.
  if (UserStore.isAuthenticated() && !DesktopBridge.isDesktopApp()) return <Redirect to="/" />
  const labels = { teacher: lang.security.login.teacherLbl, student: lang.security.login.studentLbl }
  return (
    <AccountPage>
      <div className="ov-segmented">
        {ROLES.map((one) => (
          <button key={one} type="button" aria-pressed={one === config.role} onClick={() => goTo(one)}>
            {labels[one]}
          </button>
        ))}
      </div>
      <LegacyViewRenderer
        key={config.role}
        controller={SignInView}
        config={config}
        onComponentDidLoad={(loaded: SignInView) => {
          view.current = loaded
          loaded.bind('student:wanted', () => goTo('student'))
        }}
      />
      {(config.role === 'student' ? AppConfig.hasStudentRegistration() : AppConfig.hasTeacherRegistration()) && (
        <p className="ov-account-page__aside">
          {lang.security.login.signUpPrompt}{' '}
          <a href={`#!/${ROUTES.REGISTER}/${config.role}`}>{lang.tws.header.signup}</a>
        </p>
      )}
    </AccountPage>
  )
}

/** The role that the address names, or that was last used on this device. Most phones are students'. */
function findRole(): Role {
  const wanted = [HashState.get('role', true), LegacyStorageHelper.getValue(LAST_ROLE)]
  const usual = matchMedia(DEVICE_QUERIES.PHONE).matches ? 'student' : 'teacher'
  return ROLES.find((role) => role === wanted.find(Boolean)) ?? usual
}
