import type { MouseEvent, ReactNode } from 'react'
import { EditorStateStore } from '#lesson/stage/views/EditorStateStore.ts'
import {
  currentStyles,
  type EditorState,
  getBlockType,
  hasInlineStyle,
  toggleBlockType,
  toggleInlineStyle,
} from '#ui-kit/rich-text/core/RichTextStyles.ts'
import { DropdownToolItem } from '../base/DropdownToolItem.tsx'
import type { ToolButtonProps } from '../base/ToolItem.tsx'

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
 * An item that changes the text that is being edited; by itself it switches its `inlineStyle` or `blockStyle`.
 * It reports no click to the bar, which would take the focus from that text.
 */
export class TextToolItem<P = object, S = object> extends DropdownToolItem<TextToolProps & P, TextToolState & S> {
  override componentDidMount(): void {
    EditorStateStore.addListener(this.handleEditorDidChange)
  }

  override componentWillUnmount(): void {
    EditorStateStore.removeListener(this.handleEditorDidChange)
  }

  /** Of the focused text; nothing while none has the focus. */
  get editorState(): EditorState | undefined {
    // Reading `editingId` has the item drawn again when the editing ends.
    return EditorStateStore.editingId ? EditorStateStore.getFocusInstance()?.editorState : undefined
  }

  hasCurrentStyle(): boolean {
    const {
      editorState,
      props: { inlineStyle, blockStyle },
    } = this
    if (!editorState) return false
    return inlineStyle
      ? hasInlineStyle(currentStyles(editorState), inlineStyle)
      : getBlockType(editorState) === blockStyle
  }

  override get isSelected(): boolean {
    return !this.props.hasDropdown && !this.props.hasModal && this.hasCurrentStyle()
  }

  override getButtonProps(): ToolButtonProps {
    return this.props.hasDropdown || this.props.hasModal
      ? {}
      : { className: 'mod-switch', 'aria-pressed': this.isSelected }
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
    return inlineStyle ? toggleInlineStyle(state, inlineStyle) : toggleBlockType(state, blockStyle)
  }

  protected changeText(change: (state: EditorState) => EditorState): void {
    if (this.editorState) EditorStateStore.updateState(change(this.editorState))
  }

  private handleEditorDidChange = (editorState: EditorState): void => this.setState({ editorState } as never)
}
