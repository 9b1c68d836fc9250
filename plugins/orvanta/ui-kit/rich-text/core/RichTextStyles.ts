/** What the text of cards and its tools need. Every helper takes a state and gives a new one. */
export { EditorState, Selection as SelectionState } from 'prosemirror-state'
export { getBlockStyle, hasBlockStyle, insertAtBlockStart, removeAtBlockStart, setBlockData } from './blockStyles.ts'
export { getBlockType, selectedBlockTypes, toggleBlockType } from './blockTypes.ts'
export { convertFromHTML, stateFromElement } from './convertFromHTML.ts'
export { convertToHTML, isEmptyContent } from './convertToHTML.ts'
export { createEditorState } from './createEditorState.ts'
export { DefaultEditorStyle, getDefaultTextStyle, setDefaultTextStyle } from './DefaultEditorStyle.ts'
export { getSelectedText } from './entities.ts'
export { customStyleConfig, extractStyle } from './extractStyle.ts'
export {
  applyDefaultTextStyle,
  currentStyles,
  hasInlineStyle,
  retrieveCustomStyle,
  setInlineStyle,
  toggleInlineStyle,
} from './inlineStyles.ts'
export { insertMath, selectedFormula } from './insertMath.ts'
export { PluginEditor as default, PluginEditor } from './PluginEditor.tsx'
export { replaceContent } from './replaceContent.ts'
export { blockStyleFn } from './schema.ts'
export {
  callModifierForSelectedBlocks,
  getSelectedBlocks,
  selectByRange,
  selectCurrentBlock,
} from './selectedBlocks.ts'
export {
  BLOCK_STYLES,
  BLOCK_TYPE,
  CUSTOM_STYLES,
  DEFAULT_INDENTATION,
  INLINE_STYLE,
  isCustomStyle,
} from './styleNames.ts'
