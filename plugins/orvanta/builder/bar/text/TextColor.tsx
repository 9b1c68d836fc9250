/*
 * Makes the tools for text colour and highlight from one class, told apart by `inlineStyle`. The
 * shown colour comes from the editor state, or from the default text style when there is no
 * editor, and a pick is applied through `changeText`. The plain colour is kept as no colour at
 * all, so that such words can follow what they lie on.
 */
import type { ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { groundOf } from '#lesson/stage/views/groundOf.ts'
import { inkOn } from '#lesson/stage/views/inkOn.ts'
import { ColorPalette } from '#ui-kit/controls/ColorPalette.tsx'
import {
  CUSTOM_STYLES,
  currentStyles,
  type EditorState,
  getDefaultTextStyle,
  hasInlineStyle,
  isEmptyContent,
  retrieveCustomStyle,
  setDefaultTextStyle,
  setInlineStyle,
} from '#ui-kit/rich-text/core/RichTextStyles.ts'
import { schema } from '#ui-kit/rich-text/core/schema.ts'
import { splitStyle } from '#ui-kit/rich-text/core/styleNames.ts'
import { defineTool } from '../base/defineTool.ts'
import { DropdownSection } from '../base/dropdownParts.tsx'
import type { ToolButtonProps } from '../base/ToolItem.tsx'
import { showColor } from '../style/ComponentFill.tsx'
import { TextToolItem } from './TextToolItem.tsx'

/** Picks the value of its `inlineStyle` for one text: the one at hand, or the next while that has no words. */
class TextColorItem extends TextToolItem<{ disableTransparent?: boolean }> {
  /**
   * The value is the second part of the split style name. Without an editor, or without this style
   * at hand, there is none, and `shownColor` falls back to the plain colour.
   */
  getCurrentColor(): string {
    const style = this.editorState && retrieveCustomStyle(currentStyles(this.editorState), this.property)
    return splitStyle(style ?? '')[1] ?? ''
  }

  handleColorPaletteDidClick = (picked: string): void => {
    // With black as the plain colour, picking "#000000" takes the colour away, but on a dark
    // ground the same pick is kept. The comparison is by string.
    const color = picked === this.plainColor ? '' : picked
    // With no words to mark, the pick is kept as the default for text to come. Once there are
    // words, the default is left alone.
    if (!this.editorState || isEmptyContent(this.editorState.doc)) setDefaultTextStyle(this.property, color)
    const isPlainInk = !color && this.property === CUSTOM_STYLES.COLOR
    // Clearing a highlight needs no special care, but plain ink does: the highlighted parts have
    // to keep it as a real colour.
    this.changeText((state) => (isPlainInk ? setPlainInk(state, picked) : setInlineStyle(state, this.property, color)))
  }

  override getButtonProps(): ToolButtonProps {
    return showColor(this.shownColor)
  }

  override renderDropdownContent(): ReactNode {
    return (
      <DropdownSection title={this.props.text}>
        <ColorPalette
          selectedColor={this.shownColor}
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
    const ownColor = this.editorState ? this.getCurrentColor() : getDefaultTextStyle(this.property)
    return String(ownColor || this.plainColor)
  }

  /** Of words without one of their own: the black or white that suits what they lie on, also once that has changed. */
  private get plainColor(): string {
    if (this.property !== CUSTOM_STYLES.COLOR) return 'transparent'
    const { selectedCard, selectedComponents = [] } = this.props
    const { backgroundColor, fill } = selectedComponents[0]?.styles ?? {}
    // The first component's own colour decides, and the card's ground is asked only when that
    // gives no ink. If neither does, the result is black.
    const ink = inkOn(backgroundColor || fill) ?? inkOn(selectedCard && groundOf(selectedCard))
    // Widened to six digits, so that it can equal the picked string in
    // `handleColorPaletteDidClick`.
    return ink === '#fff' ? '#ffffff' : '#000000'
  }
}

/** Words take the ink of their card or box, but where they are highlighted there is none: those keep the picked colour. */
function setPlainInk(state: EditorState, picked: string): EditorState {
  const { doc, selection, tr } = state
  const [ink, highlight] = [schema.marks[CUSTOM_STYLES.COLOR]!, schema.marks[CUSTOM_STYLES.BACKGROUND_COLOR]!]
  // A bare caret has no range to mark, so the style is set at the caret: the picked colour inside
  // a highlight, and false in place of a colour elsewhere.
  if (selection.empty)
    return setInlineStyle(state, ink.name, hasInlineStyle(currentStyles(state), highlight.name) && picked)
  for (const { $from, $to } of selection.ranges) {
    // The old ink goes first, over the whole range. After the loop below it would wipe out the
    // marks just added.
    tr.removeMark($from.pos, $to.pos, ink)
    // Walks the document from before the transaction. Its positions still fit, since changing
    // marks doesn't move text.
    doc.nodesBetween($from.pos, $to.pos, ({ marks, nodeSize }, start) => {
      // A node may reach beyond the selection: one from 5 to 15 with 8 to 12 selected gives 8 and
      // 12. Unclamped, words outside the selection would be coloured too.
      const [from, to] = [Math.max(start, $from.pos), Math.min(start + nodeSize, $to.pos)]
      if (highlight.isInSet(marks)) tr.addMark(from, to, ink.create({ value: picked }))
    })
  }
  return state.apply(tr)
}

export const TextColor = defineTool(TextColorItem, 'TextColor', {
  iconCls: 'p-icon-text',
  text: lang.tools.text.color,
  inlineStyle: CUSTOM_STYLES.COLOR,
  hasDropdown: true,
})

/**
 * The transparent swatch stays on offer, as it is how a highlight is removed: "transparent" is the
 * plain colour here, so picking it clears the style.
 */
export const TextBackgroundColor = defineTool(TextColorItem, 'TextBackgroundColor', {
  iconCls: 'p-icon-highlighter',
  text: lang.tools.text.backgroundColor,
  inlineStyle: CUSTOM_STYLES.BACKGROUND_COLOR,
  hasDropdown: true,
  disableTransparent: false,
})
