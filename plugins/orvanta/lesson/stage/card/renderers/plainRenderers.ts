import { CardView, type CardViewProps } from '../CardView.tsx'
import { CARD_VIEW_MODE } from '../modes.ts'
import { ThumbnailCard } from '../ThumbnailCard.tsx'

/** A card to look at and listen to; nothing on it can be changed. */
export class StaticCardRenderer extends CardView {
  static override readonly defaultProps: CardViewProps = { mode: CARD_VIEW_MODE.STATIC, interactiveEnable: true }
}

/** A student's own copy of a card. */
export class LearnerCardRenderer extends CardView {
  static override readonly defaultProps: CardViewProps = {
    mode: CARD_VIEW_MODE.LEARNER,
    editable: true,
    textEditable: true,
    interactiveEnable: true,
  }
}

export class PlannerThumbnailCard extends ThumbnailCard {
  static override readonly defaultProps = { ...ThumbnailCard.defaultProps, mode: CARD_VIEW_MODE.PLANNER_THUMB }
}

/** The class sees these too, so what a card hides at first is hidden here. */
export class PresenterThumbnailCard extends ThumbnailCard {
  static override readonly defaultProps = { ...ThumbnailCard.defaultProps, mode: CARD_VIEW_MODE.PRESENTER_THUMB }
}
