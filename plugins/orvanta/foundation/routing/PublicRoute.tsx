/*
 * Renders a page inside a load boundary without checking who asks for it. The page's parameters
 * are read from the current path at each render, and opening a page other than the ways in forgets
 * the one last refused.
 */
import { useEffect } from 'react'
import { useLocation } from 'wouter'
import type { AuthRouteProps } from './AuthRoute.tsx'
import { LoadBoundary } from './LoadBoundary.tsx'
import { Referrer } from './Referrer.ts'
import { ROUTES } from './ROUTES.ts'
import { readParams } from './readParams.ts'
import { useTabTitle } from './useTabTitle.ts'

/** Whoever is turned away comes home, and signs in from there. */
const WAYS_IN = [ROUTES.HOME, ROUTES.LOGIN, ROUTES.FORGOT_PASSWORD].map((route) => `/${route}`)

/** Shows its page to everybody. */
export function PublicRoute({ path, component: Page, documentTitle, config }: AuthRouteProps) {
  const [pathname] = useLocation()
  useTabTitle(documentTitle)
  useEffect(() => {
    if (!WAYS_IN.includes(path)) Referrer.refused = undefined
  }, [path])
  // Stands below the hooks, since React needs the same ones called at each render.
  if (Referrer.redirecting) return null
  return (
    <LoadBoundary>
      <Page config={config} params={readParams(pathname)} location={{ pathname }} />
    </LoadBoundary>
  )
}
