/*
 * Draws the buttons for inline styles, block types and indentation. No state is kept here: a
 * button reads the `editorState` it is given, and a press hands a changed one to `onChange`, after
 * which the owner has to draw again. The named tools at the end are the two generic buttons,
 * filled in by `withStyle` with a style name, an icon and a text.
 */
import { type ComponentType, memo } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { insertAtBlockStart } from '../core/blockStyles.ts'
import { toggleBlockType } from '../core/blockTypes.ts'
import { currentStyles, hasInlineStyle, toggleInlineStyle } from '../core/inlineStyles.ts'
import { select } from '../core/selectedBlocks.ts'
import { BLOCK_TYPE, DEFAULT_INDENTATION, INLINE_STYLE } from '../core/styleNames.ts'
import { ToolButton, type ToolLook, type ToolProps } from './ToolButton.tsx'

type ButtonProps = ToolProps & ToolLook

/** Switches an inline style; the defaults of lesson text stay as they are. */
export function InlineStyleButton({
  editorState,
  onChange,
  inlineStyle,
  ...look
}: ButtonProps & { inlineStyle: string }) {
  // `onPress` comes after `look`, so no caller can replace what the press does.
  return (
    <ToolButton
      {...look}
      selected={hasInlineStyle(currentStyles(editorState), inlineStyle)}
      onPress={() => onChange(toggleInlineStyle(editorState, inlineStyle, true))}
    />
  )
}

export function BlockStyleButton({ editorState, onChange, blockStyle, ...look }: ButtonProps & { blockStyle: string }) {
  return <ToolButton {...look} onPress={() => onChange(toggleBlockType(editorState, blockStyle))} />
}

/** A tool made of a button and its settings, which are asked for when it draws. What it is given wins over them. */
export function withStyle<Settings extends ToolLook>(
  Button: ComponentType<ToolProps & Settings>,
  settings: () => Settings,
) {
  // `settings` runs at each draw and not when the module loads, so `lang` may still be filled
  // after the tools are made. As `memo` skips draws with equal props, a later change of the texts
  // alone doesn't show.
  return memo(function StyleTool(props: ToolProps & Partial<Settings>) {
    return <Button {...settings()} {...props} />
  })
}

const inlineTool = (inlineStyle: string, iconCls: string, text: keyof typeof lang.elementEditor.tools) =>
  withStyle(InlineStyleButton, () => ({ inlineStyle, iconCls, buttonText: lang.elementEditor.tools[text] }))

const blockTool = (blockStyle: string, iconCls: string, text: keyof typeof lang.elementEditor.tools) =>
  withStyle(BlockStyleButton, () => ({ blockStyle, iconCls, buttonText: lang.elementEditor.tools[text] }))

export const TextBold = inlineTool(INLINE_STYLE.BOLD, 'p-icon-bold', 'TextBold')
export const TextItalic = inlineTool(INLINE_STYLE.ITALIC, 'p-icon-italic', 'TextItalic')
export const TextUnderline = inlineTool(INLINE_STYLE.UNDERLINE, 'p-icon-underline', 'TextUnderline')
export const TextBulletList = blockTool(BLOCK_TYPE.UNORDERED_LIST_ITEM, 'p-icon-list-ul', 'BulletList')
export const TextNumberList = blockTool(BLOCK_TYPE.ORDERED_LIST_ITEM, 'p-icon-list-ol', 'NumberList')

/** Indents the paragraph in which the selection begins. */
export function RichTextIndent({ editorState, onChange, ...look }: ButtonProps) {
  const handlePress = () => {
    // Only `from` goes in, so the end of a longer selection plays no part in where the indentation
    // lands.
    const start = select(editorState, editorState.selection.from).selection
    onChange(insertAtBlockStart(editorState, DEFAULT_INDENTATION, start))
  }
  const buttonText = lang.elementEditor.tools.TextIndent
  // The icon, the text and `repeats` stand before `look` and can be overridden; `onPress` stands
  // behind it and can't.
  return <ToolButton iconCls="p-icon-indent" buttonText={buttonText} repeats {...look} onPress={handlePress} />
}
