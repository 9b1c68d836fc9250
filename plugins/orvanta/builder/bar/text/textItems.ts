/*
 * Defines the bar's buttons for character styles, alignment, lists and indentation, mostly as
 * configurations of `TextToolItem`. Character styles and lists use its own switching, which reads
 * `inlineStyle` or else `blockStyle`. Alignment and indentation replace `applyTo`, because they
 * set or add something rather than switch it. The inherited click handler passes that method each
 * text's state, so these classes needn't know whether a text is open or only selected.
 */
import { LocaleStore } from '#foundation/locale/LocaleStore.ts'
import { lang } from '#foundation/locale/lang.ts'
import { readsFromRight } from '#foundation/locale/readsFromRight.ts'
import type { Css } from '#ui-kit/rich-text/core/css.ts'
import {
  BLOCK_STYLES,
  BLOCK_TYPE,
  DEFAULT_INDENTATION,
  type EditorState,
  getBlockStyle,
  insertAtBlockStart,
  removeAtBlockStart,
  selectedBlockTypes,
  setBlockData,
} from '#ui-kit/rich-text/core/RichTextStyles.ts'
import { defineTool } from '../base/defineTool.ts'
import type { ToolButtonProps } from '../base/ToolItem.tsx'
import { TextToolItem } from './TextToolItem.tsx'

export { DEFAULT_INDENTATION }

const { text: texts } = lang.tools
const LIST_ITEMS: string[] = [BLOCK_TYPE.UNORDERED_LIST_ITEM, BLOCK_TYPE.ORDERED_LIST_ITEM]

export class TextAlignment extends TextToolItem<{ alignment?: 'left' | 'center' | 'right' }> {
  override hasCurrentStyle(state = this.editorState): boolean {
    if (!state) return false
    // A list item's paragraph lies in the item, which lies in the list, so the list is two levels
    // up. Its whole text then decides the natural side; elsewhere the paragraph's own text does.
    const { $head } = state.selection
    const list = $head.node($head.depth - 2)
    const natural = sideOf((list && this.isInList(state) ? list : $head.parent).textContent)
    return (getBlockStyle(state, BLOCK_STYLES.TEXT_ALIGN) || natural) === this.props.alignment
  }

  override getButtonProps(): ToolButtonProps {
    const props = super.getButtonProps()
    // One list item among the selected blocks is enough to turn alignment off.
    return { ...props, disabled: props.disabled || (this.editorState && this.isInList(this.editorState)) }
  }

  private isInList(state: EditorState): boolean {
    return selectedBlockTypes(state).some((type) => LIST_ITEMS.includes(type))
  }

  protected override applyTo(state: EditorState): EditorState {
    const { alignment = 'left' } = this.props
    // An alignment that the text has by itself isn't written down: "left" on English words gives
    // no style, "right" gives an explicit one. In a right-to-left locale an empty block gets the
    // style in any case, since it has no text to take a side from.
    return setBlockData(
      state,
      (_, text): Css =>
        (text || !LocaleStore.isRTL()) && alignment === sideOf(text) ? {} : { [BLOCK_STYLES.TEXT_ALIGN]: alignment },
    )
  }
}

/** Where a text begins by itself, and an empty line waits. */
const sideOf = (text: string) => ((readsFromRight(text) ?? LocaleStore.isRTL()) ? 'right' : 'left')

/**
 * There is no state to be in, so the button is never shown as pressed, and each click adds or
 * removes one indentation.
 */
class Indentation extends TextToolItem<{ direction?: 1 | -1 }> {
  override hasCurrentStyle(): boolean {
    return false
  }

  override getButtonProps(): ToolButtonProps {
    return { disabled: super.getButtonProps().disabled }
  }

  protected override applyTo(state: EditorState): EditorState {
    return this.props.direction === -1 ? removeAtBlockStart(state) : insertAtBlockStart(state, DEFAULT_INDENTATION)
  }
}

type StyleName = 'Bold' | 'Italic' | 'Underline' | 'Strikethrough' | 'Subscript' | 'Superscript'

/**
 * One name yields everything: "Bold" gives the tool "TextStyleBold", the style "BOLD", the icon
 * "p-icon-bold" and the label `texts.bold`. A new name therefore needs a label under its
 * lower-case key.
 */
function styleItem(name: StyleName) {
  const key = name.toLowerCase() as Lowercase<StyleName>
  return defineTool(TextToolItem, `TextStyle${name}`, {
    inlineStyle: name.toUpperCase(),
    iconCls: `p-icon-${key}`,
    text: texts[key],
  })
}

const alignItem = (name: string, alignment: 'left' | 'center' | 'right') =>
  defineTool(TextAlignment, name, {
    alignment,
    iconCls: `p-icon-text-align-${alignment}`,
    text: texts.alignment[alignment],
  })

export const TextStyleBold = styleItem('Bold')
export const TextStyleItalic = styleItem('Italic')
export const TextStyleUnderline = styleItem('Underline')
export const TextStyleStrikethrough = styleItem('Strikethrough')
export const TextStyleSubscript = styleItem('Subscript')
export const TextStyleSuperscript = styleItem('Superscript')
export const TextAlignLeft = alignItem('TextAlignLeft', 'left')
export const TextAlignCenter = alignItem('TextAlignCenter', 'center')
export const TextAlignRight = alignItem('TextAlignRight', 'right')

/**
 * Without an `inlineStyle` the base class compares and switches the block type instead.
 */
export const TextListBullet = defineTool(TextToolItem, 'TextListBullet', {
  blockStyle: BLOCK_TYPE.UNORDERED_LIST_ITEM,
  iconCls: 'p-icon-list-ul',
  text: texts.bulletList,
})
export const TextListOrdered = defineTool(TextToolItem, 'TextListOrdered', {
  blockStyle: BLOCK_TYPE.ORDERED_LIST_ITEM,
  iconCls: 'p-icon-list-ol',
  text: texts.orderList,
})
export const TextIndent = defineTool(Indentation, 'TextIndent', {
  direction: 1,
  repeats: true,
  iconCls: 'p-icon-indent',
  text: texts.indent,
})
export const TextOutdent = defineTool(Indentation, 'TextOutdent', {
  direction: -1,
  repeats: true,
  iconCls: 'p-icon-outdent',
  text: texts.outdent,
})
