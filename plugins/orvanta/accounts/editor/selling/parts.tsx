/*
 * Draws amounts, short dates and product types for the account editor, and wraps a paged list in a
 * scrolling box of its own. MoneyCell goes through Money, so a labelled amount and a bare one get
 * the same format and the same default currency. ScrolledList passes its box on to RetryingList,
 * which takes the element itself as its scroll container.
 */
import { type JSXElementConstructor, type ReactNode, useState } from 'react'
import { FormatCurrency } from '#foundation/locale/FormatCurrency.tsx'
import { DateFormatter } from '#foundation/utils/DateFormatter.ts'
import { CURRENCY } from '#marketplace/publishing/listingRules.ts'
import { TypeLabel } from '#marketplace/storefront/TypeLabel.tsx'
import { typeLabelOf } from '#marketplace/storefront/typeLabelOf.ts'
import type { DataListProps } from '#ui-kit/elements/lists/DataList.tsx'
import { RetryingList } from '../../setup/page/SetupList.tsx'

export const PAGE_SIZE = 30

export const shortDate = (time: number) => DateFormatter.format(time, 'SHORT_DATE')

/**
 * An amount left undefined is drawn as 0, so a cell whose figure hasn't arrived looks like one
 * that holds nothing.
 */
export function Money({ amount = 0, currency = CURRENCY }: { amount?: number; currency?: string }) {
  return (
    <span className="money-display ov-num">
      <FormatCurrency currency={currency}>{amount}</FormatCurrency>
    </span>
  )
}

/** An amount below its name. */
export function MoneyCell({ label, amount }: { label: string; amount?: number }) {
  return (
    <div className="money-cell">
      <span className="money-label">{label}</span>
      <Money amount={amount} />
    </div>
  )
}

/** A product's icon and the name of its type. */
export function ProductType({ type = 'LESSON' }: { type?: string }) {
  return <TypeLabel item={{ objectType: type }} text={typeLabelOf(type)} />
}

interface ScrolledListProps<Row extends object> extends DataListProps<Row> {
  itemClass: JSXElementConstructor<never>
  empty: ReactNode
}

/** Rows of which none is selected, read on while they are scrolled. */
export function ScrolledList<Row extends object>(props: ScrolledListProps<Row>) {
  // State rather than a ref, because storing the element has to render again: the list gets null
  // at first and the real box once that is mounted.
  const [scroller, setScroller] = useState<HTMLElement | null>(null)
  // The caller's props are spread last, so one with the same name as a setting here, such as
  // pageSize, wins over it.
  return (
    // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard scrolls it
    <div ref={setScroller} className="ov-account-scroller" tabIndex={0}>
      <RetryingList<Row>
        listClass="ov-account-rows"
        pageSize={PAGE_SIZE}
        autoSelectFirstItem={false}
        scrollContainer={scroller}
        {...props}
      />
    </div>
  )
}
