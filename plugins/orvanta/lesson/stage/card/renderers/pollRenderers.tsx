/*
 * Draws poll cards for the stage, the strip of thumbnails and the builder. The first two pass all
 * their props on to a component held in guests, while the builder's card draws a button of its
 * own. Their shared base class meets the Renderer contract with methods that do nothing, so
 * callers needn't ask which kind of card they hold.
 */
import { Component, type ComponentType, type ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { MissingContent } from '#ui-kit/elements/states/MediaPlaceholder.tsx'
import { Fallible } from '../Fallible.tsx'
import { guests } from '../guests.ts'
import type { Renderer, RendererProps } from './CardRendererFactory.ts'

/** A poll card has no components to edit, but answers like any card. */
abstract class PollRenderer extends Component<RendererProps> implements Renderer {
  async flushPendingComponentChanges(): Promise<void> {}

  /**
   * Resolves to undefined, so a caller has to cope with getting no picture.
   */
  async requestScreenshot(): Promise<void> {}

  handleSelectionDidClear(): void {}

  /**
   * The guest gets the props unchanged, with MissingContent as the fallback around it.
   */
  protected renderGuest(Guest: ComponentType<RendererProps>): ReactNode {
    return (
      <Fallible record={this.props.model} fallback={() => <MissingContent />}>
        <Guest {...this.props} />
      </Fallible>
    )
  }
}

export class PollCard extends PollRenderer {
  /**
   * The guest is looked up at each render, not when the module loads, so one that is put into
   * guests later is still found.
   */
  override render(): ReactNode {
    return this.renderGuest(guests.PollingCard)
  }
}

export class PollThumbnail extends PollRenderer {
  override render(): ReactNode {
    return this.renderGuest(guests.PollingThumbnailCard)
  }
}

/** In the builder a poll card only leads to its results. */
export class PollBuilderCard extends PollRenderer {
  override render(): ReactNode {
    // Without a width or height the inline style leaves that side to the style sheet.
    const { width, height, onShowPreviewMode } = this.props
    return (
      <div className="ov-poll-builder-card" style={{ width, height }}>
        <span className="p-icon-results-bars" aria-hidden="true" />
        <h2>{lang.pollingCard.pollResultsTitle}</h2>
        <div className="button-demo">
          <Button buttonType={1} text={lang.pollingCard.pollViewResults} action={() => onShowPreviewMode?.()} />
        </div>
      </div>
    )
  }
}
