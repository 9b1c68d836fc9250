import './homepage.css'
import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { useFirstPaint } from '#foundation/components/useFirstPaint.ts'
import { readLoginSettings } from '#foundation/hosts/loginSettings.ts'
import { orVantaAppQuery } from '#foundation/hosts/orVantaAppQuery.ts'
import { TenantStore } from '#foundation/users/TenantStore.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { HomepageBanner } from './HomepageBanner.tsx'
import { HomepageCallouts } from './HomepageCallouts.tsx'
import { HomepageMarketplaceComponent } from './HomepageMarketplaceComponent.tsx'

export { HomepageBanner, HomepageCallouts, HomepageMarketplaceComponent }

/** Where visitors arrive and teachers start. */
export const Homepage = observer(function Homepage() {
  // Once, and before anything is shown: the add-in may be about to load the page anew.
  useState(followAddIn)
  const hasTools = useFirstPaint()
  return (
    <div className="ov-homepage">
      <HomepageBanner />
      {hasTools && <HomepageMarketplaceComponent />}
      {hasTools && <HomepageCallouts isParentEnabled={TenantStore.isParentServiceEnabled()} />}
    </div>
  )
})

export default Homepage

/** Inside the presentation add-in nobody stays signed in here who has signed out there. */
async function followAddIn(): Promise<void> {
  if (!orVantaAppQuery.isPptPlugin() || readLoginSettings().isLoggedIn) return
  if (UserStore.isAuthenticated()) {
    const { UserContext } = await import('#foundation/users/UserContext.ts')
    await UserContext.logout()
  }
  orVantaAppQuery.reload?.()
}
