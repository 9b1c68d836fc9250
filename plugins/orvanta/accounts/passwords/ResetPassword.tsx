import { useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { SiteFooter } from '#marketplace/home/SiteFooter.tsx'
import { GlobalLogo } from '#ui-kit/header/GlobalLogo.tsx'
import { LegacyViewRenderer } from '#ui-kit/legacy/LegacyViewRenderer.tsx'
import { AccountPage } from '../AccountPage.tsx'
import { ResetPasswordForm } from './ResetPasswordForm.tsx'

/** The page behind the link of a password mail. */
export default function ResetPassword() {
  const [config] = useState(() => readResetLink(location.hash))
  return (
    <div className="ov-reset-page">
      <GlobalLogo imgSrc="images/logos/logo-orvanta-white.png" altText={lang.core.external.header.orvanta} />
      <AccountPage>
        <LegacyViewRenderer controller={ResetPasswordForm} config={config} />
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
