/*
 * Shows one bubble enlarged over the canvas: its card fitted into the room that is left, its
 * picture, or else its text. Card and picture are checked separately, and the text appears only
 * where neither is there. The footer has the students' names if they may be shown, and the button
 * for the lesson only if the owner passes a handler for it.
 */
import { downloadPath } from '#drive/services/fileAddresses.ts'
import { lang } from '#foundation/locale/lang.ts'
import type { Size } from '#foundation/utils/geometry.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { FittedCard } from '../../FittedCard.tsx'
import { BubblePicture } from '../bubbles/parts.tsx'
import { type BubbleRecord, hasPicture } from '../model/BubbleRecord.ts'
import { CardOverlay, type OverlayProps } from './CardOverlay.tsx'

/** What the panel needs around its picture. */
const FRAME = { width: 80, height: 150 }

interface PreviewProps extends OverlayProps {
  bubble: BubbleRecord
  showNames: boolean
  viewportBounds: Size
  /** None where the lesson can't be changed. */
  onAddToLesson?(): void
}

/** All that a bubble holds, as large as the card allows. */
export function BubblePreviewPanel({ bubble, showNames, viewportBounds, onAddToLesson, ...overlay }: PreviewProps) {
  // A bubble without students gets an empty list, so that the join in the footer gives no names
  // instead of failing.
  const { card, value, students = [] } = bubble
  // A viewport of 1000 by 700 leaves 920 by 550. Only the card is given this room.
  const room = { width: viewportBounds.width - FRAME.width, height: viewportBounds.height - FRAME.height }
  return (
    <CardOverlay {...overlay} label={lang.presenter.pollCanvas.preview} wrapperCls="mod-preview">
      {card && <FittedCard card={card} {...room} />}
      {hasPicture(bubble) && <BubblePicture value={value} toAddress={downloadPath} />}
      {!card && !hasPicture(bubble) && (
        // biome-ignore lint/a11y/noNoninteractiveTabindex: a long text scrolls
        <p className="bubble-preview-text" dir="auto" tabIndex={0}>
          {value?.text}
        </p>
      )}
      <footer className="results-preview-footer ov-buttons">
        <span className="ov-grow">{showNames && students.join(', ')}</span>
        {onAddToLesson && (
          <Button buttonType={1} icon="p-icon-plus" text={lang.pollingCard.addToLesson} action={onAddToLesson} />
        )}
      </footer>
    </CardOverlay>
  )
}
