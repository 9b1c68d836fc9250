// @vitest-environment happy-dom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { MathFieldEditor } from './MathFieldEditor.tsx'

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })
// The editor reads its label from this object when it creates the field. Were it undefined, the
// read would throw and the load failure would be shown instead.
Object.assign(lang, { elementFormulaEditor: {} })

/**
 * Hoisted because vi.mock is moved above the imports, and its factory needs the list by then.
 */
const done = vi.hoisted((): string[] => [])
vi.mock('./MathFieldInterface.ts', () => ({
  MathFieldInterface: {
    MathField: () => ({
      latex: () => '',
      type: (sign: string) => done.push(sign),
      keystroke: (key: string) => done.push(key),
      focus: () => {},
      destroy: () => {},
    }),
  },
}))

test('whoever is faster than the field and its focus finds each key done in its order', async () => {
  const holder = document.body.appendChild(document.createElement('div'))
  act(() => createRoot(holder).render(<MathFieldEditor onEnter={() => done.push('finished')} />))
  const press = (key: string) =>
    holder.firstElementChild!.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }))
  // The field's import is still pending, so these keys queue up. Shift is dropped: its name is
  // longer than one character and it is no command.
  for (const key of ['2', 'Shift', 'y', 'Backspace']) press(key)
  await vi.waitFor(() => expect(done).toEqual(['2', 'y', 'backspace']))
  // Now the field is there and keys act at once, so nothing is awaited.
  for (const key of ['x', 'Enter']) press(key)
  expect(done.slice(3)).toEqual(['x', 'finished'])
})
