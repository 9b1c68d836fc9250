import { useLoaded } from '#foundation/components/useLoaded.ts'
import type { RouteProps } from '#foundation/routing/AppRoutes.tsx'
import { Preloader } from '#foundation/routing/Preloader.tsx'
import { getCardSize } from '#lesson/model/cardSizes.ts'
import type { Card, Lesson } from '#lesson/model/Lesson.ts'
import { getBuilderLesson } from '#lesson/model/LessonFactory.ts'
import { CARD_VIEW_MODE } from '#lesson/stage/card/modes.ts'
import { scaleToFit } from '#lesson/stage/card/placeCard.ts'
import { CardRendererFactory } from '#lesson/stage/card/renderers/CardRendererFactory.ts'
import { NotOpened } from '#lesson/stage/pages/NotOpened.tsx'
import { backgroundAddress } from '#lesson/stage/views/addresses.ts'
import { readPicture } from '#lesson/stage/views/groundOf.ts'
import { PRINTED_LESSON, printedCards, printedComponents, sheetsOf } from './printedCards.ts'
import './print.css'

/** What fits both A4 and US Letter, turned sideways, inside the margins. */
const PAGE = { width: 980, height: 710 }

/** A lesson's cards, or the one that the second parameter names, each on a page of its own. */
export default function LessonPrinterPage({ params: [lessonId = '', cardId] }: RouteProps) {
  const { value: lesson, hasFailed } = useLoaded(lessonId, () => load(lessonId, cardId))
  if (hasFailed || lesson === null || lesson?.deleted) return <NotOpened />
  if (!lesson) return <Preloader />
  return (
    <main className={PRINTED_LESSON}>
      <h1 className="ov-hidden-label">{lesson.name}</h1>
      {printedCards(lesson, cardId).flatMap((card) =>
        sheetsOf(card).map((sheet) => <PrintedCard key={`${card.id} ${sheet.components[0]?.id}`} card={sheet} />),
      )}
    </main>
  )
}

/** Text goes by the picture behind it, so paper must not come first. */
async function load(lessonId: string, cardId: string | undefined): Promise<Lesson | null | undefined> {
  const lesson = await getBuilderLesson(lessonId)
  if (lesson && !lesson.deleted) {
    const pictures = printedCards(lesson, cardId).flatMap((card) => backgroundAddress(card) || [])
    await Promise.all(pictures.map(readPicture))
  }
  return lesson
}

function PrintedCard({ card }: { card: Card }) {
  const Renderer = CardRendererFactory.create(CARD_VIEW_MODE.STATIC, card.type)
  const size = getCardSize(card)
  const scale = scaleToFit(size, PAGE)
  const background = backgroundAddress(card)
  const model = { ...card, components: printedComponents(card) }
  const room = { width: size.width * scale, height: size.height * scale }
  return (
    <section className="ov-printed-card">
      <Renderer {...{ model, ...room }} mode={CARD_VIEW_MODE.STATIC} interactiveEnable={false} />
      {/* The print frame waits for pictures, but knows of no backgrounds. */}
      {background && <img src={background} alt="" hidden />}
    </section>
  )
}
