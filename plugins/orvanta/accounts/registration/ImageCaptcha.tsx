/*
 * Shows a picture of characters, has the server check what is typed, and passes the running check
 * to the parent as a promise. Pressing Enter, leaving the field and the button all end in the same
 * check. The state goes from open to checking, and then to validated or back to open. Once
 * validated, the input gives way to a notice, and a parent that wants another answer has to mount
 * the component anew, for instance with a new key.
 */
import { type KeyboardEvent, useId, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { Environment } from '#foundation/rest/Environment.ts'
import { REST_ROOT } from '#tenant-server/contract/paths.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { ValidationMessage } from '#ui-kit/elements/form/messages.tsx'
import { RegistrationService } from './RegistrationService.ts'

interface ImageCaptchaProps {
  /** Told as a check begins. It ends with what proves a right answer, or with nothing. */
  onCheck: (check: Promise<{ captchaCode: string } | undefined>) => unknown
}

/** Each address is another picture, and only the last one fetched counts. */
const newPicture = () => `${Environment.url}${REST_ROOT}/captcha?${Date.now()}`

/** Characters to retype from a picture. Draw it anew to ask again after a right answer. */
export function ImageCaptcha({ onCheck }: ImageCaptchaProps) {
  const { recaptchaInstructions, Validate } = lang.registration.TeacherSignUpForm
  const texts = lang.security.signUp
  const id = useId()
  // The function itself is passed, so the first address is made once and not with each render,
  // which would ask for another picture every time.
  const [captchaImage, setCaptchaImage] = useState(newPicture)
  const [captchaCode, setCaptchaCode] = useState('')
  const [state, setState] = useState<'open' | 'checking' | 'validated'>('open')
  const [problem, setProblem] = useState<string>()
  // A text of blanks or of literal '&nbsp;' marks counts as empty: ' &nbsp; ' leaves nothing after
  // the trim.
  const hasInput = captchaCode.replaceAll('&nbsp;', '').trim() !== ''

  const refresh = (reason?: string) => {
    setCaptchaImage(newPicture())
    setCaptchaCode('')
    setProblem(reason)
  }
  const check = () => {
    // A click on the button also takes the focus from the field, so two calls can follow each
    // other. The state lets the later one pass without a second request once the first is under
    // way.
    if (hasInput && state === 'open') onCheck(validate())
  }
  const validate = async () => {
    setState('checking')
    // Three outcomes are kept apart: true for a right answer, false for a wrong one, and undefined
    // for a request that failed.
    const isValid = await RegistrationService.validateCaptcha(captchaCode).catch(() => undefined)
    setState(isValid ? 'validated' : 'open')
    if (isValid) return { captchaCode }
    // A failed request says nothing about the answer, so the picture and the text stay for another
    // try. A wrong answer clears the text and draws a new picture.
    if (isValid === undefined) setProblem(lang.core.errors.serverError)
    else refresh(texts.captchaWrong)
  }
  const handleKeyDown = (event: KeyboardEvent) => {
    if (event.key !== 'Enter') return
    // Enter would otherwise submit the form around this input.
    event.preventDefault()
    check()
  }

  if (state === 'validated') {
    return (
      <p className="captcha-container help-block success" role="status">
        {texts.captchaSolved}
      </p>
    )
  }
  return (
    <div className="captcha-container form-row">
      <label htmlFor={id}>{recaptchaInstructions}</label>
      <div className="ov-sign-up__line ov-row mod-tight">
        <img className="captcha-image" src={captchaImage} alt={texts.captchaAlt} width={240} height={70} />
        <Button
          buttonType={3}
          icon="p-icon-refresh"
          wrapperCls="mod-icon"
          tooltip={texts.captchaRefresh}
          action={() => refresh()}
        />
      </div>
      <div className="ov-sign-up__line ov-row mod-tight">
        <input
          id={id}
          className="form-control"
          required
          autoComplete="off"
          autoCapitalize="characters"
          spellCheck={false}
          value={captchaCode}
          onChange={({ target }) => setCaptchaCode(target.value)}
          onKeyDown={handleKeyDown}
          onBlur={check}
        />
        <Button text={Validate} disabled={!hasInput} isLoading={state === 'checking'} action={check} />
      </div>
      <div role="alert">
        <ValidationMessage valid={!problem} message={problem} />
      </div>
      <p className="help-block">{texts.captchaHelp}</p>
    </div>
  )
}
