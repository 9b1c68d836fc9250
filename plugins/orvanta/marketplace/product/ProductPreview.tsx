import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { ListPreviewRegistry } from '../previews/ListPreviewRegistry.ts'
import type { ProductDetails } from '../storefront/ProductDetails.ts'
import { previewLength } from './previewLength.ts'

/** The most that a card takes. Within it each preview measures its own room. */
const LARGEST = { width: 860, height: 460 }

/** A look into a product or into a member of a pack, with a word on what it leaves out. */
export function ProductPreview({ product }: { product: Omit<ProductDetails, 'priceType'> }) {
  const { objectType, isPreviewCut, fullLength = 0 } = product
  const texts = lang.productPage.productPreview
  const Preview = ListPreviewRegistry.retrievePreviewClass(product)
  const shown = previewLength(fullLength)
  // The questions say so themselves.
  const isTold = isPreviewCut && shown < fullLength && objectType !== 'ASSESSMENT'
  return (
    <section className="ov-product-preview" aria-label={texts.title}>
      <Preview key={String(isPreviewCut)} itemData={product} {...(objectType === 'LESSON' && LARGEST)} />
      {isTold && (
        <p className="alert">
          <span className="p-icon-lock" aria-hidden />
          {stringFormat(objectType === 'LESSON' ? texts.firstCards : texts.firstPages, shown, fullLength)}
        </p>
      )}
    </section>
  )
}
