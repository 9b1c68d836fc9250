import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { getStoredType } from './storedForm.ts'

/** The content of an embeddable is another site's own code: nobody cleans it, and pages only ever show it in a sandbox. */
export function holdsRichText({ type = '' }: { type?: string } = {}): boolean {
  return getStoredType(type) !== getStoredType(COMPONENT_TYPE.EMBEDDABLE)
}
