/*
 * Shows the product's name, version and installation date as a list of facts. The version comes
 * from the host and the date from the caller, while the back button only calls the parent.
 */
import { i18n } from '#common/shell/i18n.ts'
import { FactList } from '#ui-kit/elements/FactList.tsx'
import { Panel } from '../../components/panel/Panel.tsx'
import { PanelSection } from '../../components/panel/PanelSection.tsx'
import { host } from '../../host.ts'
import { DateUtils } from '../../utils/DateUtils.ts'
import type { SubPanelProps } from './SubPanelProps.ts'

export interface AboutPanelProps extends SubPanelProps {
  /** In milliseconds. */
  firstRunDate?: number
}

/**
 * Without a firstRunDate the current day is shown, taken anew at each render.
 */
export function AboutPanel({ panelSize = '', onBackClick, firstRunDate = Date.now() }: AboutPanelProps) {
  const texts = i18n.components.panels.About
  // An empty releaseTag counts as none, and the row then shows version.
  const { version, releaseTag } = host.info
  return (
    <Panel title={texts.title} panelSize={panelSize} buttons={[{ icon: 'angle-left', action: () => onBackClick?.() }]}>
      <PanelSection title={texts.aboutTheSoftware}>
        <FactList
          className="about-rows"
          facts={[
            [texts.productName, 'Orvanta Desktop'],
            [texts.productVersion, releaseTag || version],
            [texts.productInstallationDate, DateUtils.format(firstRunDate, DateUtils.FORMAT.SHORT_DATE)],
          ]}
        />
      </PanelSection>
    </Panel>
  )
}
