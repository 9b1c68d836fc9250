import clsx from 'clsx'
import type { ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { SiteFooter } from '#marketplace/home/SiteFooter.tsx'
import { GlobalLogo } from '#ui-kit/header/GlobalLogo.tsx'
import { AccountPage } from './AccountPage.tsx'

interface ExternalPageProps {
  wrapperCls?: string
  footerCls?: 'external' | 'internal'
  children: ReactNode
}

/** A page without the main header, at which people arrive from outside: the logo, one card and the footer. */
export function ExternalPage({ wrapperCls, footerCls = 'external', children }: ExternalPageProps) {
  return (
    <div className={clsx('ov-external-page identity-wrapper', wrapperCls)}>
      <GlobalLogo
        wrapperCls="auth-logo"
        imgSrc="images/logos/logo-orvanta-white.png"
        altText={lang.core.external.header.orvanta}
      />
      <main>
        <AccountPage>{children}</AccountPage>
      </main>
      <SiteFooter wrapperCls={footerCls} />
    </div>
  )
}
