/*
 * Loads a seller's payout figures once for the panel and lays them out as a table, with a column
 * for each period and a row for each kind of amount. The table is drawn at once, and a failed load
 * is told in a message beside it.
 */
import { useEffect } from 'react'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showError } from '#foundation/notices/showNotice.ts'
import { ProfileService } from '#marketplace/publishing/ProfileService.ts'
import { MoneyCell } from './parts.tsx'

/** Sales and earnings of this month and of this year. */
export function PayoutInformationPanel() {
  const texts = lang.user.editAccount.payoutInformation
  const { value, hasFailed } = useLoaded('own', ProfileService.getPayoutInformation)
  // An effect, so that the message comes when the load fails and not again with each render.
  useEffect(() => {
    if (hasFailed) showError(lang.user.editAccount.payoutInformation.fetchError)
  }, [hasFailed])
  // Until the figures are there `value` is undefined, and the cells get no amount.
  const row = (field: 'sales' | 'earnings', label: string) => (
    <tr>
      {(['mtdSalesEarnings', 'ytdSalesEarnings'] as const).map((period) => (
        <td key={period}>
          <MoneyCell label={label} amount={value?.[period][field]} />
        </td>
      ))}
    </tr>
  )
  return (
    <div className="payout-information">
      <table className="payout-table">
        <caption>{texts.salesAndEarningsHeader}</caption>
        <thead>
          <tr>
            <th className="payout-header">{texts.mtdHeader}</th>
            <th className="payout-header">{texts.ytdHeader}</th>
          </tr>
        </thead>
        <tbody>
          {row('sales', texts.totalSalesLabel)}
          {row('earnings', texts.totalEarningsLabel)}
        </tbody>
      </table>
    </div>
  )
}
