import { getComponentType } from '#drive/services/componentTypes.ts'
import { lang } from '#foundation/locale/lang.ts'

/** What a type of product is called; one that the storefront has no word for, as the drive calls it. */
export function typeLabelOf(objectType = '', hasAssessment = false): string {
  const own: Record<string, string | undefined> = lang.productPage.objectTypes
  const kinds: Record<string, string | undefined> = lang.drive.details.componentTypes
  if (hasAssessment) return lang.productPage.objectTypes.lessonBasedAssessmentLbl
  return own[objectType.toLowerCase()] ?? kinds[getComponentType(objectType).toLowerCase()] ?? objectType
}
