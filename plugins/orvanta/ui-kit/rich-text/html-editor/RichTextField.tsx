import clsx from 'clsx'
import { Component, type ReactNode } from 'react'
import type { LegacyView } from '../../legacy/core/LegacyView.tsx'
import { SanitizedHtml } from '../../media/SanitizedHtml.tsx'
import { EditorConfigurations, type EditorKind } from './EditorConfigurations.ts'
import type { HtmlEditor } from './HtmlEditor.ts'
import type { HtmlEditorEvent } from './types.ts'

type Handler = (event: HtmlEditorEvent, editor: HtmlEditor, name: string) => unknown

export interface RichTextFieldProps {
  /** Reported with each event. */
  name?: string
  /** This and the following four are read when the editor is made. */
  editor?: EditorKind | ''
  placeholder?: string
  'aria-label'?: string
  rows?: number
  disabledTools?: string[]
  className?: string
  /** HTML. Another value is taken while nobody writes in the field. */
  value?: string | null
  /** The value is taken again, whatever the field holds. */
  forceUpdate?: boolean
  readOnly?: boolean
  disableAddResources?: boolean
  /** Milliseconds without a further change before one is reported; leaving the field reports at once. */
  changeTimeout?: number
  onInstanceReady?: Handler
  /** The event and the editor both give the HTML by `getData`. */
  onChange?: Handler
  onFocus?: Handler
  onBlur?: Handler
  /** Shows a panel that the editor opens, such as the resource picker. */
  onPrompt?: (panel: LegacyView) => unknown
}

/** An HTML editor as a component. */
export class RichTextField extends Component<RichTextFieldProps> {
  editor: HtmlEditor | undefined
  private waiting: { event: HtmlEditorEvent; timer: ReturnType<typeof setTimeout> } | undefined
  /** Coming back as the value, it is older than what has been typed since. */
  private reported: string | undefined

  getData(): string {
    return this.editor?.getData() ?? this.props.value ?? ''
  }

  focus(): void {
    this.editor?.focus()
  }

  /** The place is another for each kind of editor. */
  private readonly handlePlace = (place: HTMLDivElement | null): void => {
    if (place) this.open(place)
    else this.close()
  }

  private open(place: HTMLDivElement): void {
    const { editor: kind, value, placeholder, rows, disabledTools, readOnly } = this.props
    if (kind === 'readOnly') return
    const element = Object.assign(place, { value: value ?? '' })
    const settings = { placeholder, rows, disabledTools, readOnly, label: this.props['aria-label'] }
    const editor = EditorConfigurations[kind || 'assessmentEditor'](element, settings)
    this.editor = editor
    editor.on('instanceReady', (event) => this.tell('onInstanceReady', event))
    editor.on('change', (event) => this.handleChange(event))
    editor.on('focus', (event) => this.tell('onFocus', event))
    editor.on('blur', (event) => {
      this.reportWaiting()
      this.tell('onBlur', event)
    })
    this.followProps(editor)
  }

  override componentDidUpdate(before: RichTextFieldProps): void {
    const { editor } = this
    if (!editor || before.editor !== this.props.editor) return
    this.followProps(editor)
    if (this.takesValue(editor, before)) this.takeValue(editor)
  }

  override componentWillUnmount(): void {
    this.close()
  }

  private close(): void {
    this.reportWaiting()
    this.editor?.destroy()
    this.editor = undefined
  }

  private takesValue(editor: HtmlEditor, before: RichTextFieldProps): boolean {
    const { value, forceUpdate } = this.props
    if ((value ?? '') === editor.getData()) return false
    if (forceUpdate && !before.forceUpdate) return true
    const isNew = value !== before.value && value !== this.reported
    return isNew && (forceUpdate || !(editor.hasFocus || this.waiting))
  }

  private takeValue(editor: HtmlEditor): void {
    clearTimeout(this.waiting?.timer)
    this.waiting = this.reported = undefined
    const { doc } = editor.state
    editor.setData(this.props.value)
    // The owner may only spell the HTML of the same text in another way.
    if (editor.state.doc !== doc) editor.resetUndo()
  }

  private followProps(editor: HtmlEditor): void {
    const { readOnly = false, disableAddResources, onPrompt } = this.props
    editor.setReadOnly(readOnly)
    editor.sourceComponent = onPrompt && { prompt: (panel) => this.props.onPrompt?.(panel) }
    editor.getCommand('openResources')?.[disableAddResources ? 'disable' : 'enable']()
  }

  private handleChange(event: HtmlEditorEvent): void {
    const { changeTimeout } = this.props
    clearTimeout(this.waiting?.timer)
    this.waiting = { event, timer: setTimeout(() => this.reportWaiting(), changeTimeout) }
    if (!changeTimeout) this.reportWaiting()
  }

  /** Reports what was typed without waiting for a pause. */
  reportWaiting(): void {
    const { waiting } = this
    if (!waiting) return
    clearTimeout(waiting.timer)
    this.waiting = undefined
    this.reported = waiting.event.getData()
    this.tell('onChange', waiting.event)
  }

  private tell(handler: 'onInstanceReady' | 'onChange' | 'onFocus' | 'onBlur', event: HtmlEditorEvent): void {
    this.props[handler]?.(event, event.editor, this.props.name ?? '')
  }

  override render(): ReactNode {
    const { editor, className, value } = this.props
    if (editor === 'readOnly') return <SanitizedHtml isBlock wrapperCls={className} text={value ?? ''} />
    return <div key={editor} ref={this.handlePlace} className={clsx('ov-rich-text-field', className)} />
  }
}

export { RichTextField as default, RichTextField as RichTextInput }
