/*
 * Ties a ProseMirror view to a frame and a list of plug-ins, and speaks HTML to the outside.
 * Incoming HTML is parsed and passed through the plug-ins' `fix` before it becomes a document, and
 * `getData` writes the document out again. Edits in the view and states returned by commands go
 * through `setState`, which may fire "change"; loading, the undo reset and the read-only switch go
 * straight to `show` and don't. Both ways end in `show`, which updates the view, then redraws the
 * frame, and does nothing once the editor is destroyed.
 */
import { closeHistory } from 'prosemirror-history'
import { type Node, Slice } from 'prosemirror-model'
import { EditorState, Plugin } from 'prosemirror-state'
import { Transform } from 'prosemirror-transform'
import type { EditorView } from 'prosemirror-view'
import { convertFromHTML } from '../core/convertFromHTML.ts'
import { createHtmlWriter } from '../core/convertToHTML.ts'
import { createEditorState } from '../core/createEditorState.ts'
import { createView } from '../core/createView.ts'
import { replaceContent } from '../core/replaceContent.ts'
import { EditorFrame } from './EditorFrame.tsx'
import type { HtmlCommand, HtmlEditorConfig, HtmlEditorEvent, HtmlEditorPlugin, SourceComponent } from './types.ts'

type Listener = (event: HtmlEditorEvent) => unknown

/**
 * The editor of longer texts, made by `EditorConfigurations` on an element whose `value` or content it takes. It fires
 * "instanceReady", "afterSetData", "change", "focus", "blur", "beforeCommandExec", "afterCommandExec" and "destroy".
 */
export class HtmlEditor {
  readonly element: HTMLElement
  readonly config: HtmlEditorConfig
  readonly plugins: readonly HtmlEditorPlugin[]
  /** It has its own toolbar above it and the configured height. */
  readonly isFramed: boolean
  readonly frame: EditorFrame
  readonly view: EditorView
  status: 'loaded' | 'ready' | 'destroyed' = 'loaded'
  sourceComponent: SourceComponent | undefined
  readOnly: boolean
  /** In the text, its toolbar or one of its dialogs. */
  hasFocus = false
  isSelectionLocked = false
  private readonly commands: Record<string, HtmlCommand>
  private readonly disabledCommands = new Set<string>()
  private readonly listeners = new Map<string, Set<Listener>>()
  private readonly write = createHtmlWriter({ wrapFormulas: true })
  private readonly writeWithoutLinks = createHtmlWriter({ wrapFormulas: true, stripLink: true })

  constructor(element: HTMLElement, config: HtmlEditorConfig, plugins: HtmlEditorPlugin[], isFramed: boolean) {
    this.element = element
    this.config = config
    this.plugins = plugins
    this.isFramed = isFramed
    this.readOnly = config.readOnly ?? false
    // When two plug-ins bring a command of the same name, the later one in the list wins.
    this.commands = Object.assign({}, ...plugins.map((plugin) => plugin.commands))
    // `read` runs the plug-ins' fixes, which get this half-built editor and may look at `isFramed`
    // or `config`, so those fields are set before it.
    const content = this.read('value' in element ? String(element.value ?? '') : element.innerHTML)
    this.frame = new EditorFrame(this)
    // There is no view yet, so `viewProps` may keep the editor for later handlers but must not
    // touch `view` or `state` at once. Work that needs them belongs in `init`, which runs after
    // the view is made.
    const viewProps = plugins.map((plugin) => plugin.viewProps?.(this) ?? {})
    this.view = createView(this.frame.text, {
      state: this.createState(content),
      plugins: viewProps.map((props) => ({ viewPlugin: new Plugin({ props }) })),
      settings: () => this.frame.textSettings(),
      onStyleKey: (style) => this.execCommand(style.toLowerCase()),
      dispatchTransaction: (transaction) => this.setState(this.state.apply(transaction)),
    })
    for (const plugin of plugins) plugin.init?.(this)
    this.frame.draw()
    // After the code that made the editor has bound its listeners.
    queueMicrotask(() => {
      if (this.status === 'destroyed') return
      this.status = 'ready'
      this.fire('instanceReady')
    })
  }

  get state(): EditorState {
    return this.view.state
  }

  get container(): HTMLElement {
    return this.frame.container
  }

  getData({ stripLink = false } = {}): string {
    return (stripLink ? this.writeWithoutLinks : this.write)(this.state.doc)
  }

  /** Loading a text is no change. */
  setData(html: string | null | undefined): void {
    this.show(replaceContent(this.state, this.read(html)))
    this.fire('afterSetData')
  }

  /** In place of the selection. */
  insertHtml(html: string): void {
    const { content } = convertFromHTML(html)
    // The slice is open at both ends as far as possible, so the text of a lone pasted paragraph
    // joins the paragraph at the cursor. Empty HTML leaves the selected text in place, and a
    // caller that comes back after a wait may find the editor destroyed.
    if (html && this.status !== 'destroyed')
      this.view.dispatch(closeHistory(this.state.tr).replaceSelection(Slice.maxOpen(content, false)))
  }

  /** A picture, a formula or a prompt in place of the selection. */
  insertNode(node: Node): void {
    this.view.dispatch(closeHistory(this.state.tr).replaceSelectionWith(node).scrollIntoView())
  }

  setState(state: EditorState): void {
    const before = this.state.doc
    this.show(state)
    // Moving the selection keeps the same `doc` object and ends at the first test, which spares
    // writing the HTML twice. A different document that writes the same HTML is not reported
    // either.
    if (state.doc !== before && this.write(before) !== this.getData()) this.fire('change')
  }

  focus(): void {
    if (this.status !== 'destroyed') this.view.focus()
  }

  setReadOnly(readOnly = true): void {
    if (readOnly === this.readOnly) return
    this.readOnly = readOnly
    this.show(this.state)
  }

  /**
   * A newly created state starts its plug-ins' own states afresh, the undo history among them,
   * while text and selection stay.
   */
  resetUndo(): void {
    const { doc, selection, plugins } = this.state
    this.show(EditorState.create({ doc, selection, plugins }))
  }

  /** While a dialog works on the selection, the editor counts as focused. */
  lockSelection(): void {
    this.isSelectionLocked = true
  }

  /** The text gets the focus back, once the dialog has let go of it. */
  unlockSelection(): void {
    this.isSelectionLocked = false
    setTimeout(() => this.focus())
  }

  /**
   * Gives undefined for a name that no plug-in brings. `isEnabled` and `isOn` are worked out at
   * the call and don't follow later changes. `enable` only takes back `disable`: read-only mode or
   * a refusing `canRun` still keeps the command off.
   */
  getCommand(name: string) {
    const setDisabled = (isDisabled: boolean) => {
      if (isDisabled) this.disabledCommands.add(name)
      else this.disabledCommands.delete(name)
      this.frame.draw()
    }
    const command = this.commands[name]
    return (
      command && {
        isEnabled: !this.readOnly && !this.disabledCommands.has(name) && (command.canRun?.(this) ?? true),
        isOn: command.isOn?.(this.state),
        enable: () => setDisabled(false),
        disable: () => setDisabled(true),
      }
    )
  }

  /** Each command is a step of its own for undo. Tells whether it could run. */
  execCommand(name: string, value?: string): boolean {
    if (!this.getCommand(name)?.isEnabled) return false
    // Changes nothing in the text, but marks the history so that the command's first change opens
    // a new undo step instead of joining the typing before it.
    this.view.dispatch(closeHistory(this.state.tr))
    this.fire('beforeCommandExec', name)
    const result = this.commands[name]!.exec(this, value)
    // A command either returns the state to show or dispatches by itself. A promise is not
    // awaited, so "afterCommandExec" can fire while an asynchronous command is still at work.
    if (result instanceof EditorState) this.setState(result)
    this.fire('afterCommandExec', name)
    return true
  }

  /** Gives back the function that ends the listening. */
  on(name: string, listener: Listener): () => void {
    this.listeners.set(name, (this.listeners.get(name) ?? new Set()).add(listener))
    return () => this.listeners.get(name)?.delete(listener)
  }

  fire(name: string, data?: unknown): void {
    const event = { name, data, editor: this, getData: () => this.getData() }
    // Goes through a copy, so listeners added or removed by a listener count only from the next
    // event on.
    for (const listener of [...(this.listeners.get(name) ?? [])]) listener(event)
  }

  destroy(): void {
    if (this.status === 'destroyed') return
    // Fired while the view still stands, so listeners can read the text a last time.
    this.fire('destroy')
    this.status = 'destroyed'
    this.listeners.clear()
    this.view.destroy()
    this.frame.remove()
  }

  private show(state: EditorState): void {
    if (this.status === 'destroyed') return
    this.view.updateState(state)
    this.frame.draw()
  }

  private read(html: string | null | undefined): Node {
    return this.fix(new Transform(convertFromHTML(html))).doc
  }

  private createState(content: Node): EditorState {
    const fixes = new Plugin({
      appendTransaction: (transactions, _, state) => {
        // ProseMirror calls this again after an appended transaction, so a `fix` must leave a text
        // alone that it has already put right; otherwise this would never end.
        const tr = transactions.some(({ docChanged }) => docChanged) ? this.fix(state.tr) : undefined
        // Steps in a transaction clear the stored marks, so they are set again; without that, a
        // format chosen for the next typed letter would be lost.
        return tr?.docChanged ? tr.setStoredMarks(state.storedMarks) : null
      },
    })
    return createEditorState(content, { plugins: [fixes] })
  }

  /**
   * Changes `content` in place: a plain transform while HTML is read, a transaction while the user
   * edits. Plug-ins act in list order, each on the result of those before.
   */
  private fix<Content extends Transform>(content: Content): Content {
    for (const plugin of this.plugins) plugin.fix?.(content, this)
    return content
  }
}
