/*
 * Lets a seller choose a range of days, searches for her sales in it and shows totals and a list
 * that grows as she scrolls. The dates, the results and the loading flag live in one
 * `SalesSearch`, which the observers here read and the controls change. Choosing a date alone
 * doesn't search: that takes the button, and scrolling then adds pages to the same search.
 */
import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { schoolNow } from '#foundation/utils/schoolTime.ts'
import { MARKET_LABELS } from '#marketplace/orders/MARKET_LABELS.ts'
import type { Sale } from '#tenant-server/contract/marketplace.ts'
import { Accordion, AccordionContent, AccordionHeader, AccordionInner } from '#ui-kit/elements/accordions/Accordion.tsx'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { heightBelow, NEAR_END } from '#ui-kit/elements/lists/nearEnd.ts'
import { EmptyState } from '#ui-kit/elements/states/EmptyState.tsx'
import { DatePicker } from '#ui-kit/pickers/dates/DatePicker.tsx'
import { Money, MoneyCell, ProductType, shortDate } from './parts.tsx'
import { SalesSearch } from './SalesSearch.ts'

/**
 * Months count from 0, so this is 1 May 2016, at midnight local time.
 */
const EARLIEST = new Date(2016, 4, 1).getTime()

/** A seller's sales in the days that she chooses, with their totals. */
export default observer(function SalesAndEarningsView() {
  const texts = lang.user.editAccount.salesAndEarnings
  // The function form creates one search for the life of the view, not one for each render.
  const [search] = useState(() => new SalesSearch())
  // Worked out on each render, so that the latest day moves on while the view stays open.
  const limits = { min: EARLIEST, max: schoolNow() }
  // A picker that gives no time leaves the date as it was. Scrolling may call `fetchNextPage` many
  // times near the end, which is harmless as that method returns while a page is loading or when
  // none is left.
  return (
    <>
      <div className="ov-section-form__line search-form">
        <DatePicker
          {...limits}
          label={texts.filterStartDateLbl}
          value={search.startDate}
          onChange={(time) => time && search.setStartDate(time)}
        />
        <DatePicker
          {...limits}
          label={texts.filterEndDateLbl}
          value={search.endDate}
          onChange={(time) => time && search.setEndDate(time)}
        />
        <Button
          buttonType={1}
          icon="p-icon-search"
          text={texts.searchButtonLabel}
          isLoading={search.isLoading}
          action={search.search}
        />
      </div>
      <div
        className="search-results ov-account-scroller"
        onScroll={({ currentTarget }) => heightBelow(currentTarget) < NEAR_END && search.fetchNextPage()}
      >
        <SalesResults search={search} />
      </div>
    </>
  )
})

/**
 * Taking `results` and `isLoading` apart in the parameters still happens during the observed
 * render, so changes to them draw this again.
 */
const SalesResults = observer(function SalesResults({ search: { results, isLoading } }: { search: SalesSearch }) {
  const texts = lang.user.editAccount.salesAndEarnings
  // No results means that no search was made yet, that its first page is still loading or that it
  // failed. While it loads nothing is shown, so the invitation to search doesn't flash up.
  if (!results)
    return (
      !isLoading && (
        <EmptyState wrapperCls="p-icon-search" title={texts.emptyHeaderTxt} description={texts.emptyDescriptionTxt} />
      )
    )
  // Here a search was answered, but without sales.
  if (results.items.length === 0)
    return (
      <EmptyState
        wrapperCls="p-icon-line-chart"
        title={texts.emptyResultsHeaderTxt}
        description={texts.emptyResultsDescriptionTxt}
      />
    )
  // The totals come from the server's answer and aren't summed from the rows, which may be only
  // the first pages.
  return (
    <>
      <div className="summary ov-section-form__line">
        <MoneyCell label={texts.summaryTotalSalesLabel} amount={results.totalSales} />
        <MoneyCell label={texts.summaryTotalEarningsLabel} amount={results.totalEarnings} />
      </div>
      <ul className="ov-list resources">
        {results.items.map((sale) => (
          <SaleItem key={sale.orderCode} sale={sale} />
        ))}
      </ul>
    </>
  )
})

/**
 * Each row keeps its own open state, so several can be open at once.
 */
function SaleItem({ sale }: { sale: Sale }) {
  const { salesAndEarnings: texts, viewReceipt } = lang.user.editAccount
  const [toggled, setToggled] = useState(false)
  const line = (term: string, amount: number, className?: string) => (
    <div className={className}>
      <dt>{term}</dt>
      <dd>
        <Money amount={amount} />
      </dd>
    </div>
  )
  return (
    <li className="item">
      <Accordion wrapperCls="sales-earnings-accordion" idx={sale.orderCode} onItemToggled={() => setToggled(!toggled)}>
        <AccordionInner title={sale.productTitle} toggled={toggled}>
          <AccordionHeader>
            <span className="ov-grow">
              <b className="resource-info-title">{sale.productTitle}</b>
              <span className="ov-account-row__meta">
                <ProductType type={sale.productType || undefined} />
                {shortDate(sale.purchasedOn)}
              </span>
            </span>
            <Money amount={sale.earnings} />
          </AccordionHeader>
          <AccordionContent>
            <dl className="sales-earnings-details">
              <div>
                <dt>{viewReceipt.paypalTransactionId}</dt>
                <dd>{sale.transactionId ?? MARKET_LABELS.PAYMENT_STATUS_LABEL.PENDING}</dd>
              </div>
              {line(texts.priceHeader, sale.price)}
              {line(texts.commissionHeader, sale.commission - sale.extraFee)}
              {line(texts.feeHeader, sale.extraFee)}
              {line(texts.deductionHeader, sale.commission)}
              {line(texts.yourEarningsHeader, sale.earnings, 'earnings-green')}
            </dl>
          </AccordionContent>
        </AccordionInner>
      </Accordion>
    </li>
  )
}
