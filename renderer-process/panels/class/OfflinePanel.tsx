import { i18n } from '#common/shell/i18n.ts'
import { EmptyState } from '../../components/EmptyState.tsx'
import { Panel } from '../../components/panel/Panel.tsx'

/** Stands for a large panel that needs the school while there is no network. */
export function OfflinePanel({ title, reason }: { title: string; reason?: { heading: string; text: string } }) {
  const { heading, text } = reason ?? i18n.components.panels.Info.noNetwork
  return (
    <Panel title={title} panelSize="large">
      <EmptyState
        wrapperCls="mod-warning"
        animation="zoomIn"
        icon="p-icon-warning"
        headingText={heading}
        bodyText={text}
      />
    </Panel>
  )
}
