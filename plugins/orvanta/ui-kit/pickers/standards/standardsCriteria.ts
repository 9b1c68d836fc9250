import type { StandardItem, StandardsSearchFilter } from '#foundation/records/Standard.ts'

/** A chosen record. Typed text that matches none stands in its place, and narrows nothing. */
type Chosen = { id: string } | string | null

/** What a teacher has entered into a search for standards. */
export interface StandardsCriteria {
  searchText?: string
  set?: Chosen
  subset?: Chosen
  /** The chosen grade levels. */
  educationLevelIds?: { id: string }[]
  subject?: Chosen
}

export interface StandardsForm extends StandardsCriteria {
  selectedStandardsList: StandardItem[]
}

export function toFilter({ set, subset, educationLevelIds = [], subject }: StandardsCriteria): StandardsSearchFilter {
  return {
    educationLevelIds: educationLevelIds.map(({ id }) => id),
    jurisdictionId: idOf(set),
    learningStandardId: idOf(subset),
    subjectId: idOf(subject),
  }
}

/** The criteria after a change: a subset doesn't outlast its set. */
export function changeCriteria<Criteria extends StandardsCriteria>(
  criteria: Criteria,
  change: StandardsCriteria,
): Criteria {
  const next = { ...criteria, ...change }
  return idOf(next.set) === idOf(criteria.set) ? next : { ...next, subset: null }
}

export const idOf = (chosen?: Chosen): string => (typeof chosen === 'object' && chosen?.id) || ''

/** Each standard once, where it first appears. */
export function mergeStandards(...lists: StandardItem[][]): StandardItem[] {
  return lists.flat().filter(({ id }, index, all) => all.findIndex((other) => other.id === id) === index)
}
