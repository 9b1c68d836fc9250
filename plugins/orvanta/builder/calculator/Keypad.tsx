/*
 * Offers the calculator's keys as buttons and carries out their editing on a text input. `Keypad`
 * only reports which key was pressed; `typeKey` then changes the input's text or caret, and its
 * caller deals with Enter and passes the new text on.
 */
import clsx from 'clsx'
import { lang } from '#foundation/locale/lang.ts'
import { FUNCTION_NAMES } from './readLine.ts'

// biome-ignore format: one line for each row
const KEYS = [
  'sin', 'cos', 'tan', 'sqrt', 'abs', 'exp',
  'asin', 'acos', 'atan', 'ln', 'log', 'e',
  'x', 'y', 'π', '(', ')', 'backspace',
  '7', '8', '9', '÷', '^2', '^',
  '4', '5', '6', '×', 'left', 'right',
  '1', '2', '3', '−', 'enter',
  '0', '.', '=', '+',
]

const FACES: Record<string, string> = { sqrt: '√', asin: 'sin⁻¹', acos: 'cos⁻¹', atan: 'tan⁻¹', '^2': 'x²' }
const ICONS = { backspace: 'p-icon-backspace', left: 'p-icon-chevron-left', right: 'p-icon-chevron-right' }
/**
 * Finds a function's name with its bracket right before the caret. The leftmost match wins, so a
 * name that ends in a shorter one is taken whole.
 */
const FUNCTION_AT_END = new RegExp(`(${FUNCTION_NAMES.join('|')})\\($`)

/** The calculator's own keys: a board has no keyboard. They leave the focus in the line. */
export function Keypad({ onKey }: { onKey(key: string): void }) {
  const texts = lang.cardTools.calculator
  return (
    <fieldset className="ov-calculator__keypad" data-repeats aria-label={texts.keypad}>
      {KEYS.map((key) => {
        const editing = Object.hasOwn(ICONS, key) ? (key as keyof typeof ICONS) : undefined
        const kind =
          key === 'enter' ? 'mod-enter' : /^[\d.]$/.test(key) ? 'mod-digit' : key.length > 1 && !editing && 'mod-word'
        return (
          <button
            key={key}
            type="button"
            className={clsx('ov-calculator__key', editing && ICONS[editing], kind)}
            aria-label={editing && texts[editing]}
            title={editing && texts[editing]}
            onMouseDown={(event) => event.preventDefault()}
            onClick={() => onKey(key)}
          >
            {key === 'enter' ? lang.tools.calculator.enter : !editing && (FACES[key] ?? key)}
          </button>
        )
      })}
    </fieldset>
  )
}

/** Does to a line what a key other than Enter does. A function's name and its bracket come and go together. */
export function typeKey(input: HTMLInputElement, key: string): void {
  const [start, end] = [input.selectionStart ?? 0, input.selectionEnd ?? 0]
  if (key === 'left' || key === 'right') {
    // A selection collapses to its near end; a bare caret moves by one. With 2 to 5 selected, left
    // gives 2 and right gives 5; with the caret at 2 they give 1 and 3.
    const caret = key === 'left' ? Math.max(0, start - Number(start === end)) : end + Number(start === end)
    input.setSelectionRange(caret, caret)
  } else if (key === 'backspace') {
    // A selection is removed alone. Otherwise one character goes, or all five of 'sqrt(' if that
    // name is in the list.
    const length = start < end ? 0 : (FUNCTION_AT_END.exec(input.value.slice(0, start))?.[0].length ?? 1)
    input.setRangeText('', Math.max(0, start - length), end, 'end')
  } else {
    input.setRangeText(FUNCTION_NAMES.includes(key) ? `${key}(` : key, start, end, 'end')
  }
}
