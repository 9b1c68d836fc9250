/*
 * Picks a fill colour and its opacity, stores both for the next new shape and hands them to the
 * selection. Button and dropdown take what they show from `calculateColorValue` and
 * `calculateSliderValue`, and send picks to `handleColorPaletteDidClick` and
 * `handleTransparencyDidChange`. A subclass can override these four and keep the rendering.
 */
import type { CSSProperties, ReactNode } from 'react'
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { lang } from '#foundation/locale/lang.ts'
import { LessonToolStore } from '#lesson/commands/lessonToolStores.ts'
import { ColorPalette } from '#ui-kit/controls/ColorPalette.tsx'
import { DropdownToolItem, type DropdownToolProps } from '../base/DropdownToolItem.tsx'
import { DropdownSection, ToolSlider } from '../base/dropdownParts.tsx'
import type { ToolButtonProps, ToolItemProps } from '../base/ToolItem.tsx'
import { changeStyles, fillOf, ofType, onlyStyles, opaque, percentOf, whenAll } from './restyle.ts'

interface ColorItemProps {
  /**
   * Leaves out the opacity slider. The transparent swatch is a separate matter, ruled by
   * `disableTransparent`.
   */
  hideTransparency?: boolean
  disableTransparent?: boolean
}

/** The fill of shapes and texts, and the base of the items that pick a colour. */
export class ComponentFill extends DropdownToolItem<ColorItemProps> {
  static override toolName = 'ComponentFill'
  static override shouldDisplay = whenAll(ofType(COMPONENT_TYPE.SHAPE, COMPONENT_TYPE.TEXT))
  static override defaultProps: ToolItemProps & DropdownToolProps & ColorItemProps = {
    ...DropdownToolItem.defaultProps,
    iconCls: 'p-icon-paint-bucket',
    text: lang.tools.component.fill,
    disableTransparent: false,
  }

  /** The last colour that was picked on this page; new shapes take it. */
  static get currentValue(): string {
    return LessonToolStore.lastShapeComponentFill
  }

  /**
   * One selected component shows its own fill; several show the last picked colour. The getter is
   * read from `ComponentFill` by name, so a subclass with another source has to override this
   * method too.
   */
  calculateColorValue(): string {
    const styles = onlyStyles(this.props)
    return styles ? fillOf(styles) : ComponentFill.currentValue
  }

  /**
   * Styles hold a fraction and the slider a percentage: 0.35 becomes 35. A missing opacity, or a
   * selection of several, gives 100.
   */
  calculateSliderValue(): number {
    return percentOf(onlyStyles(this.props)?.fillOpacity)
  }

  handleColorPaletteDidClick(fill: string): void {
    LessonToolStore.setLastShapeComponentFill(fill)
    changeStyles(this.props, { fill })
  }

  /**
   * The store keeps the percentage and the styles get the fraction: 40 is stored as 40 and applied
   * as 0.4. `restyle` then folds it into the colour, because the name ends in "Opacity".
   */
  handleTransparencyDidChange(percent: number, isAdjusting = false): void {
    LessonToolStore.setLastShapeComponentFillOpacity(percent)
    changeStyles(this.props, { fillOpacity: percent / 100 }, isAdjusting)
  }

  override getButtonProps(): ToolButtonProps {
    return showColor(this.calculateColorValue())
  }

  override renderDropdownContent(): ReactNode {
    const { text, hideTransparency, disableTransparent } = this.props
    return (
      <>
        <DropdownSection title={text}>
          <ColorPalette
            selectedColor={this.calculateColorValue()}
            disableTransparent={disableTransparent}
            onColorDidClick={(color) => this.handleColorPaletteDidClick(color)}
          />
        </DropdownSection>
        {!hideTransparency && (
          <ToolSlider
            title={lang.tools.component.fillOpacity}
            value={this.calculateSliderValue()}
            onChange={(percent, isAdjusting) => this.handleTransparencyDidChange(percent, isAdjusting)}
          />
        )}
      </>
    )
  }
}

/** Button properties that show a colour as a stripe under the icon, where white and "transparent" can be seen too. */
export function showColor(color: string): ToolButtonProps {
  const className = color === 'transparent' ? 'mod-color mod-transparent' : 'mod-color'
  // The stripe gets the colour without its alpha, so a faint fill can still be told by its hue.
  // The cast is needed because `CSSProperties` doesn't know custom properties.
  return { className, style: { '--ov-tool-color': opaque(color) || 'currentColor' } as CSSProperties }
}
