/*
 * Lets the teacher draw on a note's card inside a small lesson of its own, made of a segment and
 * that card. The stage sends its events to a local controller, whose changes render the panel
 * again, and each render reads the card from it anew. A drawing leaves through onDone: by the
 * button, or when the panel unmounts while it is still active. Cancelling only calls onClose, and
 * once active is false nothing is stored any more.
 */
import { useEffect, useEffectEvent, useLayoutEffect, useReducer, useState } from 'react'
import { CARD_TYPE } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { lang } from '#foundation/locale/lang.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { LocalLessonEditingController } from '#lesson/commands/LocalLessonEditingController.ts'
import type { NewCard } from '#lesson/model/Lesson.ts'
import { openCard } from '#lesson/model/storedForm.ts'
import { CardStage } from '#lesson/stage/card/CardStage.tsx'
import { CARD_VIEW_MODE } from '#lesson/stage/card/modes.ts'
import { flushPendingChanges } from '#lesson/stage/card/pendingChanges.ts'
import { SimpleScribbleToolbar } from '#lesson/stage/card/SimpleScribbleToolbar.tsx'
import { PEN_MODE, PenState } from '#lesson/stage/ink/PenState.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { useHeld } from '#ui-kit/elements/inputs/useHeld.ts'
import { type BubbleRecord, DEFAULT_CARD_STYLES } from '../model/BubbleRecord.ts'
import { CardOverlay, type OverlayProps } from './CardOverlay.tsx'

/** A thinner line would vanish in the bubble. */
const PEN_WIDTH = 12

interface ScribbleProps extends OverlayProps {
  bubble: BubbleRecord
  onDone(card: NewCard): void
}

/** A note's drawing. It keeps out of the page's lesson stores, which hold the polling card under it. */
export function BubbleScribblePanel({ bubble, onDone, ...overlay }: ScribbleProps) {
  // There is none in the first render, as an effect makes it. The stage waits for it, while the
  // frame and its buttons are already there.
  const controller = useOwnCard(bubble.card)
  const card = controller?.getCurrentCard()
  const { done, cancel } = lang.pollingCard.scribble
  useEffect(widenPen, [])
  const handleDone = () => {
    // Whatever the stage still holds back has to reach the controller first. The card is then read
    // again, as the one from the last render may lack the latest strokes.
    flushPendingChanges()
    const { id, styles, components = [] } = controller?.getCurrentCard() ?? {}
    // An empty card isn't handed on, so a press on the button without a drawing does the same as
    // cancelling.
    if (components.length > 0) onDone({ id, styles, components })
    else overlay.onClose()
  }
  // Depends on active, so that a cancelled drawing isn't stored after all when the panel has faded
  // out and unmounts.
  const isDrawn = overlay.active && Boolean(card?.components?.length)
  useHeld(isDrawn, handleDone)
  // The cleanup below is set up once, at the first render, when nothing is drawn yet. An effect
  // event lets it see isDrawn and handleDone as they were last rendered.
  const keepDrawing = useEffectEvent(() => {
    if (isDrawn) handleDone()
  })
  // Another device may turn to the next card meanwhile. As with a note's words, what is there is stored.
  useLayoutEffect(() => () => keepDrawing(), [])
  return (
    <CardOverlay {...overlay} isInsistent label={lang.presenter.pollCanvas.draw} wrapperCls="mod-scribble">
      <div className="bubble-scribble-room">
        {controller && (
          <CardStage
            annotateEnable
            reportsAtOnce
            mode={CARD_VIEW_MODE.LEARNER}
            cards={[card]}
            selectedCard={card}
            onCardEvent={controller.handleCardEvent}
            onComponentEvent={controller.handleComponentEvent}
          />
        )}
      </div>
      <footer className="results-preview-footer ov-buttons">
        <SimpleScribbleToolbar onChange={widenPen} />
        <span className="ov-grow" />
        <Button text={cancel} action={overlay.onClose} />
        <Button buttonType={1} text={done} action={handleDone} />
      </footer>
    </CardOverlay>
  )
}

/**
 * An eraser gets 48, a pen 12. The width lives in the shared PenState, so it is set on opening and
 * again after each change in the toolbar.
 */
function widenPen(): void {
  PenState.penWidth = PenState.penMode === PEN_MODE.ERASER ? 4 * PEN_WIDTH : PEN_WIDTH
}

/** Edits the card as the only one of a lesson that never leaves the panel. */
function useOwnCard(given: NewCard | undefined): LocalLessonEditingController | undefined {
  // Keeps the card that the panel was opened with. A later one from outside neither builds a new
  // controller nor drops what is being drawn.
  const [base] = useState(given)
  const [controller, setController] = useState<LocalLessonEditingController>()
  // The count itself isn't read. Raising it renders again, which is how a change in the controller
  // reaches the stage.
  const [, onChange] = useReducer((count: number) => count + 1, 0)
  useEffect(() => {
    const segment = openCard({ type: CARD_TYPE.SEGMENT, ordinal: 0 })
    const place = { type: CARD_TYPE.TEACHER, ordinal: 1, segment: { id: segment.id } }
    // The order of the spreads matters: a note's own styles replace the default ones, but its
    // type, ordinal and segment give way to those of this small lesson. The segment comes first,
    // as the card needs its id.
    const card = openCard({ styles: DEFAULT_CARD_STYLES, ...base, ...place })
    const own = new LocalLessonEditingController({
      lesson: { id: generateHouseId(), cards: [segment, card] },
      onChange,
    })
    own.setDefaultCardSelection()
    setController(own)
    // On unmounting, React cleans up layout effects before this one, so the last drawing is read
    // while the controller still exists.
    return () => own.destroy()
  }, [base])
  return controller
}
