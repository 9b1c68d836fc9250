/*
 * Wraps the card that CardView draws in a container and, when asked, lays one button over it that
 * hands this renderer and its card to onNotesToggle.
 */
import type { ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { CardView } from '../CardView.tsx'
import { CARD_VIEW_MODE } from '../modes.ts'
import { CardControl } from './CardControl.tsx'
import type { RendererProps } from './CardRendererFactory.ts'

/** A presented card on which the teacher also types, with nothing on it but the way to its notes. */
export class PresenterAltCardRenderer extends CardView<RendererProps> {
  static override readonly defaultProps: RendererProps = {
    mode: CARD_VIEW_MODE.PRESENTER,
    editable: true,
    textEditable: true,
    contextMenuEnable: true,
    actionIndicatorEnable: false,
    annotateEnable: false,
    interactiveEnable: true,
    showNotesIcon: false,
  }

  override render(): ReactNode {
    const { showNotesIcon, onNotesToggle } = this.props
    // The button sits 10 pixels in from the card's corner. A negative offset counts as 0, so that
    // the button isn't pushed out of the container: an x of -30 gives left 10, an x of 40 gives
    // left 50.
    const { x, y } = this.offset
    return (
      <div className="card-render-container">
        {super.render()}
        {showNotesIcon && (
          <CardControl
            className="notes"
            icon="p-icon-file-text"
            label={lang.card.stage.notes}
            style={{ left: Math.max(x, 0) + 10, top: Math.max(y, 0) + 10 }}
            onClick={() => onNotesToggle?.(this, this.card)}
          />
        )}
      </div>
    )
  }
}
