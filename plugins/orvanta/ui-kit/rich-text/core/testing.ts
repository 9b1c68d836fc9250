import type { EditorState } from 'prosemirror-state'
import { createEditorState } from './createEditorState.ts'
import { select } from './selectedBlocks.ts'

/** For tests: a state whose selection is marked in the HTML, by "|" for a caret or by "[" and "]". */
export function stateWith(html: string): EditorState {
  let state = createEditorState(html)
  const places: number[] = []
  state.doc.descendants((node, position) => {
    for (const { index } of node.text?.matchAll(/[|[\]]/g) ?? []) places.push(position + index - places.length)
  })
  const { tr } = state
  for (const place of places) tr.delete(place, place + 1)
  state = createEditorState(tr.doc)
  return places.length > 0 ? select(state, places[0]!, places.at(-1)) : state
}

export const type = (state: EditorState, text: string): EditorState => state.apply(state.tr.insertText(text))

/** For tests in a page without layout, which an editor asks for whenever it scrolls to the caret. */
export function pretendLayout(): void {
  Object.assign(Range.prototype, { getClientRects: () => [], getBoundingClientRect: () => new DOMRect() })
  window.scrollBy = () => {}
}
