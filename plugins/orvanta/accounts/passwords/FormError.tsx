import type { ReactNode } from 'react'

/** What the back-end has against a form, above its fields, and a way out if there is one. */
export function FormError({ text, children }: { text?: string; children?: ReactNode }) {
  if (!text) return null
  return (
    <div className="alert alert-danger" role="alert">
      <span className="p-icon-exclamation" aria-hidden="true" />
      <span>
        {text} {children}
      </span>
    </div>
  )
}
