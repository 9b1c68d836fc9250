import type { ReactNode } from 'react'
import { Bundle } from './Bundle.tsx'

const MAIN_WRAPPER = { config: { useChildren: true } }

const loadWrapper = () => import('./MainWrapper.tsx').then(({ MainWrapper }) => MainWrapper)

/** Hosts a page inside the main frame, below the header. */
export function MainPage({ children }: { children?: ReactNode }) {
  return (
    <Bundle load={loadWrapper} props={MAIN_WRAPPER} preloader>
      {children}
    </Bundle>
  )
}
