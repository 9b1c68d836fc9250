/*
 * Draws the keys of a mode and hands the LaTeX of a pressed one to `onAddContent`. Most modes are
 * laid out row by row from `FORMULA_KEYS`, while the letters have their own panel with caps and
 * space. All keys end in `Key`, a button that doesn't take the focus from the formula field.
 */
import clsx from 'clsx'
import { type MouseEvent, memo, type ReactNode, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { numberSigns } from '#foundation/locale/numberSigns.ts'
import { DECIMAL_COMMA, FORMULA_EDITOR_MODE, FORMULA_KEYS, LETTER_ROWS, nameOf, SPACE } from './FORMULA_KEYS.ts'
import { MathTypesetView } from './MathTypesetView.tsx'

export interface FormulaKeypadProps {
  activeMode?: string
  /**
   * Should be the same function from render to render, or `memo` can't spare the keypad a redraw.
   */
  onAddContent: (latex: string) => void
  /** With `onCapsToggle`, the owner keeps the state of the caps key. */
  caps?: boolean
  onCapsToggle?: () => void
}

/** The keys of one mode. */
export const FormulaKeypad = memo(function FormulaKeypad({ activeMode = '', ...props }: FormulaKeypadProps) {
  // The letters have no entry in `FORMULA_KEYS`, so they have to be caught before the lookup.
  if (activeMode === FORMULA_EDITOR_MODE.QWERTY) return <LetterPanel {...props} />
  const rows = FORMULA_KEYS[activeMode]
  // Also reached without a mode, since the default is the empty string.
  if (!rows) return 'Unrecognized mode requested!'
  // Where numbers are written with a decimal comma, the `.` key shows and writes `{,}` instead.
  const { decimal } = numberSigns()
  // Every key of the functions is wide; elsewhere only the 0 is.
  const isWide = (math: string) => activeMode === FORMULA_EDITOR_MODE.FUNCTIONS || math === '0'
  return (
    <div className={clsx('formula-keypad', activeMode === FORMULA_EDITOR_MODE.NUMBERS && 'mod-numbers')} dir="ltr">
      {rows.map((row) => (
        <div key={row.join()} className="formula-keypad__row">
          {row.map((math) => (
            <FormulaKey
              key={math}
              math={math === '.' && decimal === ',' ? DECIMAL_COMMA : math}
              cssClass={isWide(math) ? 'wide' : ''}
              onClick={props.onAddContent}
            />
          ))}
        </div>
      ))}
    </div>
  )
})

function LetterPanel({ onAddContent, caps: givenCaps, onCapsToggle }: FormulaKeypadProps) {
  const [ownCaps, setOwnCaps] = useState(false)
  // The owner's value wins even when it is false; the own state counts only if `caps` is left out.
  // An owner that gives `caps` must give `onCapsToggle` too, or the caps key changes only the
  // state that is not shown.
  const caps = givenCaps ?? ownCaps
  const { caps: capsText, space } = lang.elementEditor.keys
  return (
    <div className="formula-keypad mod-letters" dir="ltr">
      {LETTER_ROWS.map((row) => (
        <div key={row} className="formula-keypad__row">
          {[...row].map((lower) => (
            <FormulaLetterKey
              key={lower}
              lower={lower}
              upper={lower.toUpperCase()}
              caps={caps}
              onClick={onAddContent}
            />
          ))}
        </div>
      ))}
      <div className="formula-keypad__row">
        <Key label={capsText} className="wide" pressed={caps} onPress={onCapsToggle ?? (() => setOwnCaps(!caps))}>
          <span className="p-icon-angle-double-up" />
        </Key>
        <Key label={space} className="mod-space" onPress={() => onAddContent(SPACE)}>
          {space}
        </Key>
      </div>
    </div>
  )
}

interface FormulaKeyProps {
  math: string
  cssClass?: string
  onClick: (latex: string) => void
}

/**
 * `math` is used three times: drawn as the face, turned into the spoken label and handed over
 * unchanged. The key `\frac{x}{y}`, for instance, is read out as "x/y" but passes on its LaTeX.
 */
export function FormulaKey({ math, cssClass, onClick }: FormulaKeyProps) {
  return (
    <Key label={nameOf(math)} className={cssClass} onPress={() => onClick(math)}>
      <MathTypesetView math={math} />
    </Key>
  )
}

interface FormulaLetterKeyProps extends Pick<FormulaKeyProps, 'onClick'> {
  upper: string
  lower: string
  caps?: boolean
}

export function FormulaLetterKey({ upper, lower, caps = false, onClick }: FormulaLetterKeyProps) {
  // Caps changes the label along with the face, as both come from `math`.
  return <FormulaKey math={caps ? upper : lower} onClick={onClick} />
}

interface KeyProps {
  label: string
  className?: string
  /**
   * Left undefined by ordinary keys, so that only the caps key is announced as a toggle.
   */
  pressed?: boolean
  onPress: () => void
  children: ReactNode
}

/** Pressing it leaves the cursor in the field. */
export function Key({ label, className, pressed, onPress, children }: KeyProps) {
  // The focus is not kept here but by the handler on mouse down: browsers move it at that point,
  // before the click.
  const handleClick = (event: MouseEvent) => {
    event.preventDefault()
    onPress()
  }
  return (
    <button
      type="button"
      className={clsx('formula-key ov-button button-secondary', className)}
      aria-label={label}
      aria-pressed={pressed}
      data-repeats
      onMouseDown={(event) => event.preventDefault()}
      onClick={handleClick}
    >
      {children}
    </button>
  )
}
