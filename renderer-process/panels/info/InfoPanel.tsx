/*
 * Shows a panel with an icon, a heading, a text and perhaps buttons for the reason that `infoType`
 * gives. The reason picks a function from `infos`, which is called while the panel is drawn and
 * puts the translated texts together with the icon and the actions. The buttons lead back to
 * `onWebAppOpen` or act on the web application's window directly.
 */
import { logService } from '#common/LogService.ts'
import { application } from '#common/shell/application.ts'
import { i18n } from '#common/shell/i18n.ts'
import { WINDOW_ID } from '#common/shell/windowId.ts'
import { EmptyState } from '../../components/EmptyState.tsx'
import { Panel } from '../../components/panel/Panel.tsx'
import { ShellButton } from '../../components/ShellButton.tsx'
import type { WheelPanelProps } from '../panelProps.ts'
import { INFO_TYPE, type InfoType } from './INFO_TYPE.ts'

interface Info {
  title: string
  icon: string
  heading: string
  text: string
  wrapperCls?: string
  /**
   * The first button is drawn with type 1, those after it with type 2, so the order here decides
   * which one stands out. The text is also the React key and must differ within a panel.
   */
  buttons?: Array<{ text: string; action: () => void }>
}

export interface InfoPanelProps extends WheelPanelProps {
  infoType?: InfoType
  /** Opens the web application after all. */
  onWebAppOpen?: () => void
}

/** Says why the wheel can't do just now what was asked of it. */
export function InfoPanel({ infoType, onWebAppOpen = () => {} }: InfoPanelProps) {
  // Both a missing `infoType` and one without an entry end at `nothing`, so the destructuring has
  // an object to read from in either case.
  const {
    title,
    icon,
    heading,
    text,
    wrapperCls,
    buttons = [],
  }: Info = (infoType && infos[infoType]?.(onWebAppOpen)) || nothing
  return (
    <Panel title={title} panelSize={InfoPanel.panelSize}>
      <EmptyState wrapperCls={wrapperCls} animation="zoomIn" icon={icon} headingText={heading} bodyText={text} />
      {buttons.map((button, index) => (
        <ShellButton key={button.text} type={index === 0 ? 1 : 2} {...button} />
      ))}
    </Panel>
  )
}
InfoPanel.panelSize = 'medium' as const

/**
 * Without such a window each step is skipped and the click does nothing.
 */
function showWebApp(): void {
  const window = application().windows.get(WINDOW_ID.ORVANTA)
  window?.show()
  window?.restore()
  window?.focus()
}

/**
 * The window's module is loaded with the click. The one `catch` covers a failed load as well as a
 * failed close, and the panel itself shows neither.
 */
function closeWebApp(): void {
  const closing = import('../../windows/orvanta/OrvantaWindow.ts').then(({ OrvantaWindow }) =>
    OrvantaWindow.closeOrvanta(),
  )
  closing.catch((error) => logService.error('InfoPanel -> closeWebApp', error))
}

const nothing: Info = { title: '', icon: '', heading: '', text: '' }

/**
 * Functions rather than finished objects, so the texts are looked up when a panel is drawn and not
 * when the module loads. The `Record` makes the compiler ask for an entry for each new `InfoType`.
 */
const infos: Record<InfoType, (openWebApp: () => void) => Info> = {
  [INFO_TYPE.SESSION_IN_PROGRESS]: (openWebApp) => {
    const { title, headline, message, open } = i18n.components.panels.Info.sessionInProgress
    const buttons = [{ text: open, action: openWebApp }]
    return { title, icon: 'p-icon-user-group', heading: headline, text: message, buttons }
  },
  [INFO_TYPE.OV_OPEN]: () => {
    const { title, headline, message, show, close } = i18n.components.panels.Info.orvantaOpen
    return {
      title,
      icon: 'p-icon-desktop',
      heading: headline,
      text: message,
      buttons: [
        { text: close, action: closeWebApp },
        { text: show, action: showWebApp },
      ],
    }
  },
  [INFO_TYPE.UNSUPPORTED_CARD]: () => {
    const { title, headline, message } = i18n.components.panels.Info.unsupportedCard
    return { title, icon: 'p-icon-send-to-device', heading: headline, text: message }
  },
  [INFO_TYPE.NO_NETWORK]: () => {
    const { title, heading, text } = i18n.components.panels.Info.noNetwork
    return { title, icon: 'p-icon-warning', heading, text, wrapperCls: 'mod-warning' }
  },
  // There is no heading of its own for this case: the title of the network panel serves as both
  // title and heading, and the text comes from the sign-in errors.
  [INFO_TYPE.NO_SCHOOL]: () => {
    const { title } = i18n.components.panels.Info.noNetwork
    const text = i18n.errors.login.unreachable
    return { title, icon: 'p-icon-warning', heading: title, text, wrapperCls: 'mod-warning' }
  },
}
