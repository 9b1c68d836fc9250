import type { EditorState } from 'prosemirror-state'
import { Component, type ComponentType, createRef, type ReactNode, type Ref } from 'react'
import { convertFromHTML } from '../core/convertFromHTML.ts'
import { createHtmlWriter, type HtmlWriter } from '../core/convertToHTML.ts'
import { createEditorState } from '../core/createEditorState.ts'
import type { EditorPlugin } from '../core/EditorPlugin.ts'
import type { PluginEditorProps } from '../core/PluginEditor.tsx'
import { replaceContent } from '../core/replaceContent.ts'
import { createAudioPlugin, createImagePlugin, createMathPlugin } from './plugins.tsx'
import type { Focusable } from './withToolbar.tsx'

export interface HtmlProps {
  /** Not taken while the editor has the focus. */
  content?: string | null
  onChange?: (html: string) => unknown
  /** Pictures and sounds aren't shown. */
  textOnly?: boolean
  /** Changes wait for the blur, which reports even if there was none. */
  fireChangeOnBlur?: boolean
  /** New content is taken while the editor has the focus too. */
  updateWithForce?: boolean
}

export type EditorProps<Inner> = Omit<Inner, 'editorState' | 'onChange'> & HtmlProps

/** Called once for each editor, with the properties that it has at that moment. */
export type PluginFactory<Props> = (input: { editorProps: Props }) => EditorPlugin

interface State {
  hasFocus: boolean
  editorState: EditorState
}

/** An editor of HTML, made of one that edits states. Formulas, pictures and sounds come before the given plug-ins. */
export function createEditor<Inner extends PluginEditorProps>(
  StateEditor: ComponentType<Inner>,
  plugins: readonly EditorPlugin[] = [],
  factories: readonly PluginFactory<EditorProps<Inner>>[] = [],
) {
  type Props = EditorProps<Inner> & Omit<PluginEditorProps, 'editorState' | 'onChange'>
  // It gets its own properties too, which the type of a spread can't tell.
  const Wrapped = StateEditor as unknown as ComponentType<PluginEditorProps & { ref: Ref<Focusable> }>

  return class Editor extends Component<Props, State> {
    readonly editor = createRef<Focusable>()
    readonly plugins: EditorPlugin[]
    readonly toHTML: HtmlWriter
    /** The state as it is now; React hands it on a moment later. */
    readonly latest: State
    /** The owner's content that has been dealt with: given again, it resets nothing. */
    taken: string | undefined
    hasUnreportedChange = false

    constructor(props: Props) {
      super(props)
      const { textOnly, content } = props
      const own = [createMathPlugin(), createImagePlugin({ textOnly }), createAudioPlugin({ textOnly })]
      const made = factories.map((factory) => factory({ editorProps: props }))
      this.plugins = [...own, ...plugins, ...made, ...(props.plugins ?? [])]
      this.toHTML = createHtmlWriter({ plugins: this.plugins })
      this.taken = content ?? ''
      this.latest = { hasFocus: false, editorState: createEditorState(convertFromHTML(content, this.plugins)) }
      this.state = { ...this.latest }
    }

    focus(): void {
      this.editor.current?.focus()
    }

    getHTML(): string {
      return this.toHTML(this.latest.editorState.doc)
    }

    override componentDidUpdate(before: Props): void {
      if (before === this.props) return
      const content = this.props.content ?? ''
      if (content !== (before.content ?? '')) this.taken = undefined
      if (content === this.getHTML()) this.taken = content
      if (content === this.taken || (this.latest.hasFocus && !this.props.updateWithForce)) return
      this.taken = content
      const given = convertFromHTML(content, this.plugins)
      if (this.toHTML(given) === this.getHTML()) return
      this.hasUnreportedChange = false
      this.keep({ editorState: replaceContent(this.latest.editorState, given) })
    }

    override componentWillUnmount(): void {
      if (this.hasUnreportedChange) this.report()
    }

    /** Takes a new state; with `force` the owner is told whatever has changed and wherever the focus is. */
    readonly handleContentChange = (editorState: EditorState, force = false): void => {
      const before = this.getHTML()
      this.keep({ editorState })
      this.hasUnreportedChange ||= this.getHTML() !== before
      const isWaiting = this.latest.hasFocus && this.props.fireChangeOnBlur
      if (force === true || (this.hasUnreportedChange && !isWaiting)) this.report()
    }

    readonly handleEditorFocus = (event: FocusEvent): void => {
      this.keep({ hasFocus: true })
      this.props.onFocus?.(event)
    }

    readonly handleEditorBlur = (event: FocusEvent): void => {
      this.keep({ hasFocus: false })
      if (this.props.fireChangeOnBlur) this.report()
      this.props.onBlur?.(event)
    }

    keep(change: Partial<State>): void {
      this.setState({ ...Object.assign(this.latest, change) })
    }

    report(): void {
      this.hasUnreportedChange = false
      this.props.onChange?.(this.getHTML())
    }

    override render(): ReactNode {
      const { hasFocus, editorState } = this.state
      const { placeholder } = this.props
      return (
        <Wrapped
          aria-label={placeholder}
          {...this.props}
          ref={this.editor}
          plugins={this.plugins}
          placeholder={hasFocus ? '' : placeholder}
          editorState={editorState}
          onChange={this.handleContentChange}
          onFocus={this.handleEditorFocus}
          onBlur={this.handleEditorBlur}
        />
      )
    }
  }
}
