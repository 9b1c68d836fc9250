import type { ReactNode } from 'react'
import { MainWrapper } from './MainWrapper.tsx'

const CONFIG = { useChildren: true }

/** Hosts a page inside the main frame, below the header. */
export function MainPage({ heading, children }: { heading?: string; children?: ReactNode }) {
  return (
    <MainWrapper config={CONFIG} heading={heading}>
      {children}
    </MainWrapper>
  )
}
