/*
 * Lets the teacher switch automatic updates on or off with one checkbox. The value lives in
 * usePreferences, whose change function shows the new value at once and then stores that single
 * key.
 */
import { i18n } from '#common/shell/i18n.ts'
import { Panel } from '../../components/panel/Panel.tsx'
import { PanelSection } from '../../components/panel/PanelSection.tsx'
import { type PreferencesPanelProps, usePreferences } from './usePreferences.ts'

export function SoftwareUpdatePanel({ panelSize = '', onBackClick, onPreferencesChange }: PreferencesPanelProps) {
  // Until the preferences are read, or when they can't be, the object is empty; the default keeps
  // the checkbox controlled and unticked.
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
