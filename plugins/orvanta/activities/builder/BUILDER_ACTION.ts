import { namesOf } from '#foundation/constants/namesOf.ts'

/** What the designer asks of its page. */
export const BUILDER_ACTION = namesOf('IMAGE', 'ACTIVITY_IMAGE', 'CHANGE_ACTIVITY_TYPE')

export type BuilderAction = keyof typeof BUILDER_ACTION
