/*
 * Shows a form for the name and password of an HTTP sign-in and sends them to the wheel with the
 * challenge's id. The two text fields are read from the form only on submission; the state here
 * holds the checkbox, the name to begin with and whether an answer has been sent. The name may be
 * kept for next time through rememberedName, the password is not.
 */
import { type FormEvent, useEffect, useState } from 'react'
import { i18n } from '#common/shell/i18n.ts'
import { Panel } from '../../components/panel/Panel.tsx'
import { ShellButton } from '../../components/ShellButton.tsx'
import { host } from '../../host.ts'
import { LoginField } from '../../panels/login/LoginField.tsx'
import { RememberMe } from '../../panels/login/RememberMe.tsx'
import { rememberedName } from './rememberedName.ts'

export interface LoginProps {
  /**
   * Goes along with the answer and with the cancellation, so that the wheel can tell which
   * challenge is meant.
   */
  challengeId: string
  /** Who asks: the address of the server or proxy, and what it calls the place to which it leads. */
  origin: string
  /**
   * May be empty, and then its line is left out.
   */
  realm: string
}

/** Asks for the user name and password of an HTTP sign-in and hands them to the wheel, which closes the window. */
export function Login({ challengeId, origin, realm }: LoginProps) {
  const [isSending, setIsSending] = useState(false)
  const [rememberMe, setRememberMe] = useState(rememberedName.isWanted)
  // Only the value of the first render counts. It is where the field starts, so a later change of
  // the checkbox leaves the typed name alone.
  const [defaultLoginId] = useState(rememberedName.name)
  const texts = i18n.components.panels.Login.form

  const handleRememberMeDidChange = (isWanted: boolean) => {
    // Stored at once and not on submission, because keep looks at the stored wish to decide
    // whether it may store the name.
    rememberedName.isWanted = isWanted
    setRememberMe(isWanted)
  }
  const handleSubmit = (event: FormEvent<HTMLFormElement>) => {
    event.preventDefault()
    if (isSending) return
    // Stays set after the message has gone, which blocks a second submission; only cancel takes it
    // back.
    setIsSending(true)
    const fields = new FormData(event.currentTarget)
    const [username, password] = [String(fields.get('username')), String(fields.get('password'))]
    rememberedName.keep(username)
    host.sendTo('wheel', 'login-popup-answer', challengeId, { username, password })
  }
  const cancel = () => {
    setIsSending(false)
    host.sendTo('wheel', 'login-popup-cancel', challengeId)
  }
  // Without a dependency list this runs after every render, so the listener is replaced each time
  // and calls the cancel that belongs to the current challengeId.
  useEffect(() => {
    const handleKeyDown = ({ key }: KeyboardEvent) => key === 'Escape' && cancel()
    addEventListener('keydown', handleKeyDown)
    return () => removeEventListener('keydown', handleKeyDown)
  })

  return (
    <Panel title={texts.samlPanelTitle} panelSize="small">
      <p className="asking-site">
        <bdi dir="ltr">{origin}</bdi>
        {realm && (
          <span dir="auto" title={realm}>
            “{realm}”
          </span>
        )}
      </p>
      <form className="login-form" onSubmit={handleSubmit}>
        <LoginField
          name="username"
          placeholder={texts.samlUsernamePlaceholder}
          defaultValue={defaultLoginId}
          autoFocus
        />
        <LoginField name="password" placeholder={texts.passwordPlaceholder} />
        <RememberMe text={texts.samlRememberMe} isChecked={rememberMe} onDidChange={handleRememberMeDidChange} />
        <div className="login-buttons">
          <ShellButton style="full" text={texts.samlCancelButton} action={cancel} />
          <ShellButton
            type={1}
            htmlType="submit"
            style="full"
            icon="p-icon-saml"
            text={texts.samlLoginButton}
            isLoading={isSending}
            disabled={isSending}
          />
        </div>
      </form>
    </Panel>
  )
}
