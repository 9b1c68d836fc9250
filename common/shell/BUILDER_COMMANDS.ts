/** What other windows ask of the builder, with the names of its answers. */
export const BUILDER_COMMANDS = {
  ACTIVE_CARDS: {
    commandType: 'active-cards',
    success: 'active-cards-answer',
    failure: 'active-cards-failure',
  },
  /** Leave what is open, after a question when it has unsaved changes. */
  EXIT: { commandType: 'exit', success: 'exit-answer', failure: 'exit-failure' },
  CURRENT_ENTITY: {
    commandType: 'current-entity',
    success: 'current-entity-answer',
    failure: 'current-entity-failure',
  },
} as const

export type BuilderCommand = (typeof BUILDER_COMMANDS)[keyof typeof BUILDER_COMMANDS]

/** Fails whoever waits for the builder, whatever they have asked. */
export const GENERAL_FAILURE = 'general-failure'

/** Reasons that callers tell apart. */
export const ORVANTA_NOT_LOADED = 'ORVANTA_NOT_LOADED'
export const USER_CANCELLED = 'USER_CANCELLED'
export const NOT_INITIALIZED = 'NOT_INITIALIZED'
