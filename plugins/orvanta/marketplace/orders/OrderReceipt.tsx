/*
 * Lays out one order as a receipt: a list of facts, a table with a single item row, and a total.
 * The order comes in as a prop, but the buyer's name is read from UserContext at the moment of
 * drawing, so the user has to be loaded by then. Nothing is fetched here, which lets the dialog
 * and the print page draw the same receipt.
 */
import './receipt.css'
import { formatNumber } from '#foundation/locale/formatNumber.ts'
import { lang } from '#foundation/locale/lang.ts'
import { UserContext } from '#foundation/users/UserContext.ts'
import { DateFormatter } from '#foundation/utils/DateFormatter.ts'
import type { OrderRecord } from '#tenant-server/contract/marketplace.ts'
import { isPaidStatus } from '../product/MARKETING_CONSTANTS.ts'
import { typeLabelOf } from '../storefront/typeLabelOf.ts'

/** The receipt of an order, for the screen and for paper. */
export function OrderReceipt({ order }: { order: OrderRecord }) {
  const texts = lang.user.editAccount.viewReceipt
  // Without a user both names are empty and the receipt is still drawn.
  const { firstName = '', lastName = '' } = UserContext.user() ?? {}
  // The row shows the first item. With no items, `item` is undefined: the title stays blank and
  // the price counts as 0.
  const [item] = order.items
  // An empty product type falls back to LESSON too, not only a missing one.
  const type = item?.productType || 'LESSON'
  // Amounts show only while the payment status counts as paid; before that each price, the total
  // included, reads "-".
  const priceOf = (amount = 0) => (isPaidStatus(order.paymentStatus) ? `$${formatNumber(amount, 2)}` : '-')
  // The labels also serve as React keys below, so no two of them may be the same.
  const facts = [
    [texts.userNameLabel, `${firstName} ${lastName}`],
    [texts.orderNumberLabel, order.orderCode],
    [texts.paypalTransactionId, order.senderTransactionId],
    [texts.orderDateLabel, DateFormatter.format(order.purchaseDate, 'SHORT_DATE')],
  ]
  return (
    <div className="order-receipt">
      <div className="order-receipt__logo">
        <img src="images/logos/logo-orvanta-white.png" alt="Orvanta" />
      </div>
      <h2>{texts.receiptTitle}</h2>
      <p className="order-desc">{texts.receiptDesc}</p>
      <dl>
        {facts.map(([label, value]) => (
          <div key={label}>
            <dt>{label}</dt>
            <dd>{value}</dd>
          </div>
        ))}
      </dl>
      <table className="ov-num">
        <thead>
          <tr>
            <th colSpan={5}>{texts.nameHeader}</th>
            <th>{texts.typeHeader}</th>
            <th>{texts.quantityHeader}</th>
            <th>{texts.priceHeader}</th>
            <th>{texts.subtotalHeader}</th>
          </tr>
        </thead>
        <tbody>
          <tr>
            <td colSpan={5}>{item?.title}</td>
            <td>{typeLabelOf(type)}</td>
            <td>1</td>
            <td>{priceOf(item?.price)}</td>
            <td>{priceOf(item?.price)}</td>
          </tr>
        </tbody>
        <tfoot>
          <tr>
            <td colSpan={7} />
            <th scope="row">{texts.totalLabel}</th>
            <td>{priceOf(order.totalPrice)}</td>
          </tr>
        </tfoot>
      </table>
    </div>
  )
}
