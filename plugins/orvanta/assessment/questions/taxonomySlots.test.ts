/*
 * Checks that a stored classification comes back unchanged from its slot, and that a change of
 * category clears the sub-categories.
 */
import { expect, test } from 'vitest'
import { TAXONOMIES } from '#foundation/constants/REFERENCE_TYPES.ts'
import { chooseCategory, filledSlots, toTaxonomySlots } from './taxonomySlots.ts'

test('each classification finds its slot, and another category starts without sub-categories', () => {
  const stored = {
    taxonomyId: TAXONOMIES.BLOOMS,
    taxonomyCategoryId: 'a',
    taxonomyCategorySubCategories: [{ id: 'x' }],
  }
  const [depth, blooms] = toTaxonomySlots([stored])
  // The depth slot has an empty category and is filtered out; choosing 'a' again changes nothing.
  expect(filledSlots([depth, chooseCategory(blooms, 'a')])).toEqual([stored])
  expect(chooseCategory(blooms, 'b')).toEqual({ ...stored, taxonomyCategoryId: 'b', taxonomyCategorySubCategories: [] })
})
