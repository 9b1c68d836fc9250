/** What the back-end has against a form, above its fields. */
export function FormError({ text }: { text?: string }) {
  if (!text) return null
  return (
    <div className="alert alert-danger" role="alert">
      <span className="p-icon-exclamation" aria-hidden="true" />
      <span>{text}</span>
    </div>
  )
}
