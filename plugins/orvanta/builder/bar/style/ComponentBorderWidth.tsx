/*
 * Sets the border width of the selected components with a slider that ends at 20 px. Every value
 * it reports is stored as the last width and passed to `changeStyles`, which shows it only while
 * `isAdjusting` is true and reports a change otherwise.
 */
import type { ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { LessonToolStore } from '#lesson/commands/lessonToolStores.ts'
import { DropdownToolItem } from '../base/DropdownToolItem.tsx'
import { ToolSlider } from '../base/dropdownParts.tsx'
import { canHaveBorder, changeStyles, onlyStyles } from './restyle.ts'

export class ComponentBorderWidth extends DropdownToolItem {
  static override toolName = 'ComponentBorderWidth'
  static override shouldDisplay = canHaveBorder
  static override defaultProps = {
    ...DropdownToolItem.defaultProps,
    iconCls: 'p-icon-border-size',
    text: lang.tools.component.borderWidth,
    disposedOnSelect: false,
  }

  static get currentValue(): number {
    return LessonToolStore.lastShapeComponentBorderWidth
  }

  handleRangeChange = (strokeWidth: number, isAdjusting = false): void => {
    LessonToolStore.setLastShapeComponentBorderWidth(strokeWidth)
    changeStyles(this.props, { strokeWidth }, isAdjusting)
  }

  override renderDropdownContent(): ReactNode {
    const styles = onlyStyles(this.props)
    // A single component without a width shows 0. Several show the last used width instead, since
    // they may differ.
    const value = styles ? (styles.strokeWidth ?? 0) : ComponentBorderWidth.currentValue
    return (
      <ToolSlider title={this.props.text} max={20} valueSuffix="px" value={value} onChange={this.handleRangeChange} />
    )
  }
}
