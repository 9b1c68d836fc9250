/*
 * Lists a user's orders page by page and opens a receipt over the list. The row's button hands its
 * order id up to the list's owner, which keeps it as state and shows the dialog for as long as one
 * is set.
 */
import { useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { MARKET_LABELS } from '#marketplace/orders/MARKET_LABELS.ts'
import { ReceiptDialog } from '#marketplace/orders/ReceiptDialog.tsx'
import { productRoute } from '#marketplace/product/addresses.ts'
import { ProfileService } from '#marketplace/publishing/ProfileService.ts'
import type { OrderRecord } from '#tenant-server/contract/marketplace.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { EmptyState } from '#ui-kit/elements/states/EmptyState.tsx'
import { Money, ScrolledList, shortDate } from './parts.tsx'

/** What a user has bought, the newest first, each with its receipt. */
export function PurchaseHistory() {
  const texts = lang.user.editAccount.purchases
  // Both the order to show and whether the dialog is open: closing it sets undefined, which
  // unmounts it.
  const [orderId, setOrderId] = useState<string>()
  // The rows get `setOrderId` itself as `onReceipt`, so that one dialog serves the whole list. The
  // sort is fixed here, since each page must be cut from the same order of purchases.
  return (
    <>
      <ScrolledList<OrderRecord>
        idProperty="orderId"
        itemClass={Purchase}
        itemProps={{ onReceipt: setOrderId }}
        empty={
          <EmptyState
            wrapperCls="p-icon-shopping-cart"
            title={texts.emptyHeaderTxt}
            description={texts.emptyDescriptionTxt}
          />
        }
        dataService={(pageNumber, pageSize) =>
          ProfileService.getPurchases({ pageNumber, pageSize, sortField: 'purchaseDate', sortDirection: 'DESC' })
        }
      />
      {orderId && <ReceiptDialog orderId={orderId} onClose={() => setOrderId(undefined)} />}
    </>
  )
}

/**
 * One row for an order, which may hold several products: each title has its own link, while date,
 * total and payment status belong to the order as a whole.
 */
function Purchase({ item: order, onReceipt }: { item: OrderRecord; onReceipt: (orderId: string) => void }) {
  return (
    <li className="ov-account-row">
      <div className="ov-grow">
        {/* The only way back to what has left the marketplace since. */}
        {order.items.map(({ productId, title }) => (
          <b key={productId}>
            <a href={`#!${productRoute(productId)}`}>{title}</a>
          </b>
        ))}
        <div className="ov-account-row__meta">
          <span>{shortDate(order.purchaseDate)}</span>
          <Money amount={order.totalPrice} currency={order.currencyCode} />
          <span>{MARKET_LABELS.PAYMENT_STATUS_LABEL[order.paymentStatus]}</span>
        </div>
      </div>
      <Button
        buttonType={3}
        icon="p-icon-file-text"
        text={lang.user.editAccount.viewReceipt.title}
        action={() => onReceipt(order.orderId)}
      />
    </li>
  )
}
