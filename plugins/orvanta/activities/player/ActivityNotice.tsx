import type { ReactNode } from 'react'

/** Stands where a game would be that can't be shown. */
export function ActivityNotice({ text, children }: { text: string; children?: ReactNode }) {
  return (
    <div className="empty-state error" role="alert">
      <span className="p-icon-puzzle-piece" aria-hidden="true" />
      <h2>{text}</h2>
      {children}
    </div>
  )
}
