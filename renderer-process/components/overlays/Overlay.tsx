// Kept for its names: nothing in the product uses this file.

import type { ReactNode } from 'react'

/** A plain layer over what lies beneath. */
export function Overlay({ children }: { children?: ReactNode }) {
  return (
    <div className="overlay" style={{ backgroundColor: 'white', opacity: 0.95 }}>
      {children}
    </div>
  )
}
