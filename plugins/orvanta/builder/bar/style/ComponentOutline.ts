/*
 * Turns the fill item into one for the border colour. The rendering stays that of `ComponentFill`,
 * while the overrides read, store and change the stroke in place of the fill. `canHaveBorder` lets
 * it appear for more types than the fill does.
 */
import { lang } from '#foundation/locale/lang.ts'
import { LessonToolStore } from '#lesson/commands/lessonToolStores.ts'
import { ComponentFill } from './ComponentFill.tsx'
import { canHaveBorder, changeStyles, onlyStyles, percentOf, strokeOf } from './restyle.ts'

export class ComponentOutline extends ComponentFill {
  static override toolName = 'ComponentOutline'
  static override shouldDisplay = canHaveBorder
  static override defaultProps = {
    ...ComponentFill.defaultProps,
    iconCls: 'p-icon-square-o',
    text: lang.tools.component.outline,
  }

  static override get currentValue(): string {
    return LessonToolStore.lastShapeComponentBorder
  }

  override calculateColorValue(): string {
    const styles = onlyStyles(this.props)
    return styles ? strokeOf(styles) : ComponentOutline.currentValue
  }

  override calculateSliderValue(): number {
    return percentOf(onlyStyles(this.props)?.strokeOpacity)
  }

  /**
   * The width stays as it is. For a component that isn't a shape, `restyle` sets `borderWidth`
   * only when `strokeWidth` is among the changes, so a colour alone doesn't give it one.
   */
  override handleColorPaletteDidClick(stroke: string): void {
    LessonToolStore.setLastShapeComponentBorder(stroke)
    changeStyles(this.props, { stroke })
  }

  override handleTransparencyDidChange(percent: number, isAdjusting = false): void {
    LessonToolStore.setLastShapeComponentBorderOpacity(percent)
    changeStyles(this.props, { strokeOpacity: percent / 100 }, isAdjusting)
  }
}
