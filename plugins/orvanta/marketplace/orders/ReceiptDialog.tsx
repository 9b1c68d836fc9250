/*
 * Fetches a receipt when the dialog opens and shows it with a print button once it has arrived.
 * Printing doesn't use the markup in the dialog: a PrintFrame gets the address of the receipt
 * route, which loads the order for itself. The `printing` flag joins the two, as it mounts the
 * frame, keeps the button busy and is cleared when the frame reports that it has printed.
 */
import { useEffect, useState } from 'react'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showError } from '#foundation/notices/showNotice.ts'
import { ROUTES } from '#foundation/routing/ROUTES.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { PrintFrame } from '#ui-kit/media/PrintFrame.tsx'
import { ModalWindow, ModalWindowBody, ModalWindowFooter } from '#ui-kit/modals/ModalWindow.tsx'
import { ProfileService } from '../publishing/ProfileService.ts'
import { OrderReceipt } from './OrderReceipt.tsx'

/** Shows the receipt of one of the user's orders, and prints it. */
export function ReceiptDialog({ orderId, onClose }: { orderId: string; onClose: () => unknown }) {
  const texts = lang.user.editAccount.viewReceipt
  const { value: item, hasFailed } = useLoaded(orderId, () => ProfileService.getReceipt(orderId))
  const [printing, setPrinting] = useState(false)
  // The notice is a side effect, so it waits for a change of `hasFailed` and isn't repeated by
  // other redraws.
  useEffect(() => {
    if (hasFailed) showError(lang.user.editAccount.viewReceipt.fetchError)
  }, [hasFailed])
  // The Enter key works before the receipt has arrived, when the button isn't there yet. Printing
  // then stays off.
  const print = () => setPrinting(Boolean(item))
  return (
    <ModalWindow title={texts.title} wrapperCls="ov-receipt-dialog" onClose={onClose} onEnter={print}>
      <ModalWindowBody>
        {item && <OrderReceipt order={item} />}
        {printing && (
          <PrintFrame
            printerUrl={`?#/${ROUTES.PURCHASE_RECEIPT}/${orderId}`}
            printerWrapperClass="order-receipt"
            onEntityDidPrint={() => setPrinting(false)}
          />
        )}
      </ModalWindowBody>
      {item && (
        <ModalWindowFooter>
          <Button
            buttonType={1}
            icon="p-icon-print"
            text={texts.printReceiptButtonLabel}
            isLoading={printing}
            action={print}
          />
        </ModalWindowFooter>
      )}
    </ModalWindow>
  )
}
