import { useEffect, useState } from 'react'
import { logService } from '#common/LogService.ts'
import type { Preferences } from '#main-process/services/preferences.ts'
import { preferencesService } from '../../services/preferencesService.ts'
import type { MenuListPanelProps } from '../panelProps.ts'
import type { SubPanelProps } from './SubPanelProps.ts'

export interface PreferencesPanelProps extends SubPanelProps, Pick<MenuListPanelProps, 'onPreferencesChange'> {}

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
