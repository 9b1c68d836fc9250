import type { ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { groundOf } from '#lesson/stage/views/groundOf.ts'
import { inkOn } from '#lesson/stage/views/inkOn.ts'
import { ColorPalette } from '#ui-kit/controls/ColorPalette.tsx'
import {
  CUSTOM_STYLES,
  currentStyles,
  getDefaultTextStyle,
  retrieveCustomStyle,
  setDefaultTextStyle,
  setInlineStyle,
} from '#ui-kit/rich-text/core/RichTextStyles.ts'
import { splitStyle } from '#ui-kit/rich-text/core/styleNames.ts'
import { defineTool } from '../base/defineTool.ts'
import { DropdownSection } from '../base/dropdownParts.tsx'
import type { ToolButtonProps } from '../base/ToolItem.tsx'
import { showColor } from '../style/ComponentFill.tsx'
import { TextToolItem } from './TextToolItem.tsx'

/** Picks the value of its `inlineStyle` from the palette. From its first pick on it shows that one. */
class TextColorItem extends TextToolItem<{ disableTransparent?: boolean }, { picked?: string }> {
  getCurrentColor(): string {
    const style = this.editorState && retrieveCustomStyle(currentStyles(this.editorState), this.property)
    return splitStyle(style ?? '')[1] ?? ''
  }

  handleColorPaletteDidClick = (picked: string): void => {
    const color = picked === 'transparent' ? '' : picked
    // Also for the next text, when none is being edited.
    setDefaultTextStyle(this.property, color)
    this.changeText((state) => setInlineStyle(state, this.property, color))
    this.setState({ picked })
  }

  override getButtonProps(): ToolButtonProps {
    // Without a colour of its own a text has the one that suits its card.
    const { selectedCard } = this.props
    const ink = (selectedCard && inkOn(groundOf(selectedCard))) ?? ''
    return showColor(this.shownColor || (this.property === CUSTOM_STYLES.COLOR ? ink : 'transparent'))
  }

  override renderDropdownContent(): ReactNode {
    return (
      <DropdownSection title={this.props.text}>
        <ColorPalette
          selectedColor={this.state.picked ?? this.getCurrentColor()}
          disableTransparent={this.props.disableTransparent}
          onColorDidClick={this.handleColorPaletteDidClick}
        />
      </DropdownSection>
    )
  }

  private get property(): string {
    return this.props.inlineStyle ?? ''
  }

  private get shownColor(): string {
    return this.state.picked || this.getCurrentColor() || String(getDefaultTextStyle(this.property) ?? '')
  }
}

export const TextColor = defineTool(TextColorItem, 'TextColor', {
  iconCls: 'p-icon-text',
  text: lang.tools.text.color,
  inlineStyle: CUSTOM_STYLES.COLOR,
  hasDropdown: true,
})

export const TextBackgroundColor = defineTool(TextColorItem, 'TextBackgroundColor', {
  iconCls: 'p-icon-highlighter',
  text: lang.tools.text.backgroundColor,
  inlineStyle: CUSTOM_STYLES.BACKGROUND_COLOR,
  hasDropdown: true,
  disableTransparent: false,
})
