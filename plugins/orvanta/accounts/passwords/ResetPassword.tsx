import { useRoute } from '#foundation/routing/useRoute.ts'
import { LegacyViewRenderer } from '#ui-kit/legacy/LegacyViewRenderer.tsx'
import { ExternalPage } from '../ExternalPage.tsx'
import { ResetPasswordForm } from './ResetPasswordForm.tsx'

/** The page behind the link of a password mail. */
export default function ResetPassword() {
  const [route] = useRoute()
  return (
    <ExternalPage>
      {/* Another link may be opened in the same tab. */}
      <LegacyViewRenderer key={route} controller={ResetPasswordForm} config={readResetLink(route)} />
    </ExternalPage>
  )
}

/** Whose password the link is for, and the key that proves it; empty texts when the address holds none. */
export function readResetLink(hash: string): { userId: string; key: string } {
  const [userId = '', key = ''] = /^#?!?\/?reset-password\/?(.+)/.exec(hash)?.[1]?.split('/') ?? []
  return { userId, key }
}
