import { lang } from '#foundation/locale/lang.ts'
import { useRoute } from '#foundation/routing/useRoute.ts'
import { SiteFooter } from '#marketplace/home/SiteFooter.tsx'
import { GlobalLogo } from '#ui-kit/header/GlobalLogo.tsx'
import { LegacyViewRenderer } from '#ui-kit/legacy/LegacyViewRenderer.tsx'
import { AccountPage } from '../AccountPage.tsx'
import { ResetPasswordForm } from './ResetPasswordForm.tsx'

/** The page behind the link of a password mail. */
export default function ResetPassword() {
  const [route] = useRoute()
  return (
    <div className="ov-reset-page">
      <GlobalLogo imgSrc="images/logos/logo-orvanta-white.png" altText={lang.core.external.header.orvanta} />
      <AccountPage>
        {/* Another link may be opened in the same tab. */}
        <LegacyViewRenderer key={route} controller={ResetPasswordForm} config={readResetLink(route)} />
      </AccountPage>
      <SiteFooter wrapperCls="external" />
    </div>
  )
}

/** Whose password the link is for, and the key that proves it; empty texts when the address holds none. */
export function readResetLink(hash: string): { userId: string; key: string } {
  const [userId = '', key = ''] = /^#?!?\/?reset-password\/?(.+)/.exec(hash)?.[1]?.split('/') ?? []
  return { userId, key }
}
