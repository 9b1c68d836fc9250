/*
 * Renders one line as a list item: to edit, with an input and buttons, or just to read. The caller
 * does the reading and the storing; the row shows the text it is given, then a value or a fault if
 * the reading has one. When a fault turns up in the active line, the list is scrolled until the
 * message can be seen.
 */
import clsx from 'clsx'
import { type ComponentProps, useId } from 'react'
import { BrowserInfo } from '#foundation/components/BrowserInfo.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import type { Line } from './graphState.ts'
import { IconButton } from './IconButton.tsx'
import { formatNumber, LONGEST_LINE, type Reading } from './readLine.ts'

interface LineRowProps {
  line: Line
  number: number
  /**
   * May have neither value nor fault, and then nothing is shown beyond the text.
   */
  reading: Reading
  /** Without it the line is only shown. */
  editing?: { input: ComponentProps<'input'>; isActive: boolean; onToggle(): void; onRemove(): void }
}

/** One line of the calculator, with its value or with what is wrong with it. */
export function LineRow({ line, number, reading, editing }: LineRowProps) {
  const texts = lang.cardTools.calculator
  // Ties the input to its message, and has to differ from row to row as several lines may have a
  // fault.
  const faultId = useId()
  const eye = line.hidden ? 'p-icon-eye-slash' : 'p-icon-eye'
  return (
    <li
      className={clsx(
        'ov-calculator__line',
        `mod-color-${line.color}`,
        line.hidden && 'mod-hidden',
        editing?.isActive && 'mod-active',
      )}
    >
      {editing ? (
        <>
          <IconButton
            icon={eye}
            className="mod-swatch"
            name={stringFormat(texts.hideLine, number)}
            aria-pressed={Boolean(line.hidden)}
            onClick={editing.onToggle}
          />
          <input
            {...editing.input}
            className="ov-calculator__text"
            value={line.text}
            placeholder="y="
            aria-label={stringFormat(texts.line, number)}
            aria-invalid={Boolean(reading.fault)}
            aria-describedby={reading.fault && faultId}
            maxLength={LONGEST_LINE}
            // On a phone the card, and so the keypad, is small: its own keyboard may come too.
            inputMode={BrowserInfo.isPhone ? 'text' : 'none'}
            autoCapitalize="none"
            autoComplete="off"
            spellCheck={false}
          />
        </>
      ) : (
        <>
          <span className={`ov-calculator__button mod-swatch ${eye}`} />
          <span className="ov-calculator__text">{line.text}</span>
        </>
      )}
      {reading.value !== undefined && <output>= {formatNumber(reading.value)}</output>}
      {editing && (
        <IconButton
          icon="p-icon-times"
          className="mod-remove"
          name={stringFormat(texts.removeLine, number)}
          onClick={editing.onRemove}
        />
      )}
      {reading.fault && (
        <p
          ref={editing?.isActive ? bringIntoSight : undefined}
          id={faultId}
          className="ov-calculator__fault p-icon-exclamation"
          dir="auto"
          role={editing && 'alert'}
        >
          {stringFormat(texts.faults[reading.fault], reading.word)}
        </p>
      )}
    </li>
  )
}

/** Scrolls the list alone, never the page around the card. */
function bringIntoSight(fault: HTMLElement | null): void {
  // React passes null when the message goes. As the function stays the same between renders, it
  // runs when a message appears or its line becomes active, not on each key, so the list can still
  // be scrolled by hand.
  const list = fault?.closest('ol')
  // Scrolls down or not at all. A message 30 high at 230 in a list 200 high needs 60: from 0 the
  // list moves to 60, from 100 it stays.
  if (fault && list) list.scrollTop = Math.max(list.scrollTop, fault.offsetTop + fault.offsetHeight - list.clientHeight)
}
