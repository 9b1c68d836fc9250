/*
 * Shows the menu rows, and above them the signed-in user's avatar or else the logo. A row either
 * acts directly, as signing out and quitting do, or sets a flag in `shown` that lets a sub-panel
 * slide in over the stack. The settings panel gets its rows from here too, so panels opened from
 * it use the same flags. A back button clears the flag of its own panel and uncovers whatever lies
 * beneath.
 */
import { type ReactElement, useEffect, useState } from 'react'
import { i18n } from '#common/shell/i18n.ts'
import { Avatar } from '../../components/Avatar.tsx'
import { Logo } from '../../components/Logo.tsx'
import { Panel } from '../../components/panel/Panel.tsx'
import { Transition } from '../../components/Transition.tsx'
import { host } from '../../host.ts'
import { type ShellUser, userService } from '../../services/userService.ts'
import { leaveDesk, quit } from '../../utils/quit.ts'
import type { MenuListPanelProps } from '../panelProps.ts'
import { AboutPanel } from './AboutPanel.tsx'
import { firstRunDate } from './firstRunDate.ts'
import { HelpPanel } from './HelpPanel.tsx'
import { LanguagePanel } from './LanguagePanel.tsx'
import { type MenuItem, MenuRows } from './MenuRows.tsx'
import { SettingsListPanel } from './SettingsListPanel.tsx'
import { SoftwareUpdatePanel } from './SoftwareUpdatePanel.tsx'
import { signOut } from './signOut.ts'

type SubPanel = 'settings' | 'about' | 'softwareUpdate' | 'language' | 'help'

/** The teacher's menu. Its sub-panels lie over it and over each other. */
export function MenuListPanel({ onLoginClick, onLogoutComplete, onPreferencesChange }: MenuListPanelProps) {
  const user = useUser()
  // One flag per panel instead of a single name, so that panels can be open on top of each other.
  // Settings and then language gives { settings: true, language: true }; going back from language
  // clears that flag and settings is still there.
  const [shown, setShown] = useState<Partial<Record<SubPanel, boolean>>>({})
  const { panelSize } = MenuListPanel
  const texts = i18n.components.panels.MenuList.menu
  const open = (name: SubPanel) => () => setShown({ ...shown, [name]: true })
  const back = (name: SubPanel) => ({ panelSize, onBackClick: () => setShown({ ...shown, [name]: false }) })

  // Read anew at each render, not held as state: a change in the service shows once something
  // makes the menu render again.
  const { isLoggedIn } = userService
  // MenuRows uses the icon as the row's key and as the mark of a running action, so no two rows of
  // a list may share one.
  const menuListItems: MenuItem[] = [
    { icon: 'sign-in', text: texts.logIn, isHidden: isLoggedIn, action: () => onLoginClick?.() },
    { icon: 'wrench', text: texts.settings, action: open('settings') },
    { icon: 'question-circle', text: texts.help, action: open('help') },
    {
      icon: 'sign-out',
      text: texts.logOut,
      isHidden: !isLoggedIn,
      // The order matters: a refusal from leaveDesk ends it before anything is cleared, and the
      // caller hears of the logout after signOut has settled. MenuRows awaits this promise, so the
      // icon turns until then.
      action: async () => {
        if (!(await leaveDesk())) return
        await signOut()
        onLogoutComplete?.()
      },
    },
    { icon: 'power-off', text: texts.quit, action: quit },
  ]
  const settingsListItems: MenuItem[] = [
    { icon: 'cloud-download', text: texts.softwareUpdate, action: open('softwareUpdate') },
    { icon: 'language', text: texts.language, action: open('language') },
    { icon: 'info-circle', text: texts.about, action: open('about') },
  ]
  // Later entries lie over earlier ones, so settings must come before the panels that its rows
  // open. These elements are created even while hidden, so firstRunDate() runs, and may store the
  // date, as soon as the menu renders.
  const subPanels: Array<[name: SubPanel, panel: ReactElement]> = [
    ['settings', <SettingsListPanel key="settings" {...back('settings')} menuItems={settingsListItems} />],
    ['about', <AboutPanel key="about" {...back('about')} firstRunDate={firstRunDate()} />],
    ['softwareUpdate', <SoftwareUpdatePanel key="softwareUpdate" {...back('softwareUpdate')} />],
    ['language', <LanguagePanel key="language" {...back('language')} onPreferencesChange={onPreferencesChange} />],
    ['help', <HelpPanel key="help" {...back('help')} />],
  ]

  const { version, releaseTag } = host.info
  return (
    <div className="panel-stack">
      <Panel title={i18n.components.panels.MenuList.title} panelSize={panelSize} wrapperCls="menu-panel">
        {user ? <Avatar user={user} /> : <Logo isStacked wrapperCls="fadeInDown" />}
        <MenuRows items={menuListItems} />
        <p className="menu-version">
          {user && <span className="p-icon-logo-orvanta" aria-hidden="true" />}
          v. {releaseTag || version}
        </p>
      </Panel>
      {subPanels.map(([name, panel]) => (
        <Transition key={name} name="slide" covers>
          {shown[name] && panel}
        </Transition>
      ))}
    </div>
  )
}
MenuListPanel.panelSize = 'large' as const

/**
 * Undefined until the service answers, and for good if it fails: the empty handler swallows the
 * rejection, and the logo stays in place of the avatar.
 */
function useUser(): ShellUser | undefined {
  const [user, setUser] = useState<ShellUser>()
  useEffect(() => {
    // Who isn't signed in has no user, and the menu says so.
    if (userService.isLoggedIn) userService.getUser().then(setUser, () => {})
  }, [])
  return user
}
