import { CardView, type CardViewProps } from './CardView.tsx'
import { CARD_VIEW_MODE } from './modes.ts'

/** A card in small: a picture of it, without frames, players or editors. */
export class ThumbnailCard extends CardView {
  static override readonly defaultProps: CardViewProps = {
    mode: CARD_VIEW_MODE.THUMB,
    editable: false,
    textEditable: false,
    annotateEnable: false,
    interactiveEnable: false,
    sneakPeekEnable: false,
  }

  /** A strip of two hundred cards is drawn again at every edit of one. */
  override shouldComponentUpdate(next: CardViewProps): boolean {
    const { model, width, height, mode, urlPrefix } = this.props
    if (next.width !== width || next.height !== height || next.mode !== mode || next.urlPrefix !== urlPrefix)
      return true
    if (next.model?.id !== model?.id || next.model?.lastModified !== model?.lastModified) return true
    // Two edits may fall into one millisecond, and a card that was loaded again has no stamp: the record itself tells.
    return next.model?.components !== model?.components || next.model?.styles !== model?.styles
  }

  override render() {
    return (
      <div className="ov-card-thumbnail" inert>
        {super.render()}
      </div>
    )
  }
}

export default ThumbnailCard
