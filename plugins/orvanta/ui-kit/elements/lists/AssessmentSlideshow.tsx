/*
 * Shows one item of a list between a previous and a next button, with a summary of the position
 * above it. With several items it keeps the index itself and wraps round at both ends. With one or
 * none, the buttons call the owner instead, which can then swap the item and give the position
 * through `itemNumber` and `itemsCount`.
 */
import clsx from 'clsx'
import { memo, type ReactNode, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { Button } from '../buttons/Button.tsx'

export interface AssessmentSlideshowProps<Item extends object = object> {
  items?: Item[]
  /** Where the owner holds one item at a time, it says how many there are and which this is. */
  itemsCount?: number
  /**
   * Counted from 1. 0 hides the summary, and without a number the slideshow's own index is used.
   */
  itemNumber?: number
  /** Read only at first. */
  startIndex?: number
  wrapperCls?: string
  showNavigate?: boolean
  /**
   * This and `hasNext` only disable the buttons; they are not worked out from the index, because
   * turning wraps round.
   */
  hasPrevious?: boolean
  hasNext?: boolean
  /**
   * Gets an empty object when no item stands at the current index, as in an empty list, so it
   * can't count on any field being there.
   */
  itemRenderer?: (item: Item) => ReactNode
  onNavigationClick?: () => unknown
  /** This and the next are called when there is no other item to turn to. */
  onPreviousClick?: () => unknown
  onNextClick?: () => unknown
}

/** Shows one item of a list at a time. */
export const AssessmentSlideshow = memo(function AssessmentSlideshow({
  items = [],
  itemsCount,
  itemNumber,
  startIndex = 0,
  wrapperCls = '',
  showNavigate = false,
  hasPrevious = true,
  hasNext = true,
  itemRenderer,
  onNavigationClick,
  onPreviousClick,
  onNextClick,
}: AssessmentSlideshowProps<never>) {
  const [currentIndex, setCurrentIndex] = useState(startIndex)
  const { headerSummary, headerSummaryOf } = lang.elementCarousel
  // The owner's numbers come first: item 4 of 9 can be shown while `items` holds a single one.
  // Otherwise index 0 of three items gives 1 and 3.
  const summary = [headerSummary, itemNumber ?? currentIndex + 1, headerSummaryOf, itemsCount ?? items.length].join(' ')
  const turn = (steps: 1 | -1, onAlone?: () => unknown) => {
    // Adding the length keeps the remainder from going negative: from index 0 of three items, a
    // step back gives (0 - 1 + 3) % 3 = 2, and from index 2 a step on gives 4 % 3... that is (2 +
    // 1 + 3) % 3 = 0.
    if (items.length > 1) setCurrentIndex((currentIndex + steps + items.length) % items.length)
    else onAlone?.()
  }
  return (
    <div className={clsx('assessment-slideshow', wrapperCls)}>
      <div className="slideshow-header">
        <span className="prev">
          <Button
            buttonType={4}
            repeats
            icon="p-icon-caret-left"
            tooltip={lang.core.list.previous}
            disabled={!hasPrevious}
            action={() => turn(-1, onPreviousClick)}
          />
        </span>
        <span className="title">
          {itemNumber !== 0 && summary}
          {showNavigate && (
            <Button
              buttonType={3}
              wrapperCls="pager-toggle"
              icon="p-icon-list-ul"
              tooltip={lang.learnerNavigation.title}
              mod="round"
              action={() => onNavigationClick?.()}
            />
          )}
        </span>
        <span className="next">
          <Button
            buttonType={4}
            repeats
            icon="p-icon-caret-right"
            tooltip={lang.core.list.next}
            disabled={!hasNext}
            action={() => turn(1, onNextClick)}
          />
        </span>
      </div>
      <section className="slideshow-content">{itemRenderer?.((items[currentIndex] ?? {}) as never)}</section>
    </div>
  )
})
