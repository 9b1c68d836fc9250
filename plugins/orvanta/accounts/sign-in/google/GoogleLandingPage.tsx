/*
 * Lets a teacher choose her school's site and start the Google sign-in on that site. TenantChoice
 * holds the list, the selection and the checks, while GoogleSignIn runs the login and holds any
 * terms still to be accepted. Both are observable and live as long as the page, so the components
 * here only read them and call their methods. If the chosen school is on another origin, the page
 * hands over to it with a flag in the hash, and the page there starts the login by itself.
 */
import './google.css'
import clsx from 'clsx'
import { observer } from 'mobx-react-lite'
import { type FormEvent, useEffect, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { showNotice } from '#foundation/notices/showNotice.ts'
import { HashState } from '#foundation/utils/HashState.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { Tick } from '#ui-kit/elements/choices/Tick.tsx'
import { TextField } from '#ui-kit/elements/form/Field.tsx'
import { ExternalPage } from '../../ExternalPage.tsx'
import { GoogleSignIn } from './GoogleSignIn.ts'
import { TenantChoice, type TenantRow } from './TenantChoice.ts'
import { TermsModal } from './TermsModal.tsx'

const AUTOLOGIN = 'autologin'
const EXAMPLES = ['www', 'uk', 'de', 'myschool', 'mydistrict'].map((name) => `https://${name}.orvanta.example`)

interface GoogleLandingPageProps {
  /** Offered where the school's server names no free site. */
  defaultTenant?: string
  title?: string
}

/** Where a teacher arrives from Google Drive, chooses her school and signs in. */
export default observer(function GoogleLandingPage({
  defaultTenant = location.origin,
  title = lang.google.title,
}: GoogleLandingPageProps) {
  const texts = lang.google.tenantSelect
  const [choice] = useState(() => new TenantChoice())
  const [signIn] = useState(() => new GoogleSignIn())
  // Undefined shows the button that opens the form for another site, 'custom' shows that form, and
  // 'help' puts the help text in front of it.
  const [drawer, setDrawer] = useState<'custom' | 'help'>()
  useEffect(() => {
    // Without the flag the page only prepares the list and waits for a click. The void matters
    // because React would take a returned value for a cleanup function.
    if (HashState.get(AUTOLOGIN, true) !== true) return void choice.start(defaultTenant)
    // Another school's page has handed over to this one. A reload is not to open the window again.
    void HashState.set(AUTOLOGIN, '')
    choice.handleCarryOverValidTenant(location.origin)
    void signIn.handleGoogleOauthLogin()
  }, [choice, signIn, defaultTenant])

  const { selectedTenant, waitResponse, rows } = choice
  const handleLoginClick = () => {
    if (!selectedTenant) showNotice({ text: texts.noTenantSelectedDescription, timeout: 7000 })
    else if (selectedTenant.url === location.origin) void signIn.handleGoogleOauthLogin()
    else location.replace(`${selectedTenant.url}/${location.hash}/${AUTOLOGIN}=true`)
  }
  // Help hides the form instead of unmounting it. As 'help' also counts as an open drawer,
  // CustomTenantForm stays mounted and a half-typed address is still there on the way back.
  return (
    <ExternalPage wrapperCls="google-drive-landing-page" footerCls="internal">
      {drawer === 'help' && <TenantSelectionHelp onBack={() => setDrawer('custom')} />}
      <div className="ov-account-form" hidden={drawer === 'help'}>
        <h1>{title}</h1>
        <div className="form-row" role="radiogroup" aria-label={texts.selectPreferredTenantLbl}>
          <span className="form-label">{texts.selectPreferredTenantLbl}</span>
          {rows.length === 0 && !waitResponse && <p className="ov-muted">{texts.noTenantListDescription}</p>}
          {rows.map((row) => (
            <TenantSelectableButton key={row.url} row={row} choice={choice} />
          ))}
        </div>
        {drawer ? (
          <CustomTenantForm choice={choice} onHelp={() => setDrawer('help')} onClose={() => setDrawer(undefined)} />
        ) : (
          <div>
            <Button
              buttonType={3}
              icon="p-icon-plus"
              text={texts.addCustomTenant.newWebsiteLbl}
              action={() => setDrawer('custom')}
            />
            <p className="help-block">{texts.addCustomTenant.includeOrvantaLbl}</p>
          </div>
        )}
        <button
          type="button"
          className="button button-primary auth-button google"
          data-role="teacher"
          disabled={(selectedTenant && !selectedTenant.valid) || waitResponse || drawer !== undefined}
          aria-busy={signIn.isBusy || undefined}
          onClick={handleLoginClick}
        >
          <span className="p-icon-google-plus-square" aria-hidden="true" />
          {lang.security.login.googleSignInLabel}
        </button>
      </div>
      {signIn.terms && <TermsModal signIn={signIn} />}
    </ExternalPage>
  )
})

const TenantSelectableButton = observer(function TenantSelectableButton({
  row,
  choice,
}: {
  row: TenantRow
  choice: TenantChoice
}) {
  const isSelected = row.url === choice.selectedUrl
  // Only an explicit false disables the row. One whose valid is not set has not been refused and
  // can still be chosen.
  const isInvalid = row.valid === false
  // The spinner and the check mark belong to the selected row, during and after its check. The
  // warning appears on a refused row whether or not it is selected. With no mark the string is
  // empty and the span is left out.
  const mark = clsx(
    isSelected && choice.waitResponse && 'show-spinner p-icon-spinner',
    isSelected && !choice.waitResponse && row.valid && 'show-valid p-icon-check-circle',
    isInvalid && 'show-invalid p-icon-warning',
  )
  return (
    <Tick
      group="ovTenantSelection"
      className="ov-google-tenant"
      checked={isSelected}
      disabled={isInvalid}
      onChange={() => choice.handleTenantItemDidSelect(row.url)}
    >
      <bdi>{row.url || lang.google.tenantSelect.missingName}</bdi>
      {mark && <span className={mark} aria-hidden="true" />}
    </Tick>
  )
})

interface CustomTenantFormProps {
  choice: TenantChoice
  onHelp: () => void
  onClose: () => void
}

const CustomTenantForm = observer(function CustomTenantForm({ choice, onHelp, onClose }: CustomTenantFormProps) {
  const { addCustomTenant: texts, invalidTenantError } = lang.google.tenantSelect
  const [customValue, setCustomValue] = useState('')
  const handleSubmit = async (event: FormEvent) => {
    event.preventDefault()
    // A refused address gives false, which keeps the form open with the typed text, and the error
    // comes from choice.showError. Only an accepted one closes the drawer.
    if (await choice.addTenantOnVerify(customValue)) onClose()
  }
  // Key presses bubble up, so Escape works from the field and the buttons alike. Closing unmounts
  // the form and drops the typed address.
  return (
    <form
      className="ov-account-form"
      noValidate
      onSubmit={handleSubmit}
      onKeyDown={({ key }) => key === 'Escape' && onClose()}
    >
      <TextField
        label={texts.newWebsiteLbl}
        inputMode="url"
        placeholder={`${texts.placeholder}...`}
        value={customValue}
        error={choice.showError ? invalidTenantError : undefined}
        onChange={setCustomValue}
      />
      <div className="button-group mod-end">
        <Button buttonType={3} icon="p-icon-angle-double-left" text={texts.backLbl} action={onClose} />
        <Button
          buttonType={3}
          wrapperCls="mod-icon"
          icon="p-icon-question-circle"
          tooltip={texts.helpHeader}
          action={onHelp}
        />
        <Button buttonType={1} type="submit" text={texts.addLbl} isLoading={choice.waitResponse} />
      </div>
    </form>
  )
})

/**
 * Stands outside the hidden block, so it is visible while the form is not. Going back reopens the
 * custom form, not the plain list.
 */
function TenantSelectionHelp({ onBack }: { onBack: () => void }) {
  const { helpHeader, helpDescription } = lang.google.tenantSelect.addCustomTenant
  return (
    <div className="ov-account-form tenant-selection-help-page">
      <h1>{helpHeader}</h1>
      <p>{helpDescription}</p>
      <ul className="ov-muted">
        {EXAMPLES.map((address) => (
          <li key={address}>{address}</li>
        ))}
      </ul>
      <Button icon="p-icon-chevron-left" text={lang.security.login.goBack} action={onBack} />
    </div>
  )
}
