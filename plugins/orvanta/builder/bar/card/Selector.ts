/*
 * A sticky tool that reports itself to the bar when clicked, and the check for an editable card
 * that it shares with other tools.
 */
import { lang } from '#foundation/locale/lang.ts'
import { TOOL_ACTION } from '#lesson/commands/TOOL_ACTION.ts'
import { isSegmentCard, isStandAloneCard } from '#lesson/model/cardKinds.ts'
import { type ToolButtonProps, ToolItem, type ToolItemProps } from '../base/ToolItem.tsx'

export class Selector extends ToolItem {
  static override toolName = 'Selector'
  static override defaultProps: ToolItemProps = {
    ...ToolItem.defaultProps,
    iconCls: 'p-icon-select',
    text: lang.tools.selector,
    action: TOOL_ACTION.SELECTOR_MODE,
    sticky: true,
  }

  override getButtonProps(): ToolButtonProps {
    return { disabled: hasNoCardToEdit(this.props) }
  }
}

/**
 * True also for a segment card, unless that card stands alone as well.
 */
export function hasNoCardToEdit({ disabled, selectedCard: card }: ToolItemProps): boolean {
  return disabled || !card || (isSegmentCard(card) && !isStandAloneCard(card))
}
