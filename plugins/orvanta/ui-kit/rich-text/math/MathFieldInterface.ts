import 'mathlive/fonts.css'
import { MathfieldElement } from 'mathlive'
import { numberSigns } from '#foundation/locale/numberSigns.ts'
import { readableLatex } from './readableLatex.ts'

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

const COMMANDS = { left: 'moveToPreviousChar', right: 'moveToNextChar', backspace: 'deleteBackward' } as const

// The fonts come with the style sheet above; nothing is fetched from anywhere else.
MathfieldElement.fontsDirectory = null
MathfieldElement.soundsDirectory = null
MathfieldElement.keypressVibration = false
MathfieldElement.computeEngine = null
// Screen readers get marks for highlighting with every sign, unless a markup is chosen whose tags are taken out again.
MathfieldElement.textToSpeechMarkup = 'ssml_step'
MathfieldElement.decimalSeparator = numberSigns().decimal === ',' ? ',' : '.'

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
    // Escape belongs to the dialog around the field.
    element.keybindings = element.keybindings.filter(({ key }) => !/escape/i.test(key))
    // What follows it mostly is its number, and no base.
    element.inlineShortcuts = { ...element.inlineShortcuts, log: '\\log' }
    // By itself the field would leave a power after its first digit, and an index never.
    element.smartSuperscript = false
    const leavePower = watchPowers(() => element.executeCommand('moveAfterParent'))
    element.addEventListener(
      'keydown',
      (event) => {
        leavePower(event.key)
        // The field tells of its last keys a little later, and the dialog asks by them whether it may close.
        if (event.key === 'Escape') report()
        // While a command is typed out, the key completes it.
        if (event.key !== 'Enter' || !handlers?.enter || element.mode === 'latex') return
        event.preventDefault()
        event.stopImmediatePropagation()
        // The field tells of its last keys a little later.
        report()
        handlers.enter()
      },
      { capture: true },
    )
    element.addEventListener('pointerdown', () => leavePower())

    const report = () => handlers?.edit?.(field)
    const field: MathField = {
      latex(text) {
        if (text !== undefined) element.setValue(text, { silenceNotifications: true })
        return readableLatex(element.getValue('latex-expanded'))
      },
      write(latex) {
        leavePower(latex)
        element.insert(latex, { format: 'latex', selectionMode: 'after', silenceNotifications: true })
        if (latex.endsWith('\\left(\\right)')) element.executeCommand(COMMANDS.left)
        report()
      },
      type(sign) {
        leavePower(sign)
        element.executeCommand(['typedText', sign, { focus: true, feedback: false, simulateKeystroke: true }])
        report()
      },
      keystroke(key) {
        leavePower()
        element.executeCommand(COMMANDS[key])
        report()
      },
      focus: () => element.focus(),
      destroy: () => element.remove(),
    }
    element.addEventListener('input', report)
    return field
  },
}

/** Told of each key, it leaves a power or an index once a number stands there and something else follows. */
function watchPowers(leave: () => void): (key?: string) => void {
  let power: string | undefined
  return (key = '') => {
    if (key === 'Shift') return
    const isSign = key.length === 1 || /\W/.test(key)
    if (isSign && power !== undefined && /^-?\d*\.?\d*$/.test((power + key).replace(numberSigns().decimal, '.'))) {
      power += key
      return
    }
    if (isSign && /\d$/.test(power ?? '')) leave()
    power = key === '^' || key === '_' ? '' : undefined
  }
}
