/*
 * Runs a product's page: it loads the store, shows a skeleton, the product or a failure, and lays
 * the result of a checkout over it. The outer component starts the loading and reacts to its end,
 * while `Product` arranges the loaded data and opens the dialogs named by `store.dialog`. Both are
 * observers, so changes in the store redraw them without props being passed along. An order is
 * followed up in one of two ways: `CheckoutResult` handles one that has just returned, and
 * otherwise the store looks for a pending one after loading.
 */
import '../storefront/storefront.css'
import './product.css'
import { observer } from 'mobx-react-lite'
import { type ReactNode, Suspense, useEffect, useEffectEvent, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { showNotice } from '#foundation/notices/showNotice.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { lazyPart } from '#foundation/routing/lazyPart.ts'
import { Accordion, AccordionContent, AccordionHeader, AccordionInner } from '#ui-kit/elements/accordions/Accordion.tsx'
import { EmptyState } from '#ui-kit/elements/states/EmptyState.tsx'
import { toSearchRoute } from '../home/HomepageMarketplaceComponent.tsx'
import { lastSearch } from '../storefront/lastSearch.ts'
import { StorefrontSearchBox } from '../storefront/StorefrontSearchBox.tsx'
import { TypeLabel } from '../storefront/TypeLabel.tsx'
import { type Checkout, CheckoutResult } from './CheckoutResult.tsx'
import { FlagDialog } from './FlagDialog.tsx'
import { isBundle } from './offerOf.ts'
import { PackMembers } from './PackMembers.tsx'
import { ProductDescription } from './ProductDescription.tsx'
import { LayoutPart, ProductDetailsLayout } from './ProductDetailsLayout.tsx'
import { ProductPreview } from './ProductPreview.tsx'
import { ProductPurchasePanel } from './ProductPurchasePanel.tsx'
import { hasAssessment, ProductSpecs } from './ProductSpecs.tsx'
import type { ProductStore, ShownProduct } from './ProductStore.ts'
import { ProductReviews } from './reviews/ProductReviews.tsx'
import { RatingBreakdownDropdown } from './reviews/RatingBreakdownDropdown.tsx'

/**
 * Loaded apart from the page, when the dialog is first drawn; the `Suspense` around it covers the
 * wait.
 */
const ShareByEmailDialog = lazyPart(() => import('./ShareByEmailDialog.tsx'))

const { PRIMARY, SECONDARY, TERTIARY, QUATERNARY, OVERLAY } = ProductDetailsLayout.LAYOUT

/** Loads a product and shows it, with the end of a checkout over it. */
export const ProductPageController = observer(function ProductPageController(props: {
  store: ProductStore
  checkout?: Checkout
}) {
  const { store, checkout } = props
  const { data, hasFailed } = store
  // Reads `checkout` when the loading ends and not when it began. With a checkout at hand it does
  // nothing, because `CheckoutResult` already asks the server about that order.
  const checkOrder = useEffectEvent(() => (checkout ? undefined : store.checkPendingOrder()))
  useEffect(() => {
    window.scrollTo(0, 0)
    // The pending order is looked for only after the product has loaded. The app id on the next
    // line waits for neither.
    void store.load().then(() => checkOrder())
    void store.loadFacebookAppId()
  }, [store])
  // The returned function becomes the effect's clean-up, so leaving the page also cancels the
  // planned return to the search.
  useEffect(() => (hasFailed ? tellAndLeave() : undefined), [hasFailed])
  return (
    <div className="product-page external ov-market-page">
      <div className="ov-market-header">
        <a className="button button-tertiary p-icon-angle-left" href={`#!/${lastSearch.route}`}>
          {lang.productPage.backToSearch}
        </a>
        <StorefrontSearchBox onSearchButtonDidClick={(text) => AppRouter.navigate(toSearchRoute(text))} />
      </div>
      {data && <Product store={store} product={data} />}
      {hasFailed && <EmptyState wrapperCls="p-icon-warning" title={lang.productPage.badRequest} description="" />}
      {!data && !hasFailed && <div className="product-page__skeleton ov-skeleton" />}
      {checkout && <CheckoutResult key={checkout.orderId} {...checkout} onOrderSuccess={store.handleOrderSuccess} />}
    </div>
  )
})

/**
 * `store.dialog` is read in here, so this part must observe the store itself; the observer around
 * the page wouldn't notice that reading.
 */
const Product = observer(function Product({ store, product }: { store: ProductStore; product: ShownProduct }) {
  const texts = lang.productPage
  // Decides how both folds start: open for a known type such as a lesson, closed for a learning
  // pack and for a product without a type.
  const isOpen = Boolean(product.objectType) && product.objectType !== 'LEARNINGPACK'
  return (
    <ProductDetailsLayout>
      <LayoutPart layoutRole={PRIMARY}>
        <h1 dir="auto">{product.name}</h1>
        <TypeLabel item={{ ...product, hasAssessment: hasAssessment(product) }} />
        <RatingBreakdownDropdown rating={product.reviewsAverage} ratingsBreakdown={product.ratingsBreakdown} />
      </LayoutPart>
      <LayoutPart layoutRole={TERTIARY}>
        <ProductPreview product={product} />
      </LayoutPart>
      <LayoutPart layoutRole={SECONDARY}>
        <ProductDescription product={product} />
        {isBundle(product) && <PackMembers store={store} pack={product} />}
      </LayoutPart>
      <LayoutPart layoutRole={QUATERNARY}>
        <ProductPurchasePanel store={store} product={product} />
      </LayoutPart>
      <Fold title={texts.detailsTitle} isOpen={isOpen}>
        <ProductSpecs itemData={product} />
      </Fold>
      <Fold title={`${lang.storefront.review.title} (${product.totalReviews})`} isOpen={isOpen}>
        <ProductReviews
          data={product}
          role={store.viewer.role}
          handleProductReviewDidChange={store.handleProductReviewDidChange}
        />
      </Fold>
      <LayoutPart layoutRole={OVERLAY}>
        {store.dialog === 'flag' && <FlagDialog onSubmit={store.flag} onClose={store.closeDialog} />}
        <Suspense>
          {store.dialog === 'email' && <ShareByEmailDialog product={product} onClose={store.closeDialog} />}
        </Suspense>
      </LayoutPart>
    </ProductDetailsLayout>
  )
})

function Fold({ title, isOpen, children }: { title: string; isOpen: boolean; children: ReactNode }) {
  // `isOpen` counts only for the first render. After that the user's clicks decide, and a changed
  // prop neither opens nor closes the fold.
  const [toggled, setToggled] = useState(isOpen)
  return (
    <Accordion wrapperCls="ov-card" idx={0} onItemToggled={() => setToggled(!toggled)}>
      <AccordionInner toggled={toggled}>
        <h2>
          <AccordionHeader>{title}</AccordionHeader>
        </h2>
        <AccordionContent>{children}</AccordionContent>
      </AccordionInner>
    </Accordion>
  )
}

/** Back to the search when the notice has gone, unless the user has gone elsewhere first. */
function tellAndLeave(): () => void {
  let isHere = true
  // Replaces the history entry, so that going back doesn't lead to the failed product again.
  const onHidden = () => isHere && AppRouter.replace(lastSearch.route)
  const hide = showNotice({ type: 'error', text: lang.productPage.badRequest, timeout: 5000, onHidden })
  return () => {
    // Cleared before `hide()`, so that a call of `onHidden` caused by the hiding doesn't send the
    // user to the search.
    isHere = false
    hide()
  }
}
