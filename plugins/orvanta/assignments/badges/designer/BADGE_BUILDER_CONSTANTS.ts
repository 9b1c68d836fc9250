import { namesOf } from '#foundation/constants/namesOf.ts'

export const BADGE_BUILDER_CONSTANTS = { ACTION: namesOf('IMAGE', 'PROPERTY', 'RESET') }

export type BuilderAction = keyof typeof BADGE_BUILDER_CONSTANTS.ACTION
export type Pane = Exclude<BuilderAction, 'RESET'>

/** What the properties panel edits. All else of a badge is its design. */
export const PROPERTY_FIELDS = [
  'name',
  'points',
  'subject',
  'gradeLevels',
  'language',
  'regions',
  'learningStandardItems',
  'tags',
  'description',
] as const
