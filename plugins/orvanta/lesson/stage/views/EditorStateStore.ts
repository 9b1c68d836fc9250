import { observable, runInAction } from 'mobx'
import type { EditorState, Selection } from 'prosemirror-state'
import { escapeHtml } from '#foundation/utils/escapeHtml.ts'
import { splitStyle } from '#ui-kit/rich-text/core/styleNames.ts'

/** The card text that is being typed, as the text tools need it. */
export interface FocusedEditor {
  readonly editorState: EditorState
  readonly state: { editorState: EditorState }
  /** The selected words, and the names of the styles at the caret. */
  readSelection(): { text: string; styles: Iterable<string> }
  focus(): void
  /** Ends the editing. */
  handleEditorBlur(): void
  handleExternalChange(editorState: EditorState, force?: boolean): void
}

/** A point in the window. */
export type TextPlace = Pick<MouseEvent, 'clientX' | 'clientY'>

type StateListener = (editorState: EditorState) => unknown
type FormulaListener = (formula: string) => unknown

const editingId = observable.box<string | undefined>(undefined)
const stateListeners = new Set<StateListener>()
const formulaListeners = new Set<FormulaListener>()
let focused: FocusedEditor | null = null
let pressedAt: TextPlace | undefined

/** Carries editor states between the card text that has the focus and the text tools, which never hold a text themselves. */
export const EditorStateStore = {
  /** The text box or shape that is open for typing. Observable. */
  get editingId(): string | undefined {
    return editingId.get()
  },

  /** The press that has opened it, if one has. */
  get pressedAt(): TextPlace | undefined {
    return pressedAt
  },

  /** Opens a component for typing; without one, none is open. */
  editText(componentId: string | undefined, place?: TextPlace): void {
    if (componentId === editingId.get()) return
    focused?.handleEditorBlur()
    pressedAt = place
    runInAction(() => editingId.set(componentId))
  },

  /** For the editor itself. */
  setFocusInstance(editor: FocusedEditor | null): void {
    focused = editor
  },

  getFocusInstance: (): FocusedEditor | null => focused,
  getFocusInstanceSelection: (): Selection | null => focused?.editorState.selection ?? null,

  blurCurrentEditor(): void {
    EditorStateStore.editText(undefined)
    getSelection()?.removeAllRanges()
  },

  /** The selected words as markup, in those of their styles that have a value. */
  getCurrentSelectionText(): string | undefined {
    const { text, styles = [] } = focused?.readSelection() ?? {}
    if (!text) return undefined
    const declarations = [...styles]
      .map((name) => splitStyle(name.replaceAll('"', '')))
      .flatMap(([property, value]) => (value ? `${property}: ${value};` : []))
    return `<span style='${escapeHtml(declarations.join(''))}'>${escapeHtml(text)}</span>`
  },

  /** The state becomes that of the focused text, and the tools hear of it. */
  updateState(editorState: EditorState): void {
    if (focused && focused.editorState !== editorState) focused.handleExternalChange(editorState)
    else for (const listener of [...stateListeners]) listener(editorState)
  },

  updateFormula,
  reportFormulaClick: updateFormula,

  addListener(listener: StateListener): void {
    if (focused) listener(focused.editorState)
    stateListeners.add(listener)
  },

  removeListener: (listener: StateListener): void => void stateListeners.delete(listener),
  addFormulaListener: (listener: FormulaListener): void => void formulaListeners.add(listener),
  removeFormulaListener: (listener: FormulaListener): void => void formulaListeners.delete(listener),
}

function updateFormula(formula: string): void {
  for (const listener of [...formulaListeners]) listener(formula)
}
