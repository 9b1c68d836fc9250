import { useLocation } from 'wouter'
import type { AuthRouteProps } from './AuthRoute.tsx'
import { LoadBoundary } from './LoadBoundary.tsx'
import { Referrer } from './Referrer.ts'
import { readParams } from './readParams.ts'

/** Shows its page to everybody. */
export function PublicRoute({ component: Page, config }: Omit<AuthRouteProps, 'documentTitle'>) {
  const [pathname] = useLocation()
  if (Referrer.redirecting) return null
  return (
    <LoadBoundary>
      <Page config={config} params={readParams(pathname)} location={{ pathname }} />
    </LoadBoundary>
  )
}
