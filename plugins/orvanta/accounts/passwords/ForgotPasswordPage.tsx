/*
 * Mounts the class-based ForgotPasswordForm inside AccountPage by handing the class itself to
 * LegacyViewRenderer.
 */
import { LegacyViewRenderer } from '#ui-kit/legacy/LegacyViewRenderer.tsx'
import { AccountPage } from '../AccountPage.tsx'
import { ForgotPasswordForm } from './ForgotPasswordForm.tsx'

export default function ForgotPasswordPage() {
  return (
    <AccountPage>
      <LegacyViewRenderer controller={ForgotPasswordForm} />
    </AccountPage>
  )
}
