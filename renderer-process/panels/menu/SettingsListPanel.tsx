/*
 * Shows the rows it is given under the settings title, with a back button. It holds no state: the
 * menu builds the rows, and their actions open further panels over this one.
 */
import { i18n } from '#common/shell/i18n.ts'
import { Panel } from '../../components/panel/Panel.tsx'
import { type MenuItem, MenuRows } from './MenuRows.tsx'
import type { SubPanelProps } from './SubPanelProps.ts'

export interface SettingsListPanelProps extends SubPanelProps {
  menuItems?: MenuItem[]
}

export function SettingsListPanel({ menuItems = [], onBackClick, panelSize = 'large' }: SettingsListPanelProps) {
  return (
    <Panel
      title={i18n.components.panels.MenuList.menu.settings}
      panelSize={panelSize}
      buttons={[{ icon: 'angle-left', action: () => onBackClick?.() }]}
    >
      <MenuRows items={menuItems} />
    </Panel>
  )
}
