/*
 * Puts tables into the document and changes their rows and columns. The `table` command looks at
 * the selection first: inside a table it opens the cell menu, elsewhere a dialog, whose answer
 * `insertTable` turns into a new editor state. One record of cell commands feeds both the plugin's
 * commands and the menu entries, so the key of an entry is the name of the command that it runs.
 */
import type { Command, EditorState } from 'prosemirror-state'
import {
  addColumnAfter,
  addColumnBefore,
  addRowAfter,
  addRowBefore,
  deleteColumn,
  deleteRow,
  deleteTable,
  isInTable,
} from 'prosemirror-tables'
import { useId, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { Checkbox } from '../../../elements/choices/Checkbox.tsx'
import { NumberInput } from '../../../elements/inputs/NumberInput.tsx'
import { insertBlock } from '../../core/insertBlock.ts'
import { schema } from '../../core/schema.ts'
import { EditorDialog, Field } from '../EditorDialog.tsx'
import { choose, MenuEntries } from '../FloatingMenu.tsx'
import type { HtmlEditor } from '../HtmlEditor.ts'
import type { HtmlEditorPlugin, MenuEntry } from '../types.ts'
import { fromCommand, item } from './basics.ts'

/**
 * Both limits are handed to the number inputs of the dialog; `insertTable` takes whatever counts
 * it is given.
 */
const MAX_ROWS = 50
const MAX_COLUMNS = 12

/** Without its only row or column nothing of a table is left. */
const orWholeTable =
  (command: Command): Command =>
  (state, dispatch) =>
    command(state, dispatch) || deleteTable(state, dispatch)

/**
 * The order here is that of the menu. Each name is also the key of its label in
 * `lang.elementEditor.html.table`, so a new command needs a text there.
 */
const CELL_COMMANDS = {
  addRowBefore,
  addRowAfter,
  addColumnBefore,
  addColumnAfter,
  deleteRow: orWholeTable(deleteRow),
  deleteColumn: orWholeTable(deleteColumn),
  deleteTable,
}

/** The button makes a table; inside one it opens the cell's menu, for those without a second mouse button. */
export const table: HtmlEditorPlugin = {
  name: 'table',
  commands: {
    ...Object.fromEntries(Object.entries(CELL_COMMANDS).map(([name, command]) => [name, fromCommand(command)])),
    table: {
      // 'Table' is the name of the item below, whose `Menu` is `CellMenu`.
      exec: (editor) =>
        isInTable(editor.state)
          ? editor.frame.showMenu('Table')
          : editor.frame.showOverlay(<TableDialog editor={editor} />),
    },
  },
  items: { Table: { ...item('Table', 'table', 'table'), Menu: CellMenu } },
  // The same entries as in the button's menu; outside a table it adds none.
  contextMenu: (editor) => (isInTable(editor.state) ? cellEntries(editor) : []),
}

/**
 * Builds the whole table before it is inserted. With 3 rows, 2 columns and a header, the first row
 * gets two `table_header` cells and the other two rows get two `table_cell` each.
 */
export function insertTable(state: EditorState, rows: number, columns: number, hasHeader: boolean): EditorState {
  const { table, table_row, table_cell, table_header } = schema.nodes
  // `Array.from` calls this with an undefined value and the index, so only the index counts, and 0
  // is the top row.
  const row = (_: unknown, index: number) => {
    const cell = hasHeader && index === 0 ? table_header! : table_cell!
    return table_row!.create(
      null,
      Array.from({ length: columns }, () => cell.createAndFill()!),
    )
  }
  return insertBlock(state, table!.create(null, Array.from({ length: rows }, row)), 'inside')
}

/**
 * The entries are made anew on each call, so that each one is bound to the editor it was asked
 * for.
 */
function cellEntries(editor: HtmlEditor): MenuEntry[] {
  return (Object.keys(CELL_COMMANDS) as (keyof typeof CELL_COMMANDS)[]).map((command) => ({
    key: command,
    label: lang.elementEditor.html.table[command],
    isCaution: command === 'deleteTable',
    onSelect: () => choose(editor, command),
  }))
}

function CellMenu({ editor }: { editor: HtmlEditor }) {
  return <MenuEntries entries={cellEntries(editor)} />
}

function TableDialog({ editor }: { editor: HtmlEditor }) {
  // The three values stay here until the dialog is applied. Only then is `editor.state` read, so
  // the table goes into the document as it is at that moment.
  const [rows, setRows] = useState(3)
  const [columns, setColumns] = useState(2)
  const [hasHeader, setHasHeader] = useState(false)
  const texts = lang.elementEditor.html.table
  return (
    <EditorDialog
      editor={editor}
      title={lang.elementEditor.htmlTools.Table}
      onApply={() => editor.setState(insertTable(editor.state, rows, columns, hasHeader))}
    >
      <Field label={texts.rows}>
        <NumberInput aria-label={texts.rows} value={rows} min={1} max={MAX_ROWS} onChange={setRows} />
      </Field>
      <Field label={texts.columns}>
        <NumberInput aria-label={texts.columns} value={columns} min={1} max={MAX_COLUMNS} onChange={setColumns} />
      </Field>
      <Checkbox id={useId()} label={texts.header} hideLabel={false} checked={hasHeader} onChange={setHasHeader} />
    </EditorDialog>
  )
}
