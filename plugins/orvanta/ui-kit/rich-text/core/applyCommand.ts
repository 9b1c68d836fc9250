import type { Command, EditorState } from 'prosemirror-state'

/** The state after a command; the same state if the command doesn't apply. */
export function applyCommand(state: EditorState, command: Command): EditorState {
  let next = state
  command(state, (transaction) => {
    next = state.apply(transaction)
  })
  return next
}
