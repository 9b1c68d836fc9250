import { ASSESSMENT_CONSTANTS } from '../model/ASSESSMENT_CONSTANTS.ts'
import type { RefCode, TaxonomyCategory } from '../model/Question.ts'

const { DOK_ID, BLOOMS_ID } = ASSESSMENT_CONSTANTS

export interface TaxonomySlot {
  taxonomyId: string
  /** Empty while none is chosen. */
  taxonomyCategoryId: string
  taxonomyCategorySubCategories: RefCode[]
}

export type TaxonomySlots = [depthOfKnowledge: TaxonomySlot, blooms: TaxonomySlot]

/** A question's classifications as a form edits them: always both, in this order. */
export function toTaxonomySlots(categories: readonly TaxonomyCategory[] = []): TaxonomySlots {
  const slot = (taxonomyId: string): TaxonomySlot => {
    const given = categories.find((category) => category.taxonomyId === taxonomyId)
    return {
      taxonomyId,
      taxonomyCategoryId: given?.taxonomyCategoryId ?? '',
      taxonomyCategorySubCategories: [...(given?.taxonomyCategorySubCategories ?? [])],
    }
  }
  return [slot(DOK_ID), slot(BLOOMS_ID)]
}

/** Sub-categories belong to their category: another one starts without any. */
export function chooseCategory(slot: TaxonomySlot, taxonomyCategoryId = ''): TaxonomySlot {
  if (taxonomyCategoryId === slot.taxonomyCategoryId) return slot
  return { ...slot, taxonomyCategoryId, taxonomyCategorySubCategories: [] }
}

/** What is stored: the slots that have a category. */
export function filledSlots<Slot extends TaxonomyCategory>(slots: readonly Slot[] = []): Slot[] {
  return slots.filter(({ taxonomyCategoryId }) => taxonomyCategoryId)
}
