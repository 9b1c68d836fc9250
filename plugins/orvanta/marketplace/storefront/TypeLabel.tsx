/*
 * Draws a product's type as an icon with text, both inside a span whose classes come from
 * `displayKindOf` and `colorOf`.
 */
import clsx from 'clsx'
import { colorOf, iconOf } from '#drive/list/itemLabels.ts'
import { STOREFRONT_CONSTANTS } from './STOREFRONT_CONSTANTS.ts'
import { typeLabelOf } from './typeLabelOf.ts'

interface Typed {
  objectType?: string
  hasAssessment?: boolean
}

/** A product's type, by its icon and its name or the given text. */
export function TypeLabel({
  item,
  text = typeLabelOf(item.objectType, item.hasAssessment),
}: {
  item: Typed
  text?: string
}) {
  return (
    <span className={clsx('object-label', displayKindOf(item), colorOf(item.objectType))}>
      <span className={iconOf(item.objectType)} aria-hidden />
      {text}
    </span>
  )
}

/**
 * The lookup ignores case, and `clsx` drops undefined, so a type without an entry adds no class of
 * its own.
 */
export function displayKindOf({ objectType = '', hasAssessment }: Typed): string {
  const kinds: Record<string, string> = STOREFRONT_CONSTANTS.OBJECT_TYPES
  return clsx(kinds[objectType.toLowerCase()], hasAssessment && kinds.hasAssessment)
}
