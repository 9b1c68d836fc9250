/*
 * Switches between the form for the school's address and the sign-in there. It holds no state:
 * each form asks for the other through `onToggleTenantForm`, and the caller passes the new value
 * back in.
 */
import { LoginForm, type LoginFormProps } from './LoginForm.tsx'
import { TenantSelection, type TenantSelectionProps } from './TenantSelection.tsx'

export interface LoginTenantFormsProps
  extends Pick<TenantSelectionProps, 'selectedTenant' | 'showCancel' | 'useRecommendedTenant' | 'onTenantSave'>,
    Pick<LoginFormProps, 'onLoginSuccess'> {
  /** The address form instead of the sign-in form. */
  showTenantForm?: boolean
  loginFormProps?: LoginFormProps
  tenantFormProps?: TenantSelectionProps
  /** Called with the new value of `showTenantForm`. */
  onToggleTenantForm?: (showTenantForm: boolean) => unknown
}

/** The sign-in at a school, or the choice of another one. */
export function LoginTenantForms({
  selectedTenant,
  showTenantForm = false,
  showCancel = true,
  useRecommendedTenant = false,
  loginFormProps,
  tenantFormProps,
  onToggleTenantForm,
  onTenantSave,
  onLoginSuccess,
}: LoginTenantFormsProps) {
  const toggle = () => onToggleTenantForm?.(!showTenantForm)
  if (showTenantForm) {
    return (
      <TenantSelection
        {...tenantFormProps}
        selectedTenant={selectedTenant}
        showCancel={showCancel}
        useRecommendedTenant={useRecommendedTenant}
        onCancel={toggle}
        onTenantSave={() => {
          // The save is reported before the switch, since `LoginPanel` closes instead of switching
          // as long as it knows of no school.
          onTenantSave?.()
          toggle()
        }}
      />
    )
  }
  if (!selectedTenant) return null
  // The named props come after the spread and win, so an `onLoginSuccess` within `loginFormProps`
  // has no effect.
  return (
    <LoginForm
      {...loginFormProps}
      selectedTenant={selectedTenant}
      onEditTenantClick={toggle}
      onLoginSuccess={onLoginSuccess}
    />
  )
}
