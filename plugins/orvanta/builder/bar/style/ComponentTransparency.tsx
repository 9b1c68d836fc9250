/*
 * Sets the overall opacity of the selected shapes and images with a slider. The value goes into
 * `baseOpacity`, which `restyle` folds into the colours, so at first the slider reads it back from
 * the alpha of the fill.
 */
import type { ReactNode } from 'react'
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { lang } from '#foundation/locale/lang.ts'
import { LessonToolStore } from '#lesson/commands/lessonToolStores.ts'
import { DropdownToolItem } from '../base/DropdownToolItem.tsx'
import { ToolSlider } from '../base/dropdownParts.tsx'
import { changeStyles, fillOf, ofType, onlyStyles, percentOf, readColor, whenAll } from './restyle.ts'

export class ComponentTransparency extends DropdownToolItem<object, { value?: number }> {
  static override toolName = 'ComponentTransparency'
  static override shouldDisplay = whenAll(ofType(COMPONENT_TYPE.SHAPE, COMPONENT_TYPE.IMAGE))
  static override defaultProps = {
    ...DropdownToolItem.defaultProps,
    iconCls: 'p-icon-transparency-icon',
    text: lang.tools.component.opacity,
    disposedOnSelect: false,
  }

  static get currentValue(): number {
    return LessonToolStore.lastShapeComponentOpacity
  }

  handleRangeChange = (value: number, isAdjusting = false): void => {
    LessonToolStore.setLastShapeComponentOpacity(value)
    changeStyles(this.props, { baseOpacity: value / 100 }, isAdjusting)
    // The fill's alpha carries the fill opacity as well, so from the first move on the slider goes
    // by this state.
    this.setState({ value })
  }

  override renderDropdownContent(): ReactNode {
    const styles = onlyStyles(this.props)
    const fill = styles && readColor(fillOf(styles))
    // An alpha of 128 gives 128 / 255, shown as 50. A fill that `readColor` can't read, such as
    // "transparent", leaves the last used opacity.
    const value = this.state.value ?? (fill ? percentOf(fill.a / 255) : ComponentTransparency.currentValue)
    return <ToolSlider title={this.props.text} value={styles ? value : 100} onChange={this.handleRangeChange} />
  }
}
