/*
 * Draws the side column of a product's page: price, note, purchase controls, actions, author,
 * counts, sharing and objections. The store decides what may be done: its offer says whether the
 * purchase controls appear and which actions are listed. Clicks go back to the store through
 * onItemActionDidClick or handleBuy, and the observer wrappers redraw the panel when the store
 * changes. Only the acceptance of the terms and the fact of a first click are kept here.
 */
import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { EXTERNAL_URLS } from '#foundation/constants/EXTERNAL_URLS.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { DateFormatter } from '#foundation/utils/DateFormatter.ts'
import { MARKET_KEYS } from '#tenant-server/contract/marketplace.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import type { ProductDetails } from '../storefront/ProductDetails.ts'
import { priceText } from '../storefront/priceText.ts'
import { TermsField } from '../TermsField.tsx'
import { isPaidStatus } from './MARKETING_CONSTANTS.ts'
import { PRODUCT_ACTIONS } from './PRODUCT_PAGE_CONSTANTS.ts'
import { ProductActions } from './ProductActions.tsx'
import { ProductAuthorBlock } from './ProductAuthorBlock.tsx'
import { ProductShareBar } from './ProductShareBar.tsx'
import type { ProductStore } from './ProductStore.ts'

/**
 * The offer is computed from store.data, not from the product given here, so both must be the same
 * product, or the buttons would not fit the price and note beside them.
 */
interface PanelProps {
  store: ProductStore
  product: ProductDetails
}

/** The price, the ways to get a product, its author, and the ways to pass it on or to object to it. */
export const ProductPurchasePanel = observer(function ProductPurchasePanel({ store, product }: PanelProps) {
  const { offer, viewer } = store
  const texts = lang.productPage
  // A note on the product itself goes first. A student reads that the page is for teachers only
  // when noteOn returns nothing.
  const note = noteOn(product) ?? (viewer.role === 'STUDENT' ? texts.forTeachers : undefined)
  // A visitor sees the flag button too; the store answers the click by sending a visitor to sign
  // in.
  const mayFlag = viewer.role !== 'STUDENT' && !product.currentUserIsAuthor && product.isListed
  return (
    <div className="product-purchase-panel">
      <div className="ov-card">
        <p className="product-price ov-num">{priceText(product)}</p>
        {note && <p className="product-note">{note}</p>}
        {offer.showsPurchase && <PurchaseControls store={store} product={product} />}
        <ProductActions store={store} actions={offer.actions} />
      </div>
      <div className="ov-card">
        <ProductAuthorBlock itemData={product} />
        <p className="product-note product-counts ov-num">
          <span>{stringFormat(texts.views, product.viewCount)}</span>
          <span>{stringFormat(texts.downloads, product.downloadCount)}</span>
        </p>
        <ProductShareBar
          itemData={product}
          hidden={!product.isListed}
          fbAppID={store.fbAppID}
          isKestrionBrowser={viewer.isKestrionBrowser}
          onItemActionDidClick={store.onItemActionDidClick}
        />
      </div>
      {mayFlag && (
        <div className="product-objections">
          <Button
            buttonType={3}
            icon="p-icon-flag"
            text={product.currentUserFlagged ? texts.flag.flagged : texts.flag.link}
            disabled={product.currentUserFlagged}
            action={() => store.onItemActionDidClick(PRODUCT_ACTIONS.FLAG_INAPPROPRIATE)}
          />
          <a
            className="button button-tertiary p-icon-external-link"
            href={EXTERNAL_URLS.MARKETPLACE_TERMS}
            target="_blank"
            rel="noreferrer"
          >
            {texts.flag.infringement}
          </a>
        </div>
      )}
    </div>
  )
})

/**
 * Both pieces of state are declared before the early returns below, because React needs the same
 * hooks in the same order on each render.
 */
const PurchaseControls = observer(function PurchaseControls({ store, product }: PanelProps) {
  const [acceptTerms, setAcceptTerms] = useState(false)
  const [purchaseClicked, setPurchaseClicked] = useState(false)
  const { purchasedOn, paymentStatus } = product
  const texts = lang.productPage
  const isSignedIn = store.viewer.role !== 'VISITOR'
  // A purchase date ends the matter: no button is drawn, and the payment status picks between the
  // date of purchase and the note on a pending payment.
  if (purchasedOn) {
    const bought = `${texts.alreadyBoughtMessage} ${DateFormatter.format(purchasedOn, 'FULL_DATE')}`
    return (
      <p className="purchase-note-container product-note">
        {isPaidStatus(paymentStatus) ? bought : texts.checkoutResult.pendingTransaction}
      </p>
    )
  }
  // Comes after the check for a purchase, so a buyer still reads the note on the order when
  // payments are switched off.
  if (!AppConfig.canPurchasePaidProducts())
    return <p className="alert">{lang.security.errorCodes[MARKET_KEYS.paymentsOff]}</p>
  const handleClick = () => {
    // Recorded even when the purchase does not go ahead, so that TermsField learns through isAsked
    // that a click has come while the box was unticked.
    setPurchaseClicked(true)
    // A signed-in user who has not accepted gets no further and must click again after ticking the
    // box. A visitor is shown no terms, so the click passes straight to handleBuy, which leads to
    // the sign-in page.
    if (acceptTerms || !isSignedIn) void store.handleBuy()
  }
  return (
    <>
      {isSignedIn && <TermsField checked={acceptTerms} isAsked={purchaseClicked} onChange={setAcceptTerms} />}
      <Button
        buttonType={1}
        icon="p-icon-shopping-cart"
        text={isSignedIn ? texts.buyWithPayPal : texts.loginToBuyWithPayPal}
        isLoading={store.busy === 'buy'}
        action={handleClick}
      />
    </>
  )
})

/**
 * Picks one note, and the first match wins: an unlisted product of one's own reads as not listed,
 * not as one's own.
 */
function noteOn({ isListed, currentUserIsAuthor, currentUserDownloaded, subscriptionInfo }: ProductDetails) {
  const { notListed, ownProduct, subscription, actions } = lang.productPage
  if (!isListed) return notListed
  if (currentUserIsAuthor) return ownProduct
  // Without subscription data the only thing left to tell is that the product was added before;
  // otherwise the result is undefined and the caller may put its own note there.
  if (!subscriptionInfo) return currentUserDownloaded ? actions.alreadyAdded : undefined
  const { status, expirationDate } = subscriptionInfo
  if (!expirationDate) return subscription.offer
  const day = DateFormatter.format(expirationDate, 'MONTH_DATE_YEAR')
  // Any status but ACTIVE is worded as expired, with the same date filled in.
  return stringFormat(status === 'ACTIVE' ? subscription.active : subscription.expired, day)
}
