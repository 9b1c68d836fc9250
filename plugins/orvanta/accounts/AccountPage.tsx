import './accounts.css'
import type { ReactNode } from 'react'
import { AppConfig } from '#foundation/users/AppConfig.ts'

/** The frame of the pages for people who aren't signed in. */
export function AccountPage({ children }: { children: ReactNode }) {
  return (
    <div className="ov-account-page spa">
      <div className="ov-card ov-account-page__card">
        {AppConfig.name && <p className="ov-muted ov-account-page__tenant">{AppConfig.name}</p>}
        {children}
      </div>
    </div>
  )
}
