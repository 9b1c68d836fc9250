import { useState } from 'react'
import { LegacyViewRenderer } from '#ui-kit/legacy/LegacyViewRenderer.tsx'
import { AccountPage } from '../AccountPage.tsx'
import { ResetPasswordForm } from './ResetPasswordForm.tsx'

/** The page behind the link of a password mail. */
export default function ResetPassword() {
  const [config] = useState(() => readResetLink(location.hash))
  return (
    <AccountPage>
      <LegacyViewRenderer controller={ResetPasswordForm} config={config} />
    </AccountPage>
  )
}

/** Whose password the link is for, and the key that proves it; empty texts when the address holds none. */
export function readResetLink(hash: string): { userId: string; key: string } {
  const [userId = '', key = ''] = /^#?!?\/?reset-password\/?(.+)/.exec(hash)?.[1]?.split('/') ?? []
  return { userId, key }
}
