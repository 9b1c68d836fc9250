import type { ReactNode } from 'react'
import { useEffect } from 'react'
import { Router, Switch, useLocation } from 'wouter'
import { SupportChat } from '../support/SupportChat.ts'
import { Redirect } from './Redirect.tsx'
import { useRoute } from './useRoute.ts'

/** Shows the first of its routes that matches the address; any other address leads home. */
export function OVRouter({ children }: { children?: ReactNode }) {
  return (
    <Router hook={useRoute}>
      <ChatAlongRoutes />
      <Switch>
        {children}
        <UnknownRoute path="*" />
      </Switch>
    </Router>
  )
}

function UnknownRoute(_: { path: string }) {
  return <Redirect to="/" />
}

/** Some pages go without the support chat. */
function ChatAlongRoutes() {
  const [pathname] = useLocation()
  useEffect(() => void SupportChat.startOrStop(pathname), [pathname])
  return null
}
