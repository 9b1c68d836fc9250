/*
 * Shows a menu at the pointer with the entries that the editor's plugins offer for the current
 * selection. The right click first moves the selection, since the plugins decide by it what to
 * offer. If none offers anything, the event is left to the browser.
 */
import { NodeSelection, Selection } from 'prosemirror-state'
import { FloatingMenu, MenuEntries } from '../FloatingMenu.tsx'
import type { HtmlEditor } from '../HtmlEditor.ts'
import type { HtmlEditorPlugin } from '../types.ts'

/** The menu of a cell, a picture or a formula. Everywhere else the browser's own menu stays. */
export const contextmenu: HtmlEditorPlugin = {
  name: 'contextmenu',
  viewProps: (editor) => ({ handleDOMEvents: { contextmenu: (_, event) => openMenu(editor, event) } }),
}

function openMenu(editor: HtmlEditor, event: MouseEvent): boolean {
  if (editor.readOnly) return false
  selectAt(editor, event)
  const close = () => editor.frame.closeOverlay()
  const entries = editor.plugins
    .flatMap((plugin) => plugin.contextMenu?.(editor) ?? [])
    .map((entry) => ({
      ...entry,
      // Closes first, because an entry may open an overlay of its own, as the picture's properties
      // do, and closing afterwards would take that away.
      onSelect: () => {
        close()
        entry.onSelect()
      },
    }))
  if (entries.length === 0) return false
  event.preventDefault()
  const { clientX: left, clientY: top } = event
  editor.frame.showOverlay(
    <FloatingMenu anchor={() => ({ left, top, right: left, bottom: top })} onClose={close}>
      <MenuEntries entries={entries} />
    </FloatingMenu>,
  )
  return true
}

/** What is under the pointer becomes the selection, unless it is part of it. */
function selectAt({ view, state: { doc, selection, tr } }: HtmlEditor, { clientX, clientY }: MouseEvent): void {
  // Outside the text there is no position, and the selection stays as it is.
  const { pos, inside = -1 } = view.posAtCoords({ left: clientX, top: clientY }) ?? {}
  if (pos === undefined) return
  // An atom is selected as a whole, which is what the entries for pictures and formulas look for.
  // Elsewhere a click at 7 leaves a selection from 5 to 9 alone, while one at 12 moves the caret
  // there.
  if (inside >= 0 && doc.nodeAt(inside)?.isAtom) view.dispatch(tr.setSelection(NodeSelection.create(doc, inside)))
  else if (!selection.ranges.some(({ $from, $to }) => $from.pos <= pos && pos <= $to.pos)) {
    view.dispatch(tr.setSelection(Selection.near(doc.resolve(pos))))
  }
}
