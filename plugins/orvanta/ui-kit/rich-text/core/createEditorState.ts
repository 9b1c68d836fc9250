import { closeHistory, history } from 'prosemirror-history'
import { inputRules, wrappingInputRule } from 'prosemirror-inputrules'
import { keymap } from 'prosemirror-keymap'
import type { Node } from 'prosemirror-model'
import { EditorState, Plugin, Selection } from 'prosemirror-state'
import { tableEditing } from 'prosemirror-tables'
import { convertFromHTML } from './convertFromHTML.ts'
import { EDITING_KEYS } from './keys.ts'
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

/** Takes other content as one step that can be undone. What is the same around the change stays, and with it the caret. */
export function replaceContent(state: EditorState, content: Node): EditorState {
  const { doc } = state
  const [head, tail] = countSame(doc, content)
  const [from, to] = [offsetOf(doc, head), offsetOf(doc, doc.childCount - tail)]
  const [block, given] = [doc.maybeChild(head), content.maybeChild(head)]
  const isOneBlock = doc.childCount - tail === head + 1 && content.childCount === doc.childCount
  const tr = closeHistory(state.tr)
  if (isOneBlock && block!.isTextblock && block!.sameMarkup(given!)) {
    const start = block!.content.findDiffStart(given!.content)!
    const ends = block!.content.findDiffEnd(given!.content)!
    // The same letters may stand before the change and behind it.
    const overlap = Math.max(0, start - Math.min(ends.a, ends.b))
    const inside = from + 1
    tr.replaceWith(inside + start, inside + ends.a + overlap, given!.content.cut(start, ends.b + overlap))
  } else if (head + tail < Math.max(doc.childCount, content.childCount)) {
    tr.replaceWith(from, to, content.content.cut(offsetOf(content, head), offsetOf(content, content.childCount - tail)))
    const { head: caret } = state.selection
    if (caret > from && caret < to)
      tr.setSelection(Selection.near(tr.doc.resolve(Math.min(caret, tr.doc.content.size))))
  }
  return state.apply(tr)
}

/** How many blocks are the same from the start, and how many of the others from the end. */
function countSame(one: Node, other: Node): [head: number, tail: number] {
  const least = Math.min(one.childCount, other.childCount)
  let [head, tail] = [0, 0]
  while (head < least && one.child(head).eq(other.child(head))) head++
  while (tail < least - head && one.child(one.childCount - 1 - tail).eq(other.child(other.childCount - 1 - tail)))
    tail++
  return [head, tail]
}

const offsetOf = ({ children }: Node, index: number) =>
  children.slice(0, index).reduce((size, { nodeSize }) => size + nodeSize, 0)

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
})

const COMMON_PLUGINS = [history(), keymap(EDITING_KEYS), tableEditing(), keepTypingStyle]
