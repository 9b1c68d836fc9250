/*
 * Holds the categories of two taxonomies and the sub-categories of each, and answers lookups by id
 * from two maps. One pass over CATEGORIES at load fills both maps, so a category's id is the same
 * where it is listed and where its parts are looked up.
 */
import { TAXONOMIES } from '#foundation/constants/REFERENCE_TYPES.ts'
import type { Named } from './countries.ts'
import { fixedId } from './fixedId.ts'

/** By taxonomy: its categories and, for each, what a question of that category asks of a student. */
const CATEGORIES: Record<string, Record<string, string>> = {
  [TAXONOMIES.BLOOMS]: {
    Remember: 'Define, List, Name, Recall, Recognize',
    Understand: 'Classify, Describe, Explain, Predict, Summarize',
    Apply: 'Calculate, Demonstrate, Solve, Use',
    Analyze: 'Compare, Contrast, Examine, Organize',
    Evaluate: 'Argue, Critique, Defend, Judge',
    Create: 'Compose, Design, Develop, Plan',
  },
  [TAXONOMIES.DEPTH_OF_KNOWLEDGE]: {
    'Level 1: Recall': 'Facts, Simple procedures',
    'Level 2: Skills and concepts': 'Relationships, Multi-step procedures',
    'Level 3: Strategic thinking': 'Reasoning, Evidence, Non-routine problems',
    'Level 4: Extended thinking': 'Investigation, Synthesis across sources',
  },
}

/**
 * Must be declared before categories, because building that map fills this one as a side effect.
 */
const subCategories = new Map<string, Named[]>()
const categories = new Map(
  Object.entries(CATEGORIES).map(([taxonomy, byName]) => [
    taxonomy,
    Object.entries(byName).map(([name, parts]) => {
      // The taxonomy is part of the hash, so categories of equal name in two taxonomies stay
      // apart.
      const id = fixedId(taxonomy, name)
      subCategories.set(
        id,
        parts.split(', ').map((part) => ({ id: fixedId(taxonomy, name, part), name: part })),
      )
      return { id, name }
    }),
  ]),
)

export function categoriesOf(taxonomy: string): readonly Named[] {
  return categories.get(taxonomy) ?? []
}

export function subCategoriesOf(category: string): readonly Named[] {
  return subCategories.get(category) ?? []
}
