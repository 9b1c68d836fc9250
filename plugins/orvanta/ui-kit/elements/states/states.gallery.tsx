/*
 * Shows samples of the states in this folder, each under the name of its component. Samples that
 * need state are components themselves, and those with callbacks get a log: called with a name, it
 * returns the function that takes the value to be noted. Two of them put a MountNotifier inside a
 * placeholder, so that the log tells when the content is really mounted.
 */
import { useState } from 'react'
import type { Gallery } from '../../gallery/gallery.ts'
import { Button } from '../buttons/Button.tsx'
import { EmptyBlock } from './EmptyBlock.tsx'
import { EmptyContainer } from './EmptyContainer.tsx'
import { EmptyState } from './EmptyState.tsx'
import { LazyRow } from './LazyRow.tsx'
import { LocalizedDate } from './LocalizedDate.tsx'
import { LoadingBar, LoadingSpinner } from './loading.tsx'
import { MountNotifier } from './MountNotifier.tsx'
import { ProductListEmptyContainer } from './ProductListEmptyContainer.tsx'
import { StageMessage } from './StageMessage.tsx'
import { VisibilityPlaceholder } from './VisibilityPlaceholder.tsx'

/**
 * Months count from zero here, so 4 is May. Noon in UTC falls on the same day in time zones from
 * UTC-12 to UTC+11.
 */
const DAY = Date.UTC(2026, 4, 3, 12)

const gallery: Gallery = {
  LoadingSpinner: () => <LoadingSpinner />,
  // The three stages in turn: still loading, done loading, and done with its content loaded as
  // well.
  LoadingBar: () => (
    <>
      <div className="ov-grow">
        <LoadingBar>Lessons</LoadingBar>
      </div>
      <div className="ov-grow">
        <LoadingBar isDoneLoading>Lessons</LoadingBar>
      </div>
      <div className="ov-grow">
        <LoadingBar isDoneLoading isLoaded>
          Lessons
        </LoadingBar>
      </div>
    </>
  ),
  // EmptyBlock adds no class of its own, so the sample passes "empty-state" along with the icon.
  EmptyBlock: () => (
    <EmptyBlock className="empty-state p-icon-trophy" title="No badges" description="Award the first." />
  ),
  // First with all defaults, then with the class for loading and an icon, centred within a frame.
  EmptyContainer: () => (
    <>
      <EmptyContainer />
      <div className="gallery-frame">
        <EmptyContainer initialLoading iconCls="p-icon-shopping-cart" header="Loading" verticalCentering />
      </div>
    </>
  ),
  EmptyState: () => (
    <EmptyState>
      <Button buttonType={1} text="Clear search" />
    </EmptyState>
  ),
  LazyRow: function LazyRowSample({ log }) {
    // Kept in state and not in a ref, because the section exists only after the first render:
    // setting it renders the rows again, now with the element in place of null.
    const [list, setList] = useState<HTMLElement | null>(null)
    return (
      // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard scrolls it
      <section ref={setList} className="gallery-scroller" tabIndex={0} aria-label="Rows">
        {Array.from({ length: 20 }, (_, row) => (
          <LazyRow
            // biome-ignore lint/suspicious/noArrayIndexKey: the rows never move
            key={row}
            minHeight={56}
            scrollContainer={list}
            rowRenderer={() => (
              <MountNotifier onDidMount={() => log('row')(row)}>
                <div className="list-item">Row {row}</div>
              </MountNotifier>
            )}
          />
        ))}
      </section>
    )
  },
  // The button mounts and unmounts the child, so each press logs one of the two callbacks. Both
  // get the notifier itself as their value.
  MountNotifier: function MountNotifierSample({ log }) {
    const [isShown, setShown] = useState(false)
    return (
      <>
        <Button text={isShown ? 'Hide' : 'Show'} action={() => setShown(!isShown)} />
        {isShown && (
          <MountNotifier onDidMount={log('onDidMount')} onWillUnmount={log('onWillUnmount')}>
            <p>Here</p>
          </MountNotifier>
        )}
      </>
    )
  },
  // The first text stays the same for a given language and time zone, while the second depends on
  // the day on which it is looked at.
  LocalizedDate: () => (
    <>
      <LocalizedDate format="lll">{DAY}</LocalizedDate>
      <LocalizedDate fromNow>{DAY}</LocalizedDate>
    </>
  ),
  // One sample for each way to draw the top: a picture with animation and a link, a small one with
  // another picture, and an icon, which needs no type.
  StageMessage: ({ log }) => (
    <>
      <StageMessage
        type="comment"
        animate
        title="No comments yet"
        bodyText="Be the first to write one."
        linkText="Write"
        onLinkClick={log('onLinkClick')}
      />
      <StageMessage type="image" title="No pictures" small />
      <StageMessage icon="p-icon-trophy" title="No badges" />
    </>
  ),
  // Without props, it shows the storefront's own texts.
  ProductListEmptyContainer: () => <ProductListEmptyContainer />,
  // A card is unmounted when it leaves the view, so scrolling to and fro logs it again each time,
  // whereas a LazyRow stays once drawn. The callbacks are wrapped to log the card's number and not
  // the notifier. The fixed size keeps the scrolling height the same while cards come and go.
  VisibilityPlaceholder: ({ log }) => (
    // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard scrolls it
    <section className="gallery-scroller" tabIndex={0} aria-label="Cards">
      {Array.from({ length: 12 }, (_, card) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the cards never move
        <VisibilityPlaceholder key={card} width={160} height={90}>
          <MountNotifier onDidMount={() => log('in view')(card)} onWillUnmount={() => log('out of view')(card)}>
            Card {card}
          </MountNotifier>
        </VisibilityPlaceholder>
      ))}
    </section>
  ),
}

export default gallery
