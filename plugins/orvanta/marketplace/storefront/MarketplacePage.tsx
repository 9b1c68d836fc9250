/*
 * Creates the storefront's store from the filter in the address and keeps the address in step with
 * it from then on. After mounting, it loads the filters, starts the add-in's sign-in and lets a
 * MobX autorun write each new filter record back. The sign-in runs on its own, and its failure is
 * only logged.
 */
import { autorun } from 'mobx'
import { useEffect, useState } from 'react'
import { readLoginSettings } from '#foundation/hosts/loginSettings.ts'
import { orVantaAppQuery } from '#foundation/hosts/orVantaAppQuery.ts'
import { ROUTES } from '#foundation/routing/ROUTES.ts'
import { UserContext } from '#foundation/users/UserContext.ts'
import { UserSessionService } from '#foundation/users/UserSessionService.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { HashState } from '#foundation/utils/HashState.ts'
import { lastSearch } from './lastSearch.ts'
import { StorefrontPage } from './StorefrontPage.tsx'
import { StorefrontStore } from './StorefrontStore.ts'

/** The storefront, whose search and filters stand in the address. */
export default function MarketplacePage() {
  // The initializer runs once per mount, so later changes of the address don't replace the store.
  const [store] = useState(() => new StorefrontStore(HashState.get('filter', true), orVantaAppQuery.isPptPlugin()))
  useEffect(() => {
    void store.initFilters()
    followAddIn().catch((error: unknown) => ErrorLog.warn('MarketplacePage -> sign-in of the add-in', error))
    // Runs at once and again whenever the filter record changes. Returning the disposer ends this
    // on unmount; otherwise a page already left would go on writing its filter into the address.
    return autorun(() => {
      void HashState.set('filter', store.filterRecord, ROUTES.MARKETPLACE)
      lastSearch.route = HashState.formatState('filter', store.filterRecord, ROUTES.MARKETPLACE)
    })
  }, [store])
  return (
    <div className="marketplace ov-market-page">
      <StorefrontPage store={store} />
    </div>
  )
}

/** Inside the presentation add-in, whoever is signed in there is signed in here. */
async function followAddIn(): Promise<void> {
  // Someone already signed in is left alone, which also keeps the reload below from repeating once
  // the sign-in has held.
  if (UserStore.isAuthenticated() || !orVantaAppQuery.isPptPlugin()) return
  const { isLoggedIn, userLoginId, deviceId, deviceAccessToken } = readLoginSettings()
  // Signed out in the add-in means signed out here too, while incomplete credentials change
  // nothing.
  if (!isLoggedIn) return UserContext.logout()
  if (!userLoginId || !deviceId || !deviceAccessToken) return
  await UserSessionService.loginWithToken(userLoginId, deviceId, deviceAccessToken)
  // Reached only after a successful sign-in, so that the page starts afresh as that user.
  location.reload()
}
