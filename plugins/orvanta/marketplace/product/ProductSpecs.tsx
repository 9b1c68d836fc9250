/*
 * Turns a product's details into labelled rows for FactList, joining lists into comma-separated
 * text and passing names through builtInName. hasAssessment is exported apart from the component
 * because it settles, from either of two fields, whether a lesson counts as having an assessment.
 */
import { builtInName } from '#foundation/locale/builtInName.ts'
import { lang } from '#foundation/locale/lang.ts'
import { DateFormatter } from '#foundation/utils/DateFormatter.ts'
import { FactList } from '#ui-kit/elements/FactList.tsx'
import type { ProductDetails } from '../storefront/ProductDetails.ts'
import { TypeLabel } from '../storefront/TypeLabel.tsx'

/** The facts of a product. */
export function ProductSpecs({ itemData }: { itemData: ProductDetails }) {
  // The defaults let the two lists be mapped when the fields are undefined; they do not apply to
  // null.
  const { objectType, subject, gradeLevels = [], learningStandardItems = [], isProtected } = itemData
  const { metadata: texts } = lang.productPage
  // The modification date wins, and the update date stands in only when the first is null or
  // undefined. With neither, no date is formatted.
  const changedOn = itemData.lastModifiedOn ?? itemData.lastUpdatedOn
  const protection = (
    <>
      {isProtected && <span className="object-label icon-protected-meta p-icon-lock" aria-hidden />}{' '}
      {isProtected ? texts.yes : texts.no}
    </>
  )
  return (
    <FactList
      className="product-specs"
      facts={[
        [texts.type, objectType && <TypeLabel item={{ objectType, hasAssessment: hasAssessment(itemData) }} />],
        [texts.subject, builtInName(subject?.name)],
        [texts.gradeLevels, gradeLevels.map(({ name }) => builtInName(name)).join(', ')],
        [texts.standards, learningStandardItems.map(({ code }) => code).join(', ')],
        [texts.language, builtInName(itemData.language?.name) || texts.na],
        [texts.fileSize, itemData.fileSize],
        [texts.lastModifiedLbl, changedOn && DateFormatter.format(changedOn)],
        [texts.protectedLbl, protection],
        [texts.tags, itemData.tags?.split(',').join(', ')],
      ]}
    />
  )
}

/** Before it is bought, the lesson itself stays out. */
export function hasAssessment(item: ProductDetails): boolean {
  // The assessment itself decides when it is present; the flag is read only when it is null or
  // undefined.
  return Boolean(item.assessment ?? item.hasAssessment)
}
