/*
 * Opens the property sections for the whole selection and passes their changes to the bar through
 * `changeStyles`. It doesn't touch the last used look itself: `PropertySections` stores that when
 * a shape is among the components.
 */
import type { ReactNode } from 'react'
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { lang } from '#foundation/locale/lang.ts'
import { DropdownToolItem } from '../base/DropdownToolItem.tsx'
import type { ToolButtonProps } from '../base/ToolItem.tsx'
import { PropertySections } from './PropertySections.tsx'
import { changeStyles, DASH_PATTERNS, ofType } from './restyle.ts'

/** All the settings of the selected shapes and texts in one dropdown, for bars without a second row. */
export class ComponentProperty extends DropdownToolItem {
  static override toolName = 'ComponentProperty'
  static override defaultProps = {
    ...DropdownToolItem.defaultProps,
    iconCls: 'p-icon-palette',
    text: lang.tools.componentProperties,
    dropdownWrapperCls: 'component-properties-dropdown',
    disposedOnSelect: false,
  }
  static readonly possibleValues = DASH_PATTERNS

  /**
   * One shape or text in the selection is enough to enable the button, unlike the items that use
   * `whenAll`. A change still goes to all the selected components.
   */
  override getButtonProps(): ToolButtonProps {
    const { disabled, selectedComponents = [] } = this.props
    return { disabled: disabled || !selectedComponents.some(ofType(COMPONENT_TYPE.SHAPE, COMPONENT_TYPE.TEXT)) }
  }

  override renderDropdownContent(): ReactNode {
    return (
      <PropertySections
        components={this.props.selectedComponents ?? []}
        onChange={(styles, isAdjusting) => changeStyles(this.props, styles, isAdjusting)}
      />
    )
  }
}
