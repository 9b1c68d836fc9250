import { useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { HashState } from '#foundation/utils/HashState.ts'
import { LegacyViewRenderer } from '#ui-kit/legacy/LegacyViewRenderer.tsx'
import { AccountPage } from '../AccountPage.tsx'
import { type SignInOptions, SignInView } from './SignInView.tsx'

type Role = NonNullable<SignInOptions['role']>

const ROLES: readonly Role[] = ['teacher', 'student']

/** The page on which everybody signs in. Its address may name the role and, for the desktop shell, a provider. */
export default function SignInPage() {
  const [role, setRole] = useState<Role>(HashState.get('role', true) === 'student' ? 'student' : 'teacher')
  const provider = HashState.get('provider', true)
  const labels = { teacher: lang.security.login.teacherLbl, student: lang.security.login.studentLbl }
  return (
    <AccountPage>
      <div className="ov-segmented">
        {ROLES.map((one) => (
          <button key={one} type="button" aria-pressed={one === role} onClick={() => setRole(one)}>
            {labels[one]}
          </button>
        ))}
      </div>
      <LegacyViewRenderer
        key={role}
        controller={SignInView}
        config={{ role, provider: typeof provider === 'string' ? provider : undefined }}
      />
    </AccountPage>
  )
}
