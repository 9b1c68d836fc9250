/*
 * Shows a product's description, shortened at first, with the reason for a new publication and a
 * note on the source below it. The button for more text appears only when measuring finds that the
 * shortened block cuts something off. `getAttribution` picks the note from the object type or the
 * source system.
 */
import clsx from 'clsx'
import { useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { HtmlSanitizer } from '#foundation/utils/HtmlSanitizer.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { SanitizedHtml } from '#ui-kit/media/SanitizedHtml.tsx'
import type { ProductDetails } from '../storefront/ProductDetails.ts'

/** What the author says of a product, why it was published anew, and whose content it is. */
export function ProductDescription({ product }: { product: ProductDetails }) {
  const { description = '', comment } = product
  const [showMoreDesc, setShowMoreDesc] = useState(false)
  const [needsShowMore, setNeedsShowMore] = useState(false)
  const texts = lang.productPage
  const attribution = getAttribution(product)
  // A ref callback that returns its own clean-up: React calls it with the element, and disconnects
  // the observer when the element goes or the callback changes. The observer also measures again
  // when the block's size changes.
  const measure = (element: HTMLElement | null) => {
    // The opened text isn't measured, since it would no longer overflow and the button for folding
    // it would disappear.
    if (!element || showMoreDesc) return
    // One pixel of difference is allowed for rounding: a content height of 121 in a block of 120
    // needs no button, 122 does.
    const observer = new ResizeObserver(() => setNeedsShowMore(element.scrollHeight > element.clientHeight + 1))
    observer.observe(element)
    return () => observer.disconnect()
  }
  return (
    <section className="item-details-description product-description">
      <h2>{texts.descriptionTitle}</h2>
      <div ref={measure} className={clsx('product-description-inner', !showMoreDesc && 'mod-short')} dir="auto">
        {HtmlSanitizer.isHtmlString(description) ? <SanitizedHtml isBlock text={description} /> : <p>{description}</p>}
      </div>
      {needsShowMore && (
        <Button
          buttonType={3}
          text={showMoreDesc ? texts.showLess : texts.showMore}
          action={() => setShowMoreDesc(!showMoreDesc)}
        />
      )}
      {comment && (
        <p className="alert" dir="auto">
          {stringFormat(texts.republishReason, comment)}
        </p>
      )}
      {attribution && (
        <div className="product-description-inner">
          <SanitizedHtml isBlock text={attribution} />
        </div>
      )}
    </section>
  )
}

/** The note on where a product's content comes from, if that is outside. */
export function getAttribution({ objectType, sourceSystem }: Pick<ProductDetails, 'objectType' | 'sourceSystem'>) {
  const texts = lang.productPage
  // The object type goes before the source system, so a notebook gets this note wherever it comes
  // from.
  if (objectType === 'SMART_NOTEBOOK' || objectType === 'NOTEBOOK') return texts.smartNotebookAttributionNote
  const notes = new Map([
    ['gooru', texts.gooruAttributionNote],
    ['phet', texts.phetAttributionNote],
    ['sketchfab', texts.sketchfabAttributionNote],
    ['desmos', texts.desmosAttributionNote],
  ])
  // Case doesn't matter: 'GOORU' finds the entry 'gooru'. A missing or unlisted source gives
  // undefined, and the caller leaves the note out.
  return notes.get(sourceSystem?.toLowerCase() ?? '')
}
