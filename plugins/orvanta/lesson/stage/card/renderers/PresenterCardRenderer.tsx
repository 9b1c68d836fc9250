/*
 * Draws a presented card through CardView and sets buttons around it, which report to the caller's
 * callbacks. The toggleZoom prop decides the set: with it come a strip to move by and buttons to
 * close, resize and return to one card; without it come the notes and the action badges. Position,
 * size and zoom belong to the caller, and only the showing of badges is kept here as state.
 * CardControl stops its clicks, so a press on a button doesn't also select the card.
 */
import clsx from 'clsx'
import type { MouseEvent, ReactNode, TouchEvent } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { getRuntime, getTriggerType } from '../../../model/actions/runtime.ts'
import { CardView } from '../CardView.tsx'
import { clientPointOf } from '../floatingCards.ts'
import { CARD_VIEW_MODE } from '../modes.ts'
import { CardControl } from './CardControl.tsx'
import type { RendererProps } from './CardRendererFactory.ts'

/** A presented card with its buttons. On a zoomed stage it is one of several, and can be moved, sized and closed. */
export class PresenterCardRenderer extends CardView<RendererProps, { showActions: boolean }> {
  static override readonly defaultProps: RendererProps = {
    mode: CARD_VIEW_MODE.PRESENTER,
    editable: true,
    textEditable: false,
    actionIndicatorEnable: false,
    annotateEnable: false,
    interactiveEnable: true,
  }

  override state = { showActions: false }

  /**
   * One component with a trigger is enough. Without any, the button that shows the badges is left
   * out.
   */
  get hasActions(): boolean {
    return this.card.components.some((component) => getTriggerType(getRuntime(component)))
  }

  /**
   * Replaces the getter of CardView, so that the badges follow the button's state.
   */
  protected override get showsActionBadges(): boolean {
    return this.state.showActions
  }

  /**
   * Makes the handlers for both mouse and touch, to be spread on the element that is gripped. Only
   * the start is reported, with the card and the point in client coordinates; following the
   * pointer from there is up to the caller.
   */
  private grip(onStart: RendererProps['onMoveStart']) {
    const handlePress = (event: MouseEvent | TouchEvent) => {
      const { x, y } = clientPointOf(event)
      // Keeps the browser from starting a text selection or a drag of its own under the mouse. A
      // touch keeps its default action.
      if (event.type === 'mousedown') event.preventDefault()
      onStart?.(this.card, x, y)
    }
    return { onMouseDown: handlePress, onTouchStart: handlePress }
  }

  override render(): ReactNode {
    const { card, props } = this
    const { toggleZoom, showNotesIcon } = props
    // The container and the actions button both get the class action-icons-off while this is
    // false, so the two change together.
    const { showActions } = this.state
    const texts = lang.card.stage
    return (
      // biome-ignore lint/a11y: brings the card to the front; by keyboard it is chosen in the strip of cards
      <div
        className={clsx('card-render-container', !showActions && 'action-icons-off')}
        hidden={props.hidden}
        style={props.style}
        onClick={() => props.onSelect?.(this, card)}
      >
        {toggleZoom && <div className="card-gutter" {...this.grip(props.onMoveStart)} />}
        {super.render()}
        {toggleZoom && (
          <CardControl
            className="remove"
            icon="p-icon-times"
            label={texts.close}
            onClick={() => props.onCloseToggle?.(this, card)}
          />
        )}
        <CardControl
          className={toggleZoom ? 'zoom-out' : 'zoom-in'}
          icon={toggleZoom ? 'p-icon-expand' : 'p-icon-th-large'}
          label={toggleZoom ? texts.showOne : texts.showSeveral}
          onClick={() => props.onZoomToggle?.(this, card)}
        />
        {toggleZoom ? (
          <CardControl
            className="resize"
            icon="p-icon-arrows-h"
            label={texts.resize}
            {...this.grip(props.onResizeStart)}
          />
        ) : (
          <div className="ov-card-controls">
            {showNotesIcon && (
              <CardControl
                className="notes"
                icon="p-icon-file-text"
                label={texts.notes}
                onClick={() => props.onNotesToggle?.(this, card)}
              />
            )}
            {this.hasActions && (
              <CardControl
                className={clsx('custom', !showActions && 'action-icons-off')}
                icon="p-icon-sign-in"
                label={texts.showActions}
                aria-pressed={showActions}
                onClick={() => this.setState({ showActions: !showActions })}
              />
            )}
          </div>
        )}
      </div>
    )
  }
}
