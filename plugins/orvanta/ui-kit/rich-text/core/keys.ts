import {
  baseKeymap,
  chainCommands,
  createParagraphNear,
  exitCode,
  liftEmptyBlock,
  newlineInCode,
  selectAll,
  splitBlockAs,
} from 'prosemirror-commands'
import { redo, undo } from 'prosemirror-history'
import { undoInputRule } from 'prosemirror-inputrules'
import { liftListItem, sinkListItem, splitListItem } from 'prosemirror-schema-list'
import { AllSelection, type Command, Selection, TextSelection } from 'prosemirror-state'
import { goToNextCell } from 'prosemirror-tables'
import { isEmptyContent } from './convertToHTML.ts'
import { currentMarks } from './inlineStyles.ts'
import { schema } from './schema.ts'

const { listItem, paragraph, hardBreak, table } = schema.nodes

/** What is typed after the command looks like what was typed before it. */
const keepingStyle =
  (command: Command): Command =>
  (state, dispatch, view) => {
    const marks = schema.marks.link!.removeFromSet(currentMarks(state))
    return command(state, dispatch && ((tr) => dispatch(tr.ensureMarks(marks))), view)
  }

/** A heading or a figure is followed by a paragraph, which is aligned as they were. */
const splitBlock = splitBlockAs((block, isAtEnd) =>
  isAtEnd ? { type: paragraph!, attrs: { data: block.attrs.data } } : null,
)

/** "Select all" begins before the first line. What is typed next looks like the deleted text, and stands where it stood. */
export const deleteAll: Command = (state, dispatch) => {
  const { selection, doc, tr } = state
  if (!(selection instanceof AllSelection)) return false
  const isPlain = doc.children.every(({ type }) => type === paragraph)
  if (isPlain) tr.setSelection(TextSelection.between(selection.$from, selection.$to))
  const marks = schema.marks.link!.removeFromSet(currentMarks(state))
  dispatch?.(tr.deleteSelection().setStoredMarks(marks).scrollIntoView())
  return true
}

const softBreak: Command = (state, dispatch) => {
  dispatch?.(state.tr.replaceSelectionWith(hardBreak!.create()).scrollIntoView())
  return true
}

const outdentAtItemStart: Command = (state, dispatch) => {
  const { empty, $from } = state.selection
  const isAtStart = empty && $from.parentOffset === 0 && $from.depth > 1 && $from.index(-1) === 0
  return isAtStart && $from.node(-1).type === listItem && liftListItem(listItem!)(state, dispatch)
}

/** A text that ends in a table has no place for the caret below it until one is asked for. */
export const addParagraphAfterTable: Command = (state, dispatch) => {
  if (state.doc.lastChild?.type !== table) return false
  const tr = state.tr.insert(state.doc.content.size, paragraph!.create())
  dispatch?.(tr.setSelection(Selection.atEnd(tr.doc)).scrollIntoView())
  return true
}

const leaveLastTable: Command = (state, dispatch) =>
  state.selection.eq(Selection.atEnd(state.doc)) && addParagraphAfterTable(state, dispatch)

/** A list may hold a table, and a table's cell a list: the key belongs to the inner one. */
function inInnermost(forList: Command, forTable: Command): Command {
  return (state, dispatch, view) => {
    const { $from } = state.selection
    const around = Array.from({ length: $from.depth }, (_, step) => $from.node(-step).type)
    const inner = around.find((type) => type === listItem || /cell/.test(type.spec.tableRole ?? ''))
    return (inner === listItem ? forList : forTable)(state, dispatch, view)
  }
}

/** Where Tab has nothing to do it leaves the editor, as everywhere on the page. */
export const EDITING_KEYS: Record<string, Command> = {
  ...baseKeymap,
  // The caret in an empty text keeps the style of the first letter.
  'Mod-a': chainCommands(({ doc }) => isEmptyContent(doc), selectAll),
  'Mod-z': undo,
  'Mod-y': redo,
  'Shift-Mod-z': redo,
  Enter: keepingStyle(
    chainCommands(newlineInCode, splitListItem(listItem!), createParagraphNear, liftEmptyBlock, splitBlock),
  ),
  'Shift-Enter': keepingStyle(chainCommands(exitCode, softBreak)),
  Backspace: chainCommands(undoInputRule, deleteAll, outdentAtItemStart, baseKeymap.Backspace!),
  Delete: chainCommands(deleteAll, baseKeymap.Delete!),
  Tab: inInnermost(sinkListItem(listItem!), goToNextCell(1)),
  'Shift-Tab': inInnermost(liftListItem(listItem!), goToNextCell(-1)),
  ArrowDown: leaveLastTable,
  ArrowRight: leaveLastTable,
}

/** Ctrl or Cmd with these letters switches a style. */
export const STYLE_KEYS: Record<string, string> = { b: 'BOLD', i: 'ITALIC', u: 'UNDERLINE' }
