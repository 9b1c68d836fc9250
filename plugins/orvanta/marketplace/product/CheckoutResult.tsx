/*
 * Reports the end of a checkout to the server once on mounting, and turns the answer into a
 * dialog, a notice or an error. A paid outcome is kept in `paid`, after which the component waits
 * for `awaitCopy` before the receipt can be opened. `state` decides what is on screen, and a retry
 * runs the same request again. The owner must mount it afresh for another order, since a changed
 * `orderId` alone starts nothing.
 */
import { useEffect, useEffectEvent, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { showError, showNotice } from '#foundation/notices/showNotice.ts'
import { errorKeysOf } from '#foundation/rest/post.ts'
import { UserContext } from '#foundation/users/UserContext.ts'
import { MARKET_KEYS, type OrderOutcome } from '#tenant-server/contract/marketplace.ts'
import { MESSAGE_KEYS } from '#tenant-server/contract/paths.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { ModalWindow, ModalWindowBody, ModalWindowFooter } from '#ui-kit/modals/ModalWindow.tsx'
import { ReceiptDialog } from '../orders/ReceiptDialog.tsx'
import { StorefrontService } from '../storefront/StorefrontService.ts'
import { awaitCopy } from './awaitCopy.ts'
import { isPaidStatus } from './MARKETING_CONSTANTS.ts'

/** What the address says after a checkout. Anybody can type it. */
export interface Checkout {
  orderId: string
  /**
   * Only a claim: it goes to the server with the order, and here it decides whether an error may
   * be retried.
   */
  checkoutSuccess: boolean
}

interface CheckoutResultProps extends Checkout {
  /**
   * Called with each outcome the server returns, before the payment is checked, so it can also
   * receive one that is still pending.
   */
  onOrderSuccess: (outcome: OrderOutcome) => unknown
}

const { alreadyBought, paymentRefused, paymentsOff } = MARKET_KEYS
/**
 * Errors that close the checkout; any other error after a claimed success offers a retry.
 */
const REFUSALS: string[] = [alreadyBought, paymentRefused, paymentsOff, MESSAGE_KEYS.accessDenied]

/** Closes a checkout. It speaks of success only when the server says that the order is paid. */
export function CheckoutResult({ orderId, checkoutSuccess, onOrderSuccess }: CheckoutResultProps) {
  // Kept when the copy fails, so the dialog can show the paid order beside the retry button.
  const [paid, setPaid] = useState<OrderOutcome>()
  const [state, setState] = useState<'asking' | 'retrying' | 'failed' | 'done' | 'receipt' | 'closed'>('asking')
  const texts = lang.productPage.checkoutResult
  const close = () => setState('closed')
  // Reads the state at the moment of the update, because the user may have closed the dialog while
  // the request ran. Without this check a late answer would open it again.
  const endWith = (end: 'failed' | 'done') => setState((now) => (now === 'closed' ? now : end))
  const updateOrderStatus = async () => {
    try {
      const [outcome] = await StorefrontService.updateOrderStatus(
        UserContext.user()?.globalId,
        orderId,
        checkoutSuccess,
      )
      onOrderSuccess(outcome)
      if (!isPaidStatus(outcome.paymentStatus)) {
        showNotice({ text: texts.pendingTransaction, timeout: 8000 })
        return close()
      }
      setPaid(outcome)
      // `paid` is already set here, so the dialog stands open during the wait. A rejection ends up
      // in the same `catch` as a failed request.
      await awaitCopy(outcome.jobId ?? '')
      endWith('done')
    } catch (error) {
      const keys = errorKeysOf(error)
      // No keys at all counts as no refusal: with `checkoutSuccess` true that leads to 'failed'
      // and a retry, with false to an error message and the end.
      if (checkoutSuccess && !keys.some((key) => REFUSALS.includes(key))) return endWith('failed')
      // Another tab has paid for it.
      showError(keys.includes(alreadyBought) ? lang.security.errorCodes[alreadyBought] : texts.failureMessage)
      close()
    }
  }
  // Lets the effect below run on mounting only and still call the function with current props.
  const start = useEffectEvent(updateOrderStatus)
  useEffect(() => void start(), [])

  // Nothing shows until the first answer; a paid order then opens the dialog even while the state
  // is still 'asking'.
  if (state === 'closed' || (state === 'asking' && !paid)) return null
  if (state === 'receipt') return <ReceiptDialog orderId={orderId} onClose={close} />
  const hasFinished = state === 'done' || state === 'failed'
  // The Enter key calls this too, past the disabled button, so the conditions are checked here as
  // well.
  const viewReceipt = () => paid && hasFinished && setState('receipt')
  const retry = () => {
    setState('retrying')
    // `hasFinished` belongs to the render in which the button was drawn, so the line above doesn't
    // change it. A press while 'retrying' is drawn starts no second request.
    if (hasFinished) void updateOrderStatus()
  }
  return (
    <ModalWindow title={paid ? texts.successTitle : texts.unconfirmedTitle} onClose={close} onEnter={viewReceipt}>
      <ModalWindowBody wrapperCls="ov-product-dialog">
        {(state === 'failed' || state === 'retrying') && (
          <div className="alert alert-danger ov-product-dialog" role="alert">
            <b>{texts.downloadErrorMessage1}</b>
            <p>{texts.downloadErrorMessage2}</p>
            <Button buttonType={1} text={texts.downloadRetryButtonLabel} isLoading={!hasFinished} action={retry} />
          </div>
        )}
        {paid && (
          <>
            <div>
              <h3>{texts.successMessage}</h3>
              <p>
                {texts.orderNumberLabel} <b className="ov-num">{paid.orderCode}</b>
              </p>
            </div>
            <div>
              <h3>{texts.successSubTitle}</h3>
              <p>{texts.successDescription}</p>
            </div>
          </>
        )}
      </ModalWindowBody>
      {paid && (
        <ModalWindowFooter>
          <Button text={texts.viewReceiptBtnLabel} disabled={!hasFinished} action={viewReceipt} />
        </ModalWindowFooter>
      )}
    </ModalWindow>
  )
}
