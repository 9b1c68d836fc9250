// @vitest-environment jsdom
import { act, useState } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { root } from '#strings/root.ts'
import { DatePicker } from './DatePicker.tsx'

// The components read their texts from this shared object when they are drawn, so it has to be
// filled first.
Object.assign(lang, root)
// React looks for this flag before it lets `act` flush updates without a warning.
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })

/**
 * Months count from 0. This is local midnight, just what the picker reports for a day without a
 * time.
 */
const JANUARY_30 = new Date(2027, 0, 30).getTime()

/**
 * An owner that accepts whatever it is told and hands it back as the new value; `onKeep` lets the
 * test listen in.
 */
function Holder({ onKeep }: { onKeep: (day: number | null) => void }) {
  const [day, setDay] = useState<number | null>(JANUARY_30)
  const handleChange = (next: number | null) => {
    onKeep(next)
    setDay(next)
  }
  return <DatePicker aria-label="Day" value={day} onChange={handleChange} />
}

/**
 * Focus comes first, since the picker holds a typed date back only while one of its parts has the
 * focus. Each step has its own `act`, so that the next one meets the state already drawn.
 */
function press(part: string, key: string): void {
  const segment = document.querySelector<HTMLElement>(`[data-type=${part}]`)!
  act(() => segment.focus())
  act(() => segment.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true })))
}

test('a date out of the limits stays on show with what is wrong, also where its owner keeps the last one', () => {
  const page = createRoot(document.body.appendChild(document.createElement('div')))
  // This owner ignores every report. Drawing into the same root keeps the picker's state between
  // calls.
  const draw = (value: number) =>
    act(() => page.render(<DatePicker aria-label="Day" value={value} min={JANUARY_30} onChange={() => {}} />))
  draw(JANUARY_30)
  onTestFinished(() => act(() => page.unmount()))
  // 2026 lies before `min`, so the date counts as null, yet the picker keeps it as its draft.
  press('year', 'ArrowDown')
  act(() => (document.activeElement as HTMLElement).blur())
  const shown = () => document.querySelector('.ov-date-picker')!.textContent
  expect(shown()).toContain('1/30/2026')
  expect(shown()).toContain(lang.core.datePicker.invalid)
  // The owner's value now differs from the one held when the draft was made, so the draft is
  // dropped. The exact match also shows that the message has gone.
  draw(new Date(2027, 1, 3).getTime())
  expect(shown()).toBe('2/3/2027')
})

// First case: the 30th goes up to the 31st, then January to February, which ends on the 28th in
// 2027. Second case: two presses delete both digits of 30, and leaving the field with an empty
// part brings back the owner's date.
test.each([
  ['a day that its month lacks becomes the last one', ['day ArrowUp', 'month ArrowUp'], '2/28/2027'],
  ['a date whose day was taken out is the last one again', ['day Backspace', 'day Backspace'], '1/30/2027'],
])('%s, and its owner hears what the field shows', (_, presses, expected) => {
  // Starts as the owner's value, so the second case holds although nothing is reported there.
  let kept: number | null = JANUARY_30
  const page = createRoot(document.body.appendChild(document.createElement('div')))
  act(() => page.render(<Holder onKeep={(day) => (kept = day)} />))
  onTestFinished(() => act(() => page.unmount()))
  for (const [part, key] of presses.map((one) => one.split(' '))) press(part!, key!)
  act(() => (document.activeElement as HTMLElement).blur())
  expect(document.querySelector('.ov-date-picker__input')!.textContent).toBe(expected)
  expect(new Date(kept!).toLocaleDateString('en-US')).toBe(expected)
})

test('the calendar opens where the computer’s time zone has no name', () => {
  // jsdom has no `CSS` object of its own.
  vi.stubGlobal('CSS', { escape: String })
  onTestFinished(() => void vi.unstubAllGlobals())
  const { resolvedOptions } = Intl.DateTimeFormat.prototype
  const options = vi.spyOn(Intl.DateTimeFormat.prototype, 'resolvedOptions')
  onTestFinished(() => options.mockRestore())
  options.mockImplementation(function (this: Intl.DateTimeFormat) {
    return { ...resolvedOptions.call(this), timeZone: 'Etc/Unknown' }
  })
  const page = createRoot(document.body.appendChild(document.createElement('div')))
  act(() => page.render(<Holder onKeep={() => {}} />))
  onTestFinished(() => act(() => page.unmount()))
  act(() => document.querySelector<HTMLElement>('.ov-date-picker button')!.click())
  expect(document.querySelector('.ov-calendar')?.textContent).toContain('January 2027')
})
