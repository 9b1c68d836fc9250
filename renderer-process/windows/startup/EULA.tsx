import type { MouseEvent } from 'react'
import { i18n } from '#common/shell/i18n.ts'
import { Window, type WindowProps } from '../../components/Window.tsx'
import { system } from '../../services/system.ts'
import './startup.css'

export interface EULAProps {
  windowProps?: WindowProps
  /** A whole HTML document; nothing when it couldn't be read. */
  agreement?: string
}

export function EULA({ windowProps = {}, agreement }: EULAProps) {
  return (
    <Window {...windowProps}>
      {agreement === undefined ? (
        <p className="startup-text">{i18n.components.panels.startup.eulaUnreadable}</p>
      ) : (
        // biome-ignore lint/a11y/noStaticElementInteractions: the clicks are those of the links in the text
        // biome-ignore lint/a11y/useKeyWithClickEvents: a link that is chosen by key is clicked too
        <div
          className="startup-text"
          // Its language may be another one than the page's.
          dir="auto"
          onClick={openLink}
          onAuxClick={openLink}
          // biome-ignore lint/security/noDangerouslySetInnerHtml: the text comes with the application
          dangerouslySetInnerHTML={{ __html: agreement }}
        />
      )}
    </Window>
  )
}

/** Links lead to the user's browser or mail program, never away from this page. */
function openLink(event: MouseEvent): void {
  event.preventDefault()
  if (event.target instanceof HTMLAnchorElement) void system.openExternal(event.target.href)
}
