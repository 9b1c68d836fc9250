/*
 * Shows three rows of help, each a picture with its text. It leaves CardOverlay free to close on
 * Escape or a press beside it, and a double click on the panel closes it too, all through the same
 * onClose.
 */
import { lang } from '#foundation/locale/lang.ts'
import doubleTap from '../pictures/doubleTap.svg'
import dragBubble from '../pictures/dragBubble.svg'
import dragCanvas from '../pictures/dragCanvas.svg'
import { CardOverlay, type OverlayProps } from './CardOverlay.tsx'

export function PollingHelpPanel(props: OverlayProps) {
  const { help } = lang.pollingCard
  const rows = [
    [doubleTap, help.doubleTap],
    [dragBubble, help.dragBubble],
    [dragCanvas, help.dragCanvas],
  ]
  return (
    <CardOverlay {...props} label={lang.presenter.pollCanvas.help} wrapperCls="mod-help" onDoubleClick={props.onClose}>
      {rows.map(([picture, text]) => (
        <p key={text} className="polling-help-row">
          <img src={picture} alt="" draggable={false} /> {text}
        </p>
      ))}
    </CardOverlay>
  )
}
