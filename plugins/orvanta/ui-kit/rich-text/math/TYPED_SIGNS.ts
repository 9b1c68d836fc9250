import type { Commands } from 'mathlive'

export const TYPED_FUNCTIONS = new Set('sin cos tan cot arcsin arccos arctan log ln lg'.split(' '))
const LETTERS = 'alpha beta gamma delta epsilon theta lambda pi phi sigma omega Delta Sigma Omega'.split(' ')

/** Names that are written as one sign or function once they are typed out, unless they belong to a longer word. */
export const TYPED_WORDS = new Map([
  ...[...TYPED_FUNCTIONS, ...LETTERS].map((name) => [name, `\\${name}`] as const),
  ['sqrt', '\\sqrt{#?}'],
])

/** Signs that a keyboard doesn't have, by the last two that are typed for them. */
export const TYPED_PAIRS = new Map([
  ['<=', '≤'],
  ['≤>', '⇔'],
  ['>=', '≥'],
  ['!=', '≠'],
  ['+-', '±'],
  ['->', '→'],
  ['<→', '↔'],
  ['=>', '⇒'],
])

/** Keys that write nothing, by the library's names for them and for its commands. */
export const FIELD_KEYS: Record<string, keyof Commands> = {
  '[ArrowLeft]': 'moveToPreviousChar',
  '[ArrowRight]': 'moveToNextChar',
  '[ArrowUp]': 'moveUp',
  '[ArrowDown]': 'moveDown',
  '[Home]': 'moveToMathfieldStart',
  '[End]': 'moveToMathfieldEnd',
  '[Tab]': 'moveToNextGroup',
  'shift+[Tab]': 'moveToPreviousGroup',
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
