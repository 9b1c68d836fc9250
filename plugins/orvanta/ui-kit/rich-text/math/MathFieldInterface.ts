import 'mathlive/fonts.css'
import { MathfieldElement } from 'mathlive'
import { joinLines } from '#foundation/formulas/joinLines.ts'
import { FIELD_KEYS } from './FIELD_KEYS.ts'
import { FormulaTypist } from './FormulaTypist.ts'
import { readableLatex } from './readableLatex.ts'
import { PLACE } from './readTypedLine.ts'

export type MathKey = 'left' | 'right' | 'backspace'

export interface MathField {
  /** Without a text it reads the field, with one it sets it. */
  latex(text?: string): string
  /** At the cursor. */
  write(latex: string): void
  /** As if a key of the keyboard were pressed. */
  type(sign: string): void
  keystroke(key: MathKey): void
  focus(): void
  destroy(): void
}

interface MathFieldOptions {
  label?: string
  handlers?: { edit?: (field: MathField) => void; enter?: () => void }
}

const COMMANDS = { left: 'moveToPreviousChar', right: 'moveToNextChar' } as const

// The fonts come with the style sheet above; nothing is fetched from anywhere else.
MathfieldElement.fontsDirectory = null
MathfieldElement.soundsDirectory = null
MathfieldElement.keypressVibration = false
MathfieldElement.computeEngine = null
// Screen readers get marks for highlighting with every sign, unless a markup is chosen whose tags are taken out again.
MathfieldElement.textToSpeechMarkup = 'ssml_step'

export const MathFieldInterface = {
  /** Puts an editable formula into the element. No screen keyboard opens for it: our keypad is its keyboard. */
  MathField(holder: HTMLElement, { label, handlers }: MathFieldOptions = {}): MathField {
    const element = new MathfieldElement()
    element.mathVirtualKeyboardPolicy = 'manual'
    if (label) element.setAttribute('aria-label', label)
    holder.append(element)
    element.menuItems = []
    element.popoverPolicy = 'off'
    element.environmentPopoverPolicy = 'off'
    element.keybindings = Object.entries(FIELD_KEYS).map(([key, command]) => ({ key, command }))
    element.inlineShortcuts = {}
    element.smartSuperscript = false
    const typist = new FormulaTypist(element)
    listenToKeys(element, typist)
    element.addEventListener(
      'keydown',
      (event) => {
        // The field tells of its last keys a little later, and the dialog asks by them whether it may close.
        if (event.key === 'Escape') report()
        const endsCommand = /^(?:Enter|Tab)$/.test(event.key) && element.mode === 'latex'
        const isFinished = event.key === 'Enter' && handlers?.enter && !endsCommand
        if (!endsCommand && !isFinished) return
        event.preventDefault()
        event.stopImmediatePropagation()
        if (endsCommand) typist.endCommand()
        report()
        if (isFinished) handlers?.enter?.()
      },
      { capture: true },
    )
    // Who leaves a command half typed means it as it stands.
    element.addEventListener('focusout', () => {
      if (element.mode !== 'latex') return
      typist.endCommand()
      report()
    })

    // The library doesn't always hear that the focus has gone, and then its own way never takes it again.
    element.focus = () => HTMLElement.prototype.focus.call(element, { preventScroll: true })
    element.addEventListener('pointerdown', () => element.focus(), { capture: true })

    const read = () => readableLatex(element.getValue('latex-expanded'))
    let told = ''
    // A formula that was only looked at stays as it was.
    const report = () => {
      if (read() === told) return
      told = read()
      handlers?.edit?.(field)
    }
    const field: MathField = {
      latex(text) {
        if (text !== undefined) {
          element.setValue(text, { silenceNotifications: true })
          told = read()
        }
        return read()
      },
      write(latex) {
        typist.insert(latex)
        report()
      },
      type(sign) {
        typist.type(sign)
        report()
      },
      keystroke(key) {
        if (key === 'backspace') typist.erase()
        else element.executeCommand(COMMANDS[key])
        report()
      },
      focus: () => element.focus(),
      destroy: () => element.remove(),
    }
    element.addEventListener('input', report)
    return field
  },
}

/** By their letters, which lie elsewhere on other keyboards. */
const LETTER_KEYS = { 65: 'selectAll', 89: 'redo', 90: 'undo' } as const

/**
 * Hands on what is typed as the browser tells it, by its signs: keys lie elsewhere in other countries, and of some, such
 * as a dead ^, only the sign that comes of them is known.
 */
function listenToKeys(element: MathfieldElement, typist: FormulaTypist): void {
  const listen = <T extends keyof HTMLElementEventMap>(type: T, hear: (event: HTMLElementEventMap[T]) => void) =>
    element.addEventListener(type, hear, { capture: true })
  listen('keydown', (event) => {
    const { key, keyCode, shiftKey } = event
    // Both keys together are AltGr, which types.
    const isCommand = (event.ctrlKey && !event.altKey) || event.metaKey
    const command = isCommand && LETTER_KEYS[keyCode as keyof typeof LETTER_KEYS]
    if (command) {
      element.executeCommand(command === 'undo' && shiftKey ? 'redo' : command)
      const [from, to] = element.selection.ranges[0]!
      // What was chosen to be divided or raised isn't to be typed over.
      if (command !== 'selectAll' && element.getValue(from, to) !== PLACE) element.position = to
      event.preventDefault()
    }
    const isErasing = key === 'Backspace' && !isCommand && !event.isComposing
    if (isErasing) typist.erase()
    // Where no place is open, it leads out of the field.
    const isLeaping = key === 'Tab' && element.getValue().includes(PLACE)
    if (isLeaping) element.executeCommand(shiftKey ? 'moveToPreviousGroup' : 'moveToNextGroup')
    if (isErasing || isLeaping) event.preventDefault()
    if (command || isErasing || isLeaping || (!isCommand && key.length === 1)) event.stopImmediatePropagation()
  })
  listen('beforeinput', (event) => {
    // The field itself tells of each change by such events too.
    if (!event.isTrusted || event.inputType !== 'insertText') return
    event.preventDefault()
    event.stopImmediatePropagation()
    typist.type(event.data ?? '')
  })
  listen('compositionstart', () => typist.compose())
  listen('compositionend', (event) => {
    event.stopImmediatePropagation()
    // The field takes away what it showed meanwhile.
    event.composedPath()[0]!.dispatchEvent(new CompositionEvent('compositionend', { data: '' }))
    typist.type(event.data)
  })
  listen('paste', (event) => {
    const text = event.clipboardData?.getData('text/plain').trim()
    // The library reads LaTeX, and what was copied from such a field.
    if (!text || /[\\$]/.test(text)) return
    event.preventDefault()
    event.stopImmediatePropagation()
    typist.type(joinLines(text).replace(/\s+/g, ' '))
  })
}
