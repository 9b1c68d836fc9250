import { CARD_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { lang } from '#foundation/locale/lang.ts'
import { ComponentEditingService } from '#lesson/commands/ComponentEditingService.ts'
import { sendEdit } from '#lesson/commands/sendEdit.ts'
import { defineTool } from '../base/defineTool.ts'
import { type ToolButtonProps, ToolItem } from '../base/ToolItem.tsx'

/** How long ink that was just committed gets to become the newest step. */
export const HISTORY_DELAY = 500

class HistoryItem extends ToolItem<{ isRedo?: boolean }> {
  override getButtonProps(): ToolButtonProps {
    const { isRedo, hasUndo, hasRedo, disabled, isLocalApp } = this.props
    return { disabled: !(isRedo ? hasRedo : hasUndo) || (disabled && !isLocalApp) }
  }

  override handleButtonDidClick(): void {
    ComponentEditingService.commitAnnotation()
    const event = { src: this, type: CARD_EVENT.HISTORY_CHANGE, data: { isRedo: this.props.isRedo } }
    setTimeout(() => sendEdit(this.props.onCardEvent, event), HISTORY_DELAY)
  }
}

export const Undo = defineTool(HistoryItem, 'Undo', { iconCls: 'p-icon-undo', text: lang.tools.undo, isRedo: false })
export const Redo = defineTool(HistoryItem, 'Redo', { iconCls: 'p-icon-redo', text: lang.tools.redo, isRedo: true })
