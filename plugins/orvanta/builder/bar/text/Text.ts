/*
 * Adds a text box to the selected card at a click, after blurring the current editor. The button
 * is disabled by `hasNoCardToEdit`, and the handler still checks for a card, because `newTextBox`
 * is made for one.
 */
import { lang } from '#foundation/locale/lang.ts'
import { EditorStateStore } from '#lesson/stage/views/EditorStateStore.ts'
import { defineTool } from '../base/defineTool.ts'
import { type ToolButtonProps, ToolItem } from '../base/ToolItem.tsx'
import { hasNoCardToEdit } from '../card/Selector.ts'
import { newTextBox } from './newTextBox.ts'

export class Text extends defineTool(ToolItem, 'Text', { iconCls: 'p-icon-text', text: lang.tools.text.title }) {
  override getButtonProps(): ToolButtonProps {
    return { disabled: hasNoCardToEdit(this.props) }
  }

  override handleButtonDidClick(): void {
    const { selectedCard, onComponentCreate } = this.props
    EditorStateStore.blurCurrentEditor()
    if (selectedCard) onComponentCreate?.(newTextBox(selectedCard))
  }
}
