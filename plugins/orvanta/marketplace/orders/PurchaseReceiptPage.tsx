/*
 * Loads the order named by the first route parameter and draws its receipt alone, with nothing in
 * its place until the order is there.
 */
import { useLoaded } from '#foundation/components/useLoaded.ts'
import type { RouteProps } from '#foundation/routing/AppRoutes.tsx'
import { UserContext } from '#foundation/users/UserContext.ts'
import { ProfileService } from '../publishing/ProfileService.ts'
import { OrderReceipt } from './OrderReceipt.tsx'

/** A receipt and nothing else, for printing. */
export default function PurchaseReceiptPage({ params: [orderId = ''] }: RouteProps) {
  // OrderReceipt reads the user's name while drawing, so the user must be loaded before the order
  // arrives.
  const { value: order } = useLoaded(orderId, () => UserContext.loaded.then(() => ProfileService.getReceipt(orderId)))
  return <main className="ov-receipt-page">{order && <OrderReceipt order={order} />}</main>
}
