import { history } from 'prosemirror-history'
import { inputRules, wrappingInputRule } from 'prosemirror-inputrules'
import { keymap } from 'prosemirror-keymap'
import type { Node } from 'prosemirror-model'
import { EditorState, Plugin } from 'prosemirror-state'
import { tableEditing } from 'prosemirror-tables'
import { convertFromHTML } from './convertFromHTML.ts'
import { deleteAll, EDITING_KEYS } from './keys.ts'
import { schema } from './schema.ts'

export interface EditorStateOptions {
  /** "- " or "1. " at a line's start begins a list, as in the text of cards. */
  autoList?: boolean
  plugins?: Plugin[]
}

/** A state to edit, with an empty undo history, from stored HTML or from content that has been read already. */
export function createEditorState(
  content?: Node | string | null,
  { autoList = false, plugins = [] }: EditorStateOptions = {},
): EditorState {
  return EditorState.create({
    doc: content && typeof content === 'object' ? content : convertFromHTML(content),
    plugins: [...plugins, ...(autoList ? [listRules] : []), ...COMMON_PLUGINS],
  })
}

const listRules = inputRules({
  rules: [
    wrappingInputRule(/^[-*] $/, schema.nodes.bulletList!),
    wrappingInputRule(/^1\. $/, schema.nodes.orderedList!),
  ],
})

/** A line that an edit has emptied has no text to take a style from: it goes on in the style that it had. */
const keepTypingStyle = new Plugin({
  appendTransaction(transactions, before, after) {
    const { empty, $from } = after.selection
    const isEdit = transactions.some((tr) => tr.docChanged) && !transactions.some((tr) => tr.storedMarksSet)
    if (!isEdit || !empty || $from.parent.content.size > 0) return null
    const { $from: $before } = before.selection
    const marks = before.storedMarks ?? ($before.nodeBefore ?? $before.nodeAfter)?.marks ?? []
    const kept = marks.filter((mark) => mark.type !== schema.marks.link)
    return kept.length > 0 ? after.tr.setStoredMarks(kept) : null
  },
  props: {
    handleTextInput({ state, dispatch }, from, to, text) {
      const { selection } = state
      const isWhole = from === selection.from && to === selection.to
      return isWhole && deleteAll(state, (tr) => dispatch(tr.insertText(text)))
    },
    // The browser would write a composed word into what it leaves of the text.
    handleDOMEvents: {
      compositionstart({ state, dispatch }) {
        deleteAll(state, dispatch)
        return false
      },
    },
  },
})

/** The blank that comes with a formula is the one that is typed behind it, and a full stop takes its place. */
const closeUpToFormula = new Plugin({
  props: {
    handleTextInput({ state, dispatch }, from, to, text) {
      const behindFormula = from === to && state.doc.resolve(from).nodeBefore?.text === ' '
      if (!behindFormula || state.doc.resolve(from - 1).nodeBefore?.type !== schema.nodes.formula) return false
      if (/^[.,)]$/.test(text)) dispatch(state.tr.insertText(text, from - 1, to))
      return /^[ .,)]$/.test(text)
    },
  },
})

const COMMON_PLUGINS = [history(), keymap(EDITING_KEYS), tableEditing(), closeUpToFormula, keepTypingStyle]
