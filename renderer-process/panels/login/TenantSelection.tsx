/*
 * Shows a form for a school's address and saves the school only after the address has been
 * checked. On mount a proposal is asked for and fills the field if that is still empty; typing
 * drops the proposal for later submits. A submit takes the field's text, or waits for the proposal
 * if there is none, sends it through tenantService and hands the result to authService before it
 * tells the parent. Two refs carry what a pending submit must read at its latest value.
 */
import { type FormEvent, useEffect, useId, useRef, useState } from 'react'
import { logService } from '#common/LogService.ts'
import { i18n } from '#common/shell/i18n.ts'
import { ShellButton } from '../../components/ShellButton.tsx'
import { authService } from '../../services/authService.ts'
import { tenantService } from '../../services/tenantService.ts'
import { backEndAddress } from '../../utils/backEndAddress.ts'
import { displayTenant } from '../../utils/displayTenant.ts'
import { ErrorMessages } from './ErrorMessages.tsx'
import { explainSilence } from './loginErrors.ts'
import { proposeTenant } from './proposeTenant.ts'

export interface TenantSelectionProps {
  selectedTenant?: string
  /** Suggests a school to who hasn't chosen one. */
  useRecommendedTenant?: boolean
  showCancel?: boolean
  onTenantDidChange?: (typed: string) => unknown
  onTenantSave?: () => unknown
  onCancel?: () => unknown
}

/** The address of the school, which must answer before it is kept. */
export function TenantSelection(props: TenantSelectionProps) {
  const { useRecommendedTenant = false, showCancel = true, onTenantDidChange, onTenantSave, onCancel } = props
  const id = useId()
  // The prop only seeds the state; a later change of it doesn't reach the field.
  const [selectedTenant, setSelectedTenant] = useState(props.selectedTenant ?? '')
  const [error, setError] = useState<string | null>(null)
  const [isChecking, setIsChecking] = useState(false)
  // A ref rather than state, because a submit that still waits for its answer must see an unmount
  // that came after its render.
  const isGone = useRef(false)
  /** Until something else is typed. */
  const proposal = useRef<Promise<string>>(undefined)
  const texts = i18n.components.panels.TenantSelection

  useEffect(
    () => () => {
      isGone.current = true
    },
    [],
  )
  // biome-ignore lint/correctness/useExhaustiveDependencies: the form proposes a school once, when it is shown
  useEffect(() => {
    // Who types already needs no proposal.
    proposal.current = proposeTenant(selectedTenant, useRecommendedTenant)
    // The updater looks at the text of that moment, so a proposal that arrives late leaves typed
    // text alone.
    void proposal.current.then((tenant) => setSelectedTenant((typed) => typed || tenant))
  }, [])

  const handleTenantDidChange = (typed: string) => {
    // An emptied field has to be told as missing, so a submit may no longer fall back on the
    // proposal.
    proposal.current = undefined
    onTenantDidChange?.(typed)
    setSelectedTenant(typed)
  }
  const handleSubmit = async (event: FormEvent) => {
    event.preventDefault()
    if (isChecking) return
    setError(null)
    setIsChecking(true)
    try {
      // The proposal may be there before the field shows it; awaiting it gives the submit that
      // same school.
      const typed = displayTenant(selectedTenant || ((await proposal.current) ?? ''))
      if (!typed.trim()) {
        setIsChecking(false)
        return setError(i18n.errors.login.tenantEmpty)
      }
      const tenant = backEndAddress(await tenantService.checkTenantAddress(typed))
      // Whoever has left the form keeps the earlier school.
      if (isGone.current) return
      authService.chooseSchool(tenant)
      onTenantSave?.()
    } catch (failure) {
      logService.warn('TenantSelection -> no school answers', failure)
      setError(explainSilence(failure))
    }
    // Also needed after a success, as the parent may leave the form open.
    setIsChecking(false)
  }

  return (
    <form className="login-form" onSubmit={handleSubmit}>
      <div className="form-row">
        <input
          className="form-control"
          dir="ltr"
          value={displayTenant(selectedTenant)}
          placeholder={texts.placeholder}
          aria-label={texts.placeholder}
          aria-invalid={error !== null || undefined}
          aria-describedby={error === null ? undefined : id}
          // biome-ignore lint/a11y/noAutofocus: the address is all that this form asks for
          autoFocus
          autoCapitalize="none"
          autoComplete="off"
          inputMode="url"
          spellCheck={false}
          onChange={({ target }) => handleTenantDidChange(target.value)}
        />
        <ErrorMessages id={id} messages={error === null ? [] : [error]} />
      </div>
      <div className="login-buttons">
        {showCancel && <ShellButton text={texts.cancel} action={onCancel} />}
        <ShellButton type={1} htmlType="submit" text={texts.save} isLoading={isChecking} disabled={isChecking} />
      </div>
    </form>
  )
}
