import type { ReactNode } from 'react'
import { MissingContent } from '#ui-kit/elements/states/MediaPlaceholder.tsx'
import { CardView, type CardViewProps } from './CardView.tsx'
import { Fallible } from './Fallible.tsx'
import { CARD_VIEW_MODE } from './modes.ts'

/**
 * A card in small: a picture of it, without frames, players or editors. Many stand on one page, as the answers to a poll do,
 * and one that can't be drawn leaves it the others.
 */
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

  private readonly renderMissing = () => (
    <div style={this.box}>
      <MissingContent />
    </div>
  )

  override render() {
    return (
      <div className="ov-card-thumbnail" inert>
        <Fallible record={this.props.model} fallback={this.renderMissing}>
          <Drawn draw={() => super.render()} />
        </Fallible>
      </div>
    )
  }
}

/** Draws within what catches its errors. */
const Drawn = ({ draw }: { draw(): ReactNode }) => draw()

export default ThumbnailCard
