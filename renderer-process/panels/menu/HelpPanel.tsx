/*
 * Lists links to help pages and contacts. HelpLink looks up the address of one page in the shared
 * settings and renders nothing where there is none, so the settings decide which rows appear. A
 * click hands the address to system.openExternal.
 */
import { i18n } from '#common/shell/i18n.ts'
import { type HelpPage, sharedSettings } from '#common/shell/sharedSettings.ts'
import { Link } from '../../components/Link.tsx'
import { Panel } from '../../components/panel/Panel.tsx'
import { PanelSection } from '../../components/panel/PanelSection.tsx'
import { system } from '../../services/system.ts'
import type { SubPanelProps } from './SubPanelProps.ts'

/**
 * The first section's title depends on the address of the videos, like their link; without it the
 * row of the support website can stand there alone.
 */
export function HelpPanel({ panelSize = '', onBackClick }: SubPanelProps) {
  const texts = i18n.components.panels.Help
  return (
    <Panel title={texts.title} panelSize={panelSize} buttons={[{ icon: 'angle-left', action: () => onBackClick?.() }]}>
      <PanelSection title={sharedSettings().helpPages.videos && texts.videoHelp}>
        <HelpLink page="videos" icon="p-icon-youtube-play" text={texts.videoHelpOVD} />
        <HelpLink page="help" icon="p-icon-laptop" text={texts.supportWebsite} />
      </PanelSection>
      <PanelSection title={texts.contactUs}>
        <p>{texts.contactUsTxt}</p>
        <HelpLink page="support" icon="p-icon-envelope-square" text={texts.contactUs} />
        <HelpLink page="facebook" icon="p-icon-facebook-square" text={texts.facebook} />
        <HelpLink page="twitter" icon="p-icon-twitter-square" text={texts.twitter} />
        <HelpLink page="youtube" icon="p-icon-youtube-square" text={texts.youtube} />
        <HelpLink page="google" icon="p-icon-google-plus-square" text={texts.google} />
      </PanelSection>
    </Panel>
  )
}

function HelpLink({ page, icon, text }: { page: HelpPage; icon: string; text: string }) {
  const address = sharedSettings().helpPages[page]
  // A missing or empty address is returned as it is, and React shows nothing for undefined or an
  // empty string.
  return address && <Link wrapperCls="mod-row" icon={icon} text={text} action={() => system.openExternal(address)} />
}
