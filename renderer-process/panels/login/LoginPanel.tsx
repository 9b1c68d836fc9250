/*
 * Shows either why a wanted panel needs a sign-in, with one button, or the forms themselves. The
 * caller chooses with `emptyState`; the button only reports the click, and the caller has to
 * switch over. In the forms, `showTenantForm` decides between the school's address and the
 * sign-in, and `hasTenant` whether there is a sign-in to go back to.
 */
import { useRef, useState } from 'react'
import { i18n } from '#common/shell/i18n.ts'
import { EmptyState } from '../../components/EmptyState.tsx'
import { Panel } from '../../components/panel/Panel.tsx'
import { PanelSection } from '../../components/panel/PanelSection.tsx'
import { ShellButton } from '../../components/ShellButton.tsx'
import { tenantService } from '../../services/tenantService.ts'
import { LOGIN_EMPTY_STATE, type LoginEmptyState, type LoginPanelProps } from '../panelProps.ts'
import { LoginTenantForms } from './LoginTenantForms.tsx'
import './login.css'

/** The wheel's sign-in: first what it is good for, when a panel needs it, then the forms. */
export function LoginPanel({
  emptyState = false,
  selectedTenant: givenTenant,
  onLoginSuccess,
  onEmptyStateLoginClick,
  onCloseRequest,
}: LoginPanelProps) {
  // An empty `givenTenant` falls back to the stored school as well. Later changes of the prop have
  // no effect, as the state is set up only once.
  const [selectedTenant, setSelectedTenant] = useState(() => givenTenant || tenantService.tenant)
  // Without a school there is nowhere to sign in, so the address comes first.
  const [showTenantForm, setShowTenantForm] = useState(!selectedTenant)
  // A save and the way back to the sign-in form come in one go, before the state has changed.
  const hasTenant = useRef(Boolean(selectedTenant))
  const { panels } = i18n.components
  // An `emptyState` without an entry gives no reason; the panel then has the title of the sign-in
  // and empty texts.
  const reason = emptyState ? reasons[emptyState]?.() : undefined

  // At the first start, cancelling the address form finds `hasTenant.current` false and closes the
  // panel. After a save the same call finds it true and shows the sign-in form.
  const handleToggleTenantForm = (isShown: boolean) => {
    if (hasTenant.current) setShowTenantForm(isShown)
    else onCloseRequest?.()
  }
  // Takes the school from `tenantService`, so it has to be stored there before this is called.
  const handleTenantSave = () => {
    hasTenant.current = true
    setSelectedTenant(tenantService.tenant)
  }

  // Leads from the address form to the sign-in if a school is known, and closes the panel
  // otherwise. While a reason is shown no form is visible, so it closes then even if
  // `showTenantForm` is true.
  const goBack = () => (showTenantForm && !reason ? handleToggleTenantForm(false) : onCloseRequest?.())

  return (
    <Panel
      title={reason?.title ?? panels.Login.title}
      panelSize={LoginPanel.panelSize}
      buttons={[{ icon: 'angle-left', action: goBack }]}
      wrapperCls="login"
    >
      <PanelSection fullHeight>
        {emptyState === false ? (
          <>
            {showTenantForm && <p>{panels.startup.activateByLogin.tenantParagraph1}</p>}
            <LoginTenantForms
              useRecommendedTenant
              showTenantForm={showTenantForm}
              selectedTenant={selectedTenant}
              loginFormProps={{ showResetOption: true, showRegisterOption: true }}
              onToggleTenantForm={handleToggleTenantForm}
              onTenantSave={handleTenantSave}
              onLoginSuccess={onLoginSuccess}
            />
          </>
        ) : (
          <>
            <EmptyState
              animation="zoomIn"
              icon={reason?.icon ?? ''}
              headingText={reason?.headline ?? ''}
              bodyText={reason?.message}
            />
            <ShellButton type={1} style="full" text={panels.Login.form.loginButton} action={onEmptyStateLoginClick} />
          </>
        )}
      </PanelSection>
    </Panel>
  )
}
LoginPanel.panelSize = 'large' as const

interface Reason {
  title: string
  icon: string
  headline: string
  message: string
}

/** What the wanted panel is called and what the teacher needs the sign-in for. */
const reasons: Record<LoginEmptyState, () => Reason> = {
  // The title comes from the panel that was wanted, headline and message from the sign-in's texts.
  // They are read when the panel is drawn.
  [LOGIN_EMPTY_STATE.SEND]: () => {
    const { Login, Send } = i18n.components.panels
    return { title: Send.title, icon: 'p-icon-send-to-device', ...Login.emptyState.sendScreenshot }
  },
  [LOGIN_EMPTY_STATE.CLASSES]: () => {
    const { Class, Login } = i18n.components.panels
    return { title: Class.title, icon: 'p-icon-user-group', ...Login.emptyState.classes }
  },
  [LOGIN_EMPTY_STATE.POLL]: () => {
    const { Login, Poll } = i18n.components.panels
    return { title: Poll.title, icon: 'p-icon-poll', ...Login.emptyState.polling }
  },
}
