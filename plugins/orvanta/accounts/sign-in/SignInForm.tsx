/*
 * Renders the state of a `SignInView` and reports every press back to it; the form keeps no state
 * of its own. Bindings write the typed values straight to the view, and as an observer the form
 * follows changes such as a new message or `isSending`. Submitting goes to `view.submit`, a
 * provider's button to `_onProviderLoginClick`. The provider buttons appear later than the rest,
 * once the view has loaded them.
 */
import { observer } from 'mobx-react-lite'
import { lang } from '#foundation/locale/lang.ts'
import { readableOn } from '#foundation/utils/readableOn.ts'
import { AS_TYPED } from '#ui-kit/elements/form/AS_TYPED.ts'
import { bind } from '#ui-kit/legacy/binders/binders.tsx'
import { FormError } from '../passwords/FormError.tsx'
import { FormField } from '../passwords/FormField.tsx'
import type { ProviderButton } from './providerButtons.ts'
import type { SignInView } from './SignInView.tsx'

/** What the sign-in window shows. */
export const SignInForm = observer(function SignInForm({ view }: { view: SignInView }) {
  // Looked up at each rendering, so the texts have to be there only when the form is drawn, not
  // when the module loads.
  const texts = lang.security.login
  return (
    <form
      {...bind(view, { element: 'form' })}
      className="ov-account-form"
      noValidate
      onSubmit={(event) => view.submit(event)}
    >
      {view.loginTitle && <h1>{view.loginTitle}</h1>}
      <FormError text={view.loginMessage}>
        {view.isOfStudent && (
          <button type="button" className="button mod-link-styles" onClick={() => view.trigger('student:wanted')}>
            {texts.formTitleStudent}
          </button>
        )}
      </FormError>
      <FormField
        {...bind(view, { value: 'account' })}
        label={texts.userNameLbl}
        name="account"
        icon="p-icon-person"
        autoComplete="username"
        {...AS_TYPED}
        required
        validator={view.validator}
      />
      <FormField
        {...bind(view, { value: 'password' })}
        label={texts.passwordLbl}
        name="password"
        type="password"
        icon="p-icon-lock"
        autoComplete="current-password"
        required
        validator={view.validator}
      />
      <div className="ov-account-form__choices">
        <label className="ov-check">
          <input type="checkbox" {...bind(view, { checked: 'keepSignedIn' })} />
          <i />
          {texts.keepSignedInLbl}
        </label>
        <button type="button" className="button mod-link-styles" onClick={() => view.openForgotPassword()}>
          {texts.forgotPasswordLbl}
        </button>
      </div>
      <button type="submit" className="button button-primary mod-full" aria-busy={view.isSending || undefined}>
        {view.isSending && <span className="mod-loading-container" />}
        {texts.submitBtn}
      </button>
      {view._hasSocialLogin && (
        <div className="ov-account-form__providers ov-stack mod-tight">
          <p className="ov-muted">{texts.orLbl}</p>
          {view.securityDetails.map((provider) => (
            <ProviderLink key={provider.authProviderId + provider.providerName} view={view} provider={provider} />
          ))}
        </div>
      )}
    </form>
  )
})

/**
 * The view expects the provider as `data` on the click event, so it is added to the event itself;
 * a copy made by spreading would lose `preventDefault`. The button is of type "button", as it
 * would otherwise submit the password form around it.
 */
function ProviderLink({ view, provider }: { view: SignInView; provider: ProviderButton }) {
  // With a colour of the provider's own, the text colour is worked out from it so that the label
  // stays readable. Without one, no inline style is set and the class decides both.
  const { background } = provider
  return (
    <button
      type="button"
      className={provider.class}
      style={background ? { background, color: readableOn(background) } : undefined}
      onClick={(event) => view._onProviderLoginClick(Object.assign(event, { data: provider }))}
    >
      <span className={provider.icon} aria-hidden="true" />
      {provider.label}
    </button>
  )
}
