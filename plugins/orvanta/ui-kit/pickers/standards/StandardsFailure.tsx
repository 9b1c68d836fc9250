import { lang } from '#foundation/locale/lang.ts'
import { Button } from '../../elements/buttons/Button.tsx'

/** Stands where standards would have, had the school answered. */
export function StandardsFailure({ text, onRetry }: { text: string; onRetry: () => void }) {
  const { description, retry } = lang.core.loadFailure
  return (
    <div className="empty-state" role="alert">
      <span className="p-icon-warning" aria-hidden="true" />
      <h2>{text}</h2>
      <p>{description}</p>
      <Button
        text={retry}
        action={({ currentTarget }) => {
          // The button is about to go, and the focus must stay in its overlay.
          currentTarget.parentElement?.closest<HTMLElement>('[tabindex]')?.focus()
          onRetry()
        }}
      />
    </div>
  )
}
