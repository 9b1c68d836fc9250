import type { ReactNode } from 'react'
import { Bundle, prefetch } from './Bundle.tsx'

const MAIN_WRAPPER = { config: { useChildren: true } }

const loadWrapper = () => import('./MainWrapper.tsx').then(({ MainWrapper }) => MainWrapper)

// Nearly every visit begins on such a page.
prefetch(loadWrapper)

/** Hosts a page inside the main frame, below the header. */
export function MainPage({ children }: { children?: ReactNode }) {
  return (
    <Bundle load={loadWrapper} props={MAIN_WRAPPER} preloader>
      {children}
    </Bundle>
  )
}
