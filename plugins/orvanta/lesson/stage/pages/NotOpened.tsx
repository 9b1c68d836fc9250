/*
 * Shows a notice with the role "alert", so that screen readers announce it without a move of the
 * focus.
 */
import { lang } from '#foundation/locale/lang.ts'

export function NotOpened() {
  const { title, description } = lang.card.stage.notOpened
  return (
    <main className="empty-state vertical-center" role="alert">
      <span className="p-icon-resource-icon-lesson" aria-hidden="true" />
      <h1>{title}</h1>
      <p>{description}</p>
    </main>
  )
}
