import { type EditorState, Selection, TextSelection } from 'prosemirror-state'
import { Component, createRef, type KeyboardEvent, type ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { forgetPickedColors } from '#ui-kit/rich-text/core/DefaultEditorStyle.ts'
import {
  applyDefaultTextStyle,
  convertFromHTML,
  convertToHTML,
  createEditorState,
  currentStyles,
  getSelectedText,
  isEmptyContent,
  PluginEditor,
  replaceContent,
} from '#ui-kit/rich-text/core/RichTextStyles.ts'
import { notePendingChanges, registerPendingChanges } from '../card/pendingChanges.ts'
import { CAPTURE_ID } from '../keyboard/shortcuts.ts'
import { EditorStateStore, type FocusedEditor } from './EditorStateStore.ts'
import { readableInk } from './readableInk.ts'
import { keepTypingStyle } from './typingStyle.ts'
import { writingDirection } from './writingDirection.ts'

export interface CardTextEditorProps {
  componentId: string
  content: string
  /** The text as the lesson has it, where `content` is only to begin with. */
  stored?: string
  /** Of its box. */
  fill?: string
  /** The first letter replaces what is there, and takes its style. */
  selectAll?: boolean
  applyDefaultStyle?: boolean
  placeholder?: string
  /** From the first change that isn't reported yet, so that co-editors also see a long text grow. */
  changeNotifyDelay?: number
  /** With the text from which this one was made: a co-editor may have changed the lesson's meanwhile. */
  onChange?: (html: string, seen: string) => unknown
  onFocus?: () => unknown
  onBlur?: () => unknown
}

/** A card's text while it is typed. It stays open while tools are used, until a press elsewhere on the stage. */
export class CardTextEditor
  extends Component<CardTextEditorProps, { editorState: EditorState }>
  implements FocusedEditor
{
  /** The newest state; React's may be a key press behind. */
  editorState = openText(this.props, () => this.props.fill)
  override state = { editorState: this.editorState }

  private readonly editor = createRef<PluginEditor>()
  /** The text as the lesson has it, and our reports that haven't come back as `content` yet. */
  private stored = this.editorState.doc
  private underWay: string[] = []
  /** What the typed text goes on from. */
  private seen = this.props.stored ?? this.props.content
  private timer: ReturnType<typeof setTimeout> | undefined
  private stopListening: (() => void) | undefined

  override componentDidMount(): void {
    const unregister = registerPendingChanges(this.flush, this.flush)
    const listening = new AbortController()
    for (const type of ['mousedown', 'touchstart']) {
      document.addEventListener(type, this.handlePagePress, { capture: true, signal: listening.signal })
    }
    this.stopListening = () => {
      unregister()
      listening.abort()
    }
    EditorStateStore.setFocusInstance(this)
    EditorStateStore.updateState(this.editorState)
    this.goToPress()
    this.focus()
    this.props.onFocus?.()
  }

  private goToPress(): void {
    const [view, place] = [this.editor.current?.view, EditorStateStore.pressedAt]
    const found = !this.props.selectAll && place && view?.posAtCoords({ left: place.clientX, top: place.clientY })
    if (!view || !found) return
    const { tr, doc } = view.state
    view.dispatch(tr.setSelection(Selection.near(doc.resolve(found.pos))))
  }

  override componentDidUpdate(before: CardTextEditorProps): void {
    const { content, fill } = this.props
    if (fill !== before.fill) this.editor.current?.view?.setProps({})
    if (content === before.content) return
    const echo = this.underWay.indexOf(content)
    this.underWay = this.underWay.slice(echo < 0 ? Infinity : echo + 1)
    // An undo or a co-editor has changed the text. What was typed since is newer, and wins.
    if (echo >= 0 || this.timer !== undefined) return
    const next = replaceContent(this.editorState, convertFromHTML(content), { isOfOthers: true })
    this.seen = this.props.stored ?? content
    if (next.doc.eq(this.stored)) return
    this.stored = next.doc
    this.handleChange(next)
  }

  override componentWillUnmount(): void {
    this.stopListening?.()
    this.handleEditorBlur()
  }

  readSelection() {
    return { text: getSelectedText(this.editorState), styles: currentStyles(this.editorState) }
  }

  focus(): void {
    this.editor.current?.focus()
  }

  handleEditorBlur(): void {
    this.flush()
    if (EditorStateStore.getFocusInstance() !== this) return
    EditorStateStore.setFocusInstance(null)
    if (EditorStateStore.editingId === this.props.componentId) EditorStateStore.editText(undefined)
    this.props.onBlur?.()
  }

  /** Typing goes on after a tool, unless the teacher is in a field of that tool. */
  handleExternalChange(editorState: EditorState, force = false): void {
    this.handleChange(editorState)
    if (force || !document.activeElement?.matches('input, textarea, select')) this.focus()
  }

  private readonly handleChange = (editorState: EditorState): void => {
    const { changeNotifyDelay = 2000 } = this.props
    const isEdit = editorState.doc !== this.editorState.doc
    this.editorState = editorState
    this.setState({ editorState })
    if (EditorStateStore.getFocusInstance() === this) EditorStateStore.updateState(editorState)
    if (!isEdit) return
    const isTyped = !editorState.doc.eq(this.stored)
    notePendingChanges(this, isTyped)
    if (changeNotifyDelay === 0) this.flush()
    else if (isTyped) this.timer ??= setTimeout(this.flush, changeNotifyDelay)
  }

  private readonly flush = (): void => {
    clearTimeout(this.timer)
    this.timer = undefined
    if (!this.editorState.doc.eq(this.stored)) {
      this.stored = this.editorState.doc
      if (!isEmptyContent(this.stored)) forgetPickedColors()
      const html = convertToHTML(this.editorState)
      this.underWay.push(html)
      const { seen } = this
      this.seen = html
      this.props.onChange?.(html, seen)
    }
    notePendingChanges(this, false)
  }

  private readonly handlePagePress = ({ target }: Event): void => {
    const isOnStage = target instanceof Element && target.closest('.ov-card-view, .ov-card-stage')
    const own = this.editor.current?.view?.dom.closest('.ov-component')
    // An empty box may be about to get its place there.
    const isOnGround = isOnStage && target.closest('.should-create-selection-rect')
    if (isOnGround && isEmptyContent(this.editorState.doc)) return
    if (isOnStage && !own?.contains(target)) this.handleEditorBlur()
  }

  private readonly handleKeyDown = (event: KeyboardEvent): void => {
    if (event.key !== 'Escape') return
    event.stopPropagation()
    this.handleEditorBlur()
    document.getElementById(CAPTURE_ID)?.focus({ preventScroll: true })
  }

  override render(): ReactNode {
    return (
      // biome-ignore lint/a11y/noStaticElementInteractions: hears the keys of the text box inside
      <div className="ov-card-text-editor" onKeyDown={this.handleKeyDown}>
        <PluginEditor
          ref={this.editor}
          className="ov-card-text"
          aria-label={lang.tools.text.title}
          editorState={this.state.editorState}
          placeholder={this.props.placeholder}
          keepsColors
          onChange={this.handleChange}
          onBlur={this.flush}
          onFormulaClick={EditorStateStore.updateFormula}
        />
      </div>
    )
  }
}

function openText(
  { content, selectAll, applyDefaultStyle = true }: CardTextEditorProps,
  readFill: () => string | undefined,
): EditorState {
  const loaded = createEditorState(content, {
    autoList: true,
    plugins: [keepTypingStyle, writingDirection, readableInk(readFill)],
  })
  const { doc, tr } = loaded
  const end = Selection.atEnd(doc)
  const state = loaded.apply(
    tr.setSelection(selectAll ? TextSelection.between(Selection.atStart(doc).$from, end.$to) : end),
  )
  return applyDefaultStyle && isEmptyContent(doc) ? applyDefaultTextStyle(state) : state
}
