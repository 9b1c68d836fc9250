/*
 * Offers a dropdown that clears one kind of component, or all of them, from the selected card.
 * Each entry hands its type to `clearCard` with the tool's properties, and the click also closes
 * the dropdown through the base class.
 */
import type { ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { DropdownToolItem } from '../base/DropdownToolItem.tsx'
import { ToolMenuItem } from '../base/dropdownParts.tsx'
import type { ToolButtonProps } from '../base/ToolItem.tsx'
import { CLEAR_TYPES, clearCard } from './clearCard.ts'
import { hasNoCardToEdit } from './Selector.ts'

export { CLEAR_TYPES }

const { clear } = lang.tools

/**
 * The entries in the order they are shown; `type` also serves as the key.
 */
export const CLEAR_OPTIONS = [
  { type: CLEAR_TYPES.SCRIBBLE, iconCls: 'p-icon-pen-scribble', text: clear.annotations },
  { type: CLEAR_TYPES.SHAPE, iconCls: 'p-icon-shapes', text: clear.shapes },
  { type: CLEAR_TYPES.TEXT, iconCls: 'p-icon-text', text: clear.text },
  { type: CLEAR_TYPES.ALL, iconCls: 'p-icon-wipe-it', text: clear.all },
]

export class ComponentClear extends DropdownToolItem {
  static override toolName = 'ComponentClear'
  static override defaultProps = {
    ...DropdownToolItem.defaultProps,
    iconCls: 'p-icon-wipe-it',
    text: clear.title,
    dropdownWrapperCls: 'clear-options-dropdown',
  }

  override getButtonProps(): ToolButtonProps {
    // This replaces the `disabled` that the base takes from the properties, but `hasNoCardToEdit`
    // checks that one too. A card without components has nothing to clear.
    return { disabled: hasNoCardToEdit(this.props) || !this.props.selectedCard?.components.length }
  }

  override renderOptions(): ReactNode {
    const { selectedCard } = this.props
    return CLEAR_OPTIONS.map(({ type, ...look }) => (
      <ToolMenuItem key={type} {...look} onClick={() => selectedCard && clearCard(selectedCard, type, this.props)} />
    ))
  }
}
