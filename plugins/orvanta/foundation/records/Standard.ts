/** One learning standard, as lists show it and records carry it. */
export interface StandardItem {
  id: string
  code: string
  standardText: string
}

/** A set of standards. */
export interface JurisdictionRecord {
  id: string
  name: string
}

/** A subset of a set. */
export interface LearningStandardRecord {
  id: string
  title: string
  description?: string
  creator?: string
}

export interface StandardItemDetail extends StandardItem {
  altCode?: string
  active?: boolean
  sectionName?: string
  subject?: { title: string }
  language?: { name: string }
  learningStandard?: LearningStandardRecord
  jurisdiction?: JurisdictionRecord
  educationLevels?: { name: string }[]
}

/** What is empty doesn't narrow the search. */
export interface StandardsSearchFilter {
  subjectId: string
  learningStandardId: string
  educationLevelIds: string[]
  jurisdictionId: string
}

/** What the teacher changed in a list of results. */
export interface StandardsAttachResult {
  addItems: StandardItem[]
  removedIds: string[]
}
