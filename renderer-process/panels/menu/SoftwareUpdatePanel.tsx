import { useEffect, useState } from 'react'
import type { Preferences } from '#main-process/services/preferences.ts'
import { Panel } from '../../components/panel/Panel.tsx'
import { PanelSection } from '../../components/panel/PanelSection.tsx'
import { i18n } from '../../services/i18n.ts'
import { logService } from '../../services/LogService.ts'
import { preferencesService } from '../../services/preferencesService.ts'
import type { MenuListPanelProps } from '../panelProps.ts'
import type { SubPanelProps } from './SubPanelProps.ts'

export interface PreferencesPanelProps extends SubPanelProps, Pick<MenuListPanelProps, 'onPreferencesChange'> {}

export function SoftwareUpdatePanel({ panelSize = '', onBackClick, onPreferencesChange }: PreferencesPanelProps) {
  const [{ automaticallyUpdate = false }, change] = usePreferences(onPreferencesChange)
  const texts = i18n.components.panels
  return (
    <Panel
      title={texts.SoftwareUpdates.title}
      panelSize={panelSize}
      buttons={[{ icon: 'angle-left', action: () => onBackClick?.() }]}
    >
      <PanelSection title={texts.Preferences.softwareUpdatesTitle}>
        <label className="checkbox-column">
          <input
            type="checkbox"
            checked={automaticallyUpdate}
            onChange={() => change('automaticallyUpdate', !automaticallyUpdate)}
          />
          {texts.Preferences.automaticallyUpdateLabel}
        </label>
      </PanelSection>
    </Panel>
  )
}

type Change = <Key extends keyof Preferences>(key: Key, value: Preferences[Key]) => Promise<void>

/** The preferences as they were when the panel opened, none when they can't be read, and a way to change them. */
export function usePreferences(
  onPreferencesChange: MenuListPanelProps['onPreferencesChange'],
): [preferences: Preferences, change: Change] {
  const [preferences, setPreferences] = useState<Preferences>({})
  useEffect(() => {
    preferencesService.readPreferences().then(setPreferences, (error) => logService.error('usePreferences', error))
  }, [])
  const change: Change = async (key, value) => {
    const changed = { ...preferences, [key]: value }
    setPreferences(changed)
    // Only this one: another window may have changed the others meanwhile.
    await preferencesService
      .changePreferences({ [key]: value })
      .catch((error) => logService.error('usePreferences', error))
    onPreferencesChange?.(key, value, changed)
  }
  return [preferences, change]
}
