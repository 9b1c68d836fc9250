/*
 * Lets the lines be edited by keyboard or keypad. Typing goes into the shared draft, which comes
 * back through `lines` and is committed on Enter or when the input loses the focus; adding, hiding
 * and removing a line commit at once. A keypad press first focuses the active line's input,
 * changes it directly and then feeds its text to the same draft.
 */
import { type ComponentProps, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { lang } from '#foundation/locale/lang.ts'
import { type Line, MOST_LINES, newLine } from './graphState.ts'
import { IconButton } from './IconButton.tsx'
import { Keypad, typeKey } from './Keypad.tsx'
import { LineRow } from './LineRow.tsx'
import type { AngleUnit, Reading } from './readLine.ts'
import type { Draft } from './useDraft.ts'

interface LineEditorProps {
  /** With what is being typed. */
  lines: Line[]
  readings: Reading[]
  draft: Draft<Line[]>
  angleUnit: AngleUnit
  onAngleUnitDidChange(unit: AngleUnit): void
}

/** The lines, and the keypad that writes into the one that was touched last. A line is known by its colour. */
export function LineEditor({ lines, readings, draft, angleUnit, onAngleUnitDidChange }: LineEditorProps) {
  const texts = lang.cardTools.calculator
  const inputs = useRef(new Map<number, HTMLInputElement | null>()).current
  const [touched, setTouched] = useState<number>()
  // Without a touched line, or after it was removed, the last one is active. `lines` must
  // therefore hold at least one.
  const active = lines.find(({ color }) => color === touched) ?? lines.at(-1)!
  // Lines are matched by identity, so `line` has to be one of the current `lines`; an older copy
  // would change nothing.
  const changed = (line: Line, changes: Partial<Line>) =>
    lines.map((one) => (one === line ? { ...one, ...changes } : one))

  function store(next: Line[]): void {
    draft.set(next)
    draft.commit()
  }

  function focus({ color }: Line): HTMLInputElement | null | undefined {
    const input = inputs.get(color)
    // An input that has the focus is left as it is, or each keypad press would send the caret to
    // the end.
    if (input && input !== document.activeElement) {
      input.focus()
      input.setSelectionRange(input.value.length, input.value.length)
    }
    return input
  }

  function addLine(): void {
    const line = newLine(lines)
    // Renders the new row right away: `focus` finds the input only once its ref has put it into
    // `inputs`.
    flushSync(() => store([...lines, line]))
    focus(line)
  }

  function enter(): void {
    const next = lines[lines.indexOf(active) + 1]
    // A blank or faulty line keeps the focus. The fault is taken from `readings`, even while the
    // row doesn't show it yet.
    const isDone = active.text.trim() !== '' && !readings[lines.indexOf(active)]?.fault
    if (isDone && !next && lines.length < MOST_LINES) addLine()
    else if (isDone && next) focus(next)
    draft.commit()
  }

  function handleKey(key: string): void {
    const input = focus(active)
    if (key === 'enter') enter()
    else if (input) {
      typeKey(input, key)
      // `setRangeText` fires no input event, so `onChange` isn't called and the text is read back
      // here. A key that only moves the caret makes no draft.
      if (input.value !== active.text) draft.set(changed(active, { text: input.value }))
    }
  }

  const inputOf = (line: Line): ComponentProps<'input'> => ({
    ref: (input) => void inputs.set(line.color, input),
    onFocus: () => setTouched(line.color),
    // A board's tap is only a click.
    onClick: () => focus(line),
    onChange: ({ target }) => draft.set(changed(line, { text: target.value })),
    onKeyDown: ({ key }) => key === 'Enter' && enter(),
    onBlur: draft.commit,
  })

  return (
    <>
      <div className="ov-calculator__head">
        {(['radians', 'degrees'] as const).map((unit) => (
          <button
            key={unit}
            type="button"
            className="ov-calculator__button mod-unit"
            aria-pressed={unit === angleUnit}
            onClick={() => onAngleUnitDidChange(unit)}
          >
            {texts[unit]}
          </button>
        ))}
        <IconButton
          icon="p-icon-plus"
          name={texts.addLine}
          disabled={lines.length >= MOST_LINES}
          data-repeats
          onClick={addLine}
        />
      </div>
      <ol className="ov-calculator__lines">
        {lines.map((line, index) => (
          <LineRow
            key={line.color}
            line={line}
            number={index + 1}
            // What is half typed isn't wrong yet.
            reading={{ ...readings[index], ...(draft.value && line === active && { fault: undefined }) }}
            editing={{
              input: inputOf(line),
              isActive: line === active,
              onToggle: () => store(changed(line, { hidden: !line.hidden })),
              onRemove: () => store(lines.filter((one) => one !== line)),
            }}
          />
        ))}
      </ol>
      <Keypad onKey={handleKey} />
    </>
  )
}
