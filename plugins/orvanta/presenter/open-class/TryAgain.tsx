import './try-again.css'
import { lang } from '#foundation/locale/lang.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'

interface TryAgainProps {
  text: string
  /** What the button says. */
  act?: string
  onClick: () => unknown
}

/** Stands where something couldn't be had: why, and a way to ask once more. */
export function TryAgain({ text, act = lang.presenter.session.tryAgain, onClick }: TryAgainProps) {
  return (
    <div className="ov-try-again">
      <p role="alert">{text}</p>
      <Button icon="p-icon-refresh" text={act} action={() => onClick()} />
    </div>
  )
}
