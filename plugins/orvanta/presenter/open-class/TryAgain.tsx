import './try-again.css'
import { lang } from '#foundation/locale/lang.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'

/** Stands where something couldn't be had: why, and a way to ask once more. */
export function TryAgain({ text, onClick }: { text: string; onClick: () => unknown }) {
  return (
    <div className="ov-try-again">
      <p role="alert">{text}</p>
      <Button icon="p-icon-refresh" text={lang.presenter.session.tryAgain} action={() => onClick()} />
    </div>
  )
}
