/*
 * Loads a game by its activity id and shows it as a player or a thumbnail, depending on the card's
 * mode and flags. The state of the loading decides first: a failure gives the missing-content
 * sign, and pending data a spinner or a hidden mark. Changes in the player come back as a
 * component event, though only where the game is interactive.
 */
import { type ReactNode, type Ref, Suspense } from 'react'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { LoadingSpinner } from '#ui-kit/elements/states/loading.tsx'
import { MissingContent } from '#ui-kit/elements/states/MediaPlaceholder.tsx'
import { STANDARD_CARD_SIZE } from '../../model/cardSizes.ts'
import { CardComponentWrapper } from '../card/CardComponentWrapper.tsx'
import { guests } from '../card/guests.ts'
import { CARD_MODES, THUMB_MODES } from '../card/modes.ts'
import type { Photographable, ViewProps } from '../card/ViewProps.ts'
import { toPixels } from '../geometry/toPixels.ts'

/** A game on a card: its player, or a still picture of it. */
export function LearningActivityComponentView({ ref, ...view }: ViewProps & { ref?: Ref<Photographable> }) {
  const { model, mode, interactiveEnable = false, sneakPeekEnable } = view
  const { learningActivityId: id = '', desktopLessonFolder } = model.blob
  const { value: data, hasFailed } = useLoaded(id, () =>
    guests.loadActivity(id, view.urlPrefix ?? '', desktopLessonFolder),
  )
  // Each side falls back on its own: a game 400 wide without a height gets 400 by the standard
  // height.
  const size = {
    width: toPixels(model.styles.width) ?? STANDARD_CARD_SIZE.width,
    height: toPixels(model.styles.height) ?? STANDARD_CARD_SIZE.height,
  }

  function handleActivityDidChange(): void {
    if (interactiveEnable) view.onComponentEvent({ type: COMPONENT_TYPE.LEARNINGACTIVITY })
  }

  function renderContent(): ReactNode {
    const { ActivityPlayer, ActivityThumbnail } = guests
    const isPlayed = mode === CARD_MODES.BUILDER || interactiveEnable || sneakPeekEnable
    // Asked before the data, because a failed load without data would otherwise go on looking like
    // a pending one.
    if (hasFailed) return <MissingContent />
    if (!data) return isPlayed ? <Loading /> : <span hidden data-unfinished />
    if (!isPlayed) return <ActivityThumbnail {...size} data={data} isListed={THUMB_MODES.has(mode)} />
    // In the builder or a sneak peek without interaction the player is still mounted, but starts
    // disabled.
    const player = { ...size, data, disableOnStart: !interactiveEnable, onChange: handleActivityDidChange }
    return (
      <div className={interactiveEnable ? 'ov-live-content' : 'ov-still-content'}>
        <Suspense fallback={<Loading />}>
          <ActivityPlayer ref={ref} {...player} />
        </Suspense>
      </div>
    )
  }

  return (
    <CardComponentWrapper view={view} style={size}>
      {renderContent()}
    </CardComponentWrapper>
  )
}

/** A phone may need seconds for a game, and an empty card would look like a mistake. */
function Loading() {
  return (
    <div className="ov-content-loading" data-unfinished>
      <LoadingSpinner />
    </div>
  )
}
