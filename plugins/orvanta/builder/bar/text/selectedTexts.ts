import { Selection, TextSelection } from 'prosemirror-state'
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import type { Component } from '#lesson/model/Component.ts'
import { createEditorState, type EditorState } from '#ui-kit/rich-text/core/RichTextStyles.ts'

const WORDED: string[] = [COMPONENT_TYPE.TEXT, COMPONENT_TYPE.SHAPE]
const states = new WeakMap<Component, EditorState>()

/** The selected text boxes and shapes that hold words; the hint of a theme's layout isn't theirs. */
export function selectedTexts(selected: readonly Component[] = []): Component[] {
  return selected.filter(({ type, blob, styles }) => WORDED.includes(type) && blob.content && !styles.template)
}

/** A text that isn't open for typing, with all its words marked. */
export function markAll(component: Component): EditorState {
  let state = states.get(component)
  if (!state) {
    const loaded = createEditorState(component.blob.content)
    const [start, end] = [Selection.atStart(loaded.doc), Selection.atEnd(loaded.doc)]
    state = loaded.apply(loaded.tr.setSelection(TextSelection.between(start.$from, end.$to)))
    states.set(component, state)
  }
  return state
}
