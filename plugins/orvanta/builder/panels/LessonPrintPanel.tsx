/*
 * Prints the whole lesson or one card by mounting a frame that loads the lesson printer's route.
 * Submitting first asks whether the server has every edit and sets the frame's address only then.
 * While that address is set the panel is busy; once the frame reports that it has printed, the
 * address is cleared, which removes the frame and allows another print.
 */
import { useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { withQuery } from '#foundation/rest/request.ts'
import { ROUTES } from '#foundation/routing/ROUTES.ts'
import { showRefusal } from '#lesson/commands/sendEdit.ts'
import type { Card, Lesson } from '#lesson/model/Lesson.ts'
import { Tick } from '#ui-kit/elements/choices/Tick.tsx'
import { PrintFrame } from '#ui-kit/media/PrintFrame.tsx'
import { PRINTED_LESSON, printedCards } from '../print/printedCards.ts'
import { Panel } from './Panel.tsx'

interface LessonPrintPanelProps {
  lesson: Lesson
  card?: Card
  /** Tells whether the server has every edit: the printed page reads the lesson from there. */
  onWillPrint: () => Promise<boolean>
  onCancel: () => unknown
}

export function LessonPrintPanel({ lesson, card, onWillPrint, onCancel }: LessonPrintPanelProps) {
  const [isOneCard, setOneCard] = useState(false)
  const [printerUrl, setPrinterUrl] = useState<string>()
  const texts = lang.lesson.builder.print
  // Undefined means the whole lesson, both for the address and for whether printing is possible.
  const cardId = isOneCard ? card?.id : undefined

  const handleSubmit = async () => {
    // Returning before the address is set means that no frame is mounted and the panel stays
    // usable for another try.
    if (!(await onWillPrint())) return showRefusal(texts.notSaved)
    // A frame can't load the very address of the page around it.
    const page = withQuery(location.pathname + location.search, { print: true })
    // The empty list disappears when flattened, so no slash is left at the end: lesson "a" with
    // card "b" gives "a/b", without a card just "a".
    setPrinterUrl(`${page}#!/${ROUTES.LESSON_PRINTER}/${[lesson.id, cardId ?? []].flat().join('/')}`)
  }
  // With nothing to print in the lesson this is 0 and blocks printing all cards; a single chosen
  // card can still be printed.
  const count = printedCards(lesson).length
  return (
    <Panel
      title={lang.tools.print}
      submitText={lang.tools.print}
      canSubmit={Boolean(cardId) || count > 0}
      isBusy={Boolean(printerUrl)}
      onSubmit={handleSubmit}
      onCancel={onCancel}
    >
      <div>
        <Tick group="cards" checked={!isOneCard} onChange={() => setOneCard(false)}>
          {stringFormat(texts.allCards, count)}
        </Tick>
        <Tick group="cards" checked={isOneCard} disabled={!card} onChange={() => setOneCard(true)}>
          {texts.thisCard}
        </Tick>
      </div>
      <p className="ov-muted ov-small">{texts.hint}</p>
      {printerUrl && (
        <PrintFrame
          printerUrl={printerUrl}
          printerWrapperClass={PRINTED_LESSON}
          onEntityDidPrint={() => setPrinterUrl(undefined)}
        />
      )}
    </Panel>
  )
}
