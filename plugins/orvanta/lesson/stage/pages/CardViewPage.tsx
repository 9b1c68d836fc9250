/*
 * Loads one card by the id in the route and draws it on a read-only stage. The stage gets a lesson
 * made up of that card alone, so there is no other card to turn to.
 */
import './pages.css'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import type { RouteProps } from '#foundation/routing/AppRoutes.tsx'
import { Preloader } from '#foundation/routing/Preloader.tsx'
import { CardService } from '../../model/CardService.ts'
import { CardStage } from '../card/CardStage.tsx'
import { CARD_VIEW_MODE } from '../card/modes.ts'
import { NotOpened } from './NotOpened.tsx'

/** One card by its id, as large as the window. */
export default function CardViewPage({ params: [cardId = ''] }: RouteProps) {
  const { value: card, hasFailed } = useLoaded(cardId, () => CardService.getCardById(cardId))
  // Asked before the missing card: a load that failed without a value would otherwise stay at the
  // preloader.
  if (hasFailed) return <NotOpened />
  if (!card) return <Preloader />
  return (
    <main className="ov-stage-page">
      <CardStage readOnly mode={CARD_VIEW_MODE.STATIC} cards={[card]} lesson={{ cards: [card] }} />
    </main>
  )
}
