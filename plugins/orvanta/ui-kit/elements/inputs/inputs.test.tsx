// @vitest-environment jsdom
import { act, type ComponentType, useState } from 'react'
import { createRoot } from 'react-dom/client'
import { beforeAll, expect, onTestFinished, test } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { root } from '#strings/root.ts'
import { typeText } from '../../testing/typeText.ts'
import { NumberField } from './NumberField.tsx'
import { NumberInput } from './NumberInput.tsx'

// Fills the shared texts before anything renders, since the message about an unclear number is
// read from `lang`.
Object.assign(lang, root)
// React warns about `act` in an environment that doesn't set this flag.
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })

beforeAll(() => {
  // The numbers typed and expected below are German: a comma before the decimals, a dot between
  // thousands.
  document.documentElement.lang = 'de'
})

const field = () => document.querySelector('input')!
const alert = () => document.querySelector('[role=alert]')?.textContent

function enter(text: string): void {
  act(() => field().focus())
  act(() => typeText(field(), text))
}
const leave = () => act(() => field().blur())

/** What a holder that keeps the value is told. */
function show<Value>(Holder: ComponentType<{ onKeep: (value: Value) => void }>): Value[] {
  // The same array is returned and goes on filling, so a test can compare it after each later
  // step.
  const kept: Value[] = []
  const page = createRoot(document.body.appendChild(document.createElement('div')))
  act(() => page.render(<Holder onKeep={(value) => kept.push(value)} />))
  onTestFinished(() => act(() => page.unmount()))
  return kept
}

function KeyHolder({ onKeep }: { onKeep: (value: string) => void }) {
  const [value, setValue] = useState('2.5')
  const handleChange = (next: string) => {
    onKeep(next)
    setValue(next)
  }
  return <NumberField value={value} onChange={handleChange} />
}

function PointsHolder({ onKeep }: { onKeep: (value: number) => void }) {
  const [value, setValue] = useState(2.5)
  const handleChange = (next: number) => {
    onKeep(next)
    setValue(next)
  }
  return <NumberInput value={value} max={100} onChange={handleChange} />
}

test('a field shows how it has understood a number, and keeps what it has not', () => {
  const kept = show(KeyHolder)
  expect(field().value).toBe('2,5')
  // The dot groups thousands, so this is stored as "1000". Leaving the field then writes it out
  // without the dot.
  enter('1.000')
  leave()
  expect(field().value).toBe('1000')
  enter('3 Äpfel')
  // No alert while the field still has focus: the fault shows only once it is left.
  expect(alert()).toBeUndefined()
  leave()
  expect([field().value, alert()]).toEqual(['3 Äpfel', expect.stringContaining('1234,5')])
  enter('0,125')
  // The unreadable text was told as an empty string, and 0,125 in its stored form with a dot. The
  // readable number also takes the alert away before the field is left.
  expect([kept, alert()]).toEqual([['1000', '', '0.125'], undefined])
})

test('a stepped number keeps to its bounds, and looking at it changes nothing', () => {
  const kept = show(PointsHolder)
  act(() => field().focus())
  leave()
  expect(kept).toEqual([])
  enter('1.000')
  leave()
  enter('')
  leave()
  // 1000 is cut to the maximum of 100. Emptying the field and leaving it tells nothing, and 100 is
  // shown again.
  expect([kept, field().value]).toEqual([[100], '100'])
  act(() => document.querySelector<HTMLElement>('.p-icon-minus')!.click())
  enter('7')
  act(() => void field().dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowUp', bubbles: true })))
  // The minus button makes 99 of 100. The arrow key steps from the typed 7, which was not told by
  // itself, so 8 follows 99 directly.
  expect([kept, field().value]).toEqual([[100, 99, 8], '8'])
})
