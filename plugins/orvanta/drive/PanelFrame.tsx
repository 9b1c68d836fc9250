import './drive.css'
import { type FormEvent, type ReactNode, useEffect, useId, useRef, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { takeFocus } from '#ui-kit/focus/takeFocus.ts'

interface PanelFrameProps {
  title: string
  submitText?: string
  canSubmit?: boolean
  isBusy?: boolean
  onSubmit?: () => unknown
  cancelText?: string
  onCancel?: () => unknown
  /** Buttons that stand before those two. */
  moreActions?: ReactNode
  /** The first field takes the focus, in the place of the panel itself. */
  focusesField?: boolean
  /** It isn't closed once it has been sent, and what is typed meanwhile stays in it. */
  staysOpen?: boolean
  children: ReactNode
}

/** The frame of the drive's panels: a title, what scrolls, and the buttons. It takes the focus and gives it back. */
export function PanelFrame(props: PanelFrameProps) {
  const { title, submitText, canSubmit = true, isBusy, onSubmit, onCancel, staysOpen, children } = props
  const { cancelText = lang.drive.details.form.cancelBtn } = props
  const titleId = useId()
  const form = useRef<HTMLFormElement>(null)
  const [focusesField] = useState(props.focusesField)
  useEffect(() => {
    const panel = form.current!
    const field = focusesField && panel.querySelector<HTMLElement>('input, textarea')
    const giveBack = takeFocus(panel, field || panel)
    // What is typed at once takes the place of a given name.
    if (field instanceof HTMLInputElement) field.select()
    return giveBack
  }, [focusesField])
  const handleSubmit = (event: FormEvent) => {
    event.preventDefault()
    if (canSubmit && !isBusy && event.target === form.current) void onSubmit?.()
  }
  return (
    <form
      ref={form}
      className="ov-drive-panel"
      aria-labelledby={titleId}
      tabIndex={-1}
      noValidate
      onSubmit={handleSubmit}
    >
      <h2 id={titleId} className="ov-drive-panel__title ov-cut" title={title}>
        {title}
      </h2>
      {/* What is typed while the form is sent would go with it. */}
      <div className="ov-drive-panel__body" inert={isBusy && !staysOpen}>
        {children}
      </div>
      <footer className="ov-drive-panel__footer">
        {props.moreActions}
        {onCancel && <Button text={cancelText} action={() => onCancel()} />}
        {submitText && (
          <Button buttonType={1} type="submit" text={submitText} disabled={!canSubmit} isLoading={isBusy} />
        )}
      </footer>
    </form>
  )
}
