import * as builderActions from './actions/builderActions.ts'
import * as writeActions from './actions/writeActions.ts'

export type { BuilderActionType } from './actions/builderActions.ts'
export type { ActionChange } from './actions/writeActions.ts'

/** Reads and edits the action that a teacher gives a component, and turns it into what the stage carries out. */
export const ComponentActionsCodec = { ...builderActions, ...writeActions }
