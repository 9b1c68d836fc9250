import type { Commands } from 'mathlive'

/** Keys that write nothing, by the library's names for them and for its commands. */
export const FIELD_KEYS: Record<string, keyof Commands> = {
  '[ArrowLeft]': 'moveToPreviousChar',
  '[ArrowRight]': 'moveToNextChar',
  '[ArrowUp]': 'moveUp',
  '[ArrowDown]': 'moveDown',
  '[Home]': 'moveToMathfieldStart',
  '[End]': 'moveToMathfieldEnd',
  'shift+[ArrowLeft]': 'extendSelectionBackward',
  'shift+[ArrowRight]': 'extendSelectionForward',
  'shift+[ArrowUp]': 'extendSelectionUpward',
  'shift+[ArrowDown]': 'extendSelectionDownward',
  'shift+[Home]': 'extendToMathFieldStart',
  'shift+[End]': 'extendToMathFieldEnd',
  'ctrl+[ArrowLeft]': 'moveToGroupStart',
  'ctrl+[ArrowRight]': 'moveToGroupEnd',
  '[Backspace]': 'deleteBackward',
  'shift+[Backspace]': 'deleteBackward',
  'ctrl+[Backspace]': 'deleteToGroupStart',
  '[Delete]': 'deleteForward',
  'ctrl+[Delete]': 'deleteToGroupEnd',
}
