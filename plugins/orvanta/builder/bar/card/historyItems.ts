/*
 * One button class serves both directions, told apart by the default prop `isRedo`. The flag picks
 * the history fact that enables the button and the direction handed to `stepHistory`.
 */
import { lang } from '#foundation/locale/lang.ts'
import { defineTool } from '../base/defineTool.ts'
import { type ToolButtonProps, ToolItem } from '../base/ToolItem.tsx'
import { stepHistory } from './stepHistory.ts'

class HistoryItem extends ToolItem<{ isRedo?: boolean }> {
  override getButtonProps(): ToolButtonProps {
    const { isRedo, hasUndo, hasRedo, disabled, isLocalApp } = this.props
    // Without a step to take the button is disabled everywhere, but `disabled` counts only outside
    // the local app: with `hasUndo`, `disabled` and `isLocalApp` all true, Undo stays enabled.
    return { disabled: !(isRedo ? hasRedo : hasUndo) || (disabled && !isLocalApp) }
  }

  override handleButtonDidClick(): void {
    stepHistory(this.props, this.props.isRedo)
  }
}

export const Undo = defineTool(HistoryItem, 'Undo', {
  iconCls: 'p-icon-undo',
  text: lang.tools.undo,
  isRedo: false,
  repeats: true,
})
export const Redo = defineTool(HistoryItem, 'Redo', {
  iconCls: 'p-icon-redo',
  text: lang.tools.redo,
  isRedo: true,
  repeats: true,
})
