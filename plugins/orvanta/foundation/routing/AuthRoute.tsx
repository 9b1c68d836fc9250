/*
 * Draws its page while UserStore reports a signed-in user or Referrer.redirecting is set, and
 * otherwise a Redirect to "/". As an observer it draws again when observable state that it read
 * changes, so signing out on an open page leads home as well. The first verdict is kept in state,
 * and tells a refused visitor from somebody who has just signed out.
 */
import { observer } from 'mobx-react-lite'
import { type ComponentType, useEffect, useLayoutEffect, useState } from 'react'
import { useLocation } from 'wouter'
import { lang } from '../locale/lang.ts'
import { showNotice } from '../notices/showNotice.ts'
import { PageUser } from '../rest/PageUser.ts'
import { UserStore } from '../users/UserStore.ts'
import type { RouteProps } from './AppRoutes.tsx'
import { LoadBoundary } from './LoadBoundary.tsx'
import { Redirect } from './Redirect.tsx'
import { Referrer } from './Referrer.ts'
import { readParams } from './readParams.ts'
import { useTabTitle } from './useTabTitle.ts'

export interface AuthRouteProps {
  path: string
  /** Also matches longer paths. */
  nest?: boolean
  component: ComponentType<RouteProps>
  documentTitle?: string
  config?: object
}

/** Shows its page to signed-in users and sends everybody else home. */
export const AuthRoute = observer(function AuthRoute({ component: Page, documentTitle, config }: AuthRouteProps) {
  const [pathname] = useLocation()
  const isAllowed = UserStore.isAuthenticated() || Referrer.redirecting
  useTabTitle(documentTitle)
  useLayoutEffect(() => {
    PageUser.isNeeded = true
    return () => {
      PageUser.isNeeded = false
    }
  }, [])

  // Whoever signs out on the page knows why it goes.
  const [wasAllowed] = useState(isAllowed)
  useEffect(() => {
    if (wasAllowed) return
    Referrer.refused = pathname
    showNotice({ text: lang.core.errors.signInFirst })
  }, [wasAllowed, pathname])

  // A visitor refused at /assessment-builder/17 takes { from: { pathname: '/assessment-builder/17'
  // } } home; after a sign-out the state stays undefined.
  if (!isAllowed) return <Redirect to="/" state={wasAllowed ? undefined : { from: { pathname } }} />
  return (
    <LoadBoundary>
      <Page config={config} params={readParams(pathname)} />
    </LoadBoundary>
  )
})
