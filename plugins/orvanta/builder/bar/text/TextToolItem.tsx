import type { MouseEvent, ReactNode } from 'react'
import { EditorStateStore } from '#lesson/stage/views/EditorStateStore.ts'
import {
  convertToHTML,
  currentStyles,
  type EditorState,
  getBlockType,
  hasInlineStyle,
  toggleBlockType,
  toggleInlineStyle,
} from '#ui-kit/rich-text/core/RichTextStyles.ts'
import { DropdownToolItem } from '../base/DropdownToolItem.tsx'
import type { ToolButtonProps } from '../base/ToolItem.tsx'
import { markAll, selectedTexts } from './selectedTexts.ts'

export interface TextToolProps {
  inlineStyle?: string
  blockStyle?: string
  /** The button opens a dropdown with what `renderOptions` gives. */
  hasDropdown?: boolean
  /** The button opens what `renderModal` gives. */
  hasModal?: boolean
}

interface TextToolState {
  /** Kept so that the item is drawn again with the text. */
  editorState?: EditorState
  showModal?: boolean
}

/**
 * An item that changes the text that is being edited, or else all of the selected text boxes. By itself it switches its
 * `inlineStyle` or `blockStyle`. It reports no click to the bar, which would take the focus from the text.
 */
export class TextToolItem<P = object, S = object> extends DropdownToolItem<TextToolProps & P, TextToolState & S> {
  override componentDidMount(): void {
    EditorStateStore.addListener(this.handleEditorDidChange)
  }

  override componentWillUnmount(): void {
    EditorStateStore.removeListener(this.handleEditorDidChange)
  }

  /** Of the focused text, or of the first selected text box; nothing where there are no words to change. */
  get editorState(): EditorState | undefined {
    // Reading `editingId` has the item drawn again when the editing ends.
    if (EditorStateStore.editingId) return EditorStateStore.getFocusInstance()?.editorState
    const [first] = selectedTexts(this.props.selectedComponents)
    return first && markAll(first)
  }

  /** Whether the next text box takes what this item shows: to select one isn't to choose its looks for others. */
  get setsDefault(): boolean {
    return Boolean(EditorStateStore.editingId) || !this.editorState
  }

  hasCurrentStyle(state = this.editorState): boolean {
    const { inlineStyle, blockStyle } = this.props
    if (!state) return false
    return inlineStyle ? hasInlineStyle(currentStyles(state), inlineStyle) : getBlockType(state) === blockStyle
  }

  override get isSelected(): boolean {
    return !this.props.hasDropdown && !this.props.hasModal && this.hasCurrentStyle()
  }

  override getButtonProps(): ToolButtonProps {
    if (this.props.hasDropdown) return {}
    const disabled = this.props.disabled || !this.editorState
    return this.props.hasModal ? { disabled } : { disabled, className: 'mod-switch', 'aria-pressed': this.isSelected }
  }

  override handleButtonDidClick(event?: MouseEvent): void {
    if (this.props.hasDropdown) super.handleButtonDidClick(event)
    else if (this.props.hasModal) this.toggleModal(true)
    else this.changeText((state) => this.applyTo(state))
  }

  toggleModal(showModal: boolean): void {
    this.setState({ showModal } as never)
  }

  renderModal(): ReactNode {
    return null
  }

  override renderItem(buttonProps: ToolButtonProps): ReactNode {
    return (
      <>
        {this.props.hasDropdown ? super.renderItem(buttonProps) : this.renderButtonContainer(buttonProps)}
        {this.state.showModal && this.renderModal()}
      </>
    )
  }

  protected applyTo(state: EditorState): EditorState {
    const { inlineStyle, blockStyle = '' } = this.props
    // Several texts end alike: as the first one does.
    if (this.hasCurrentStyle(state) !== this.hasCurrentStyle()) return state
    return inlineStyle ? toggleInlineStyle(state, inlineStyle) : toggleBlockType(state, blockStyle)
  }

  protected changeText(change: (state: EditorState) => EditorState): void {
    const { selectedComponents, onComponentChange } = this.props
    const { editorState } = this
    if (EditorStateStore.editingId) {
      if (editorState) EditorStateStore.updateState(change(editorState))
      return
    }
    const texts = selectedTexts(selectedComponents)
    const changed = texts.map((text) => {
      const [before, after] = [markAll(text), change(markAll(text))]
      return after.doc.eq(before.doc) ? text : { ...text, blob: { ...text.blob, content: convertToHTML(after) } }
    })
    if (texts.length > 0) onComponentChange?.(changed, texts)
  }

  private handleEditorDidChange = (editorState: EditorState): void => this.setState({ editorState } as never)
}
