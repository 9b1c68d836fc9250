// @vitest-environment happy-dom
import { act, type ReactNode } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, test, vi } from 'vitest'
import { typeText } from '../../testing/typeText.ts'
import { Checkbox } from '../choices/Checkbox.tsx'
import { ElementInput } from '../inputs/ElementInput.tsx'
import { Input } from '../inputs/Input.tsx'
import { Form } from './Form.tsx'
import { FormRow } from './FormRow.tsx'

// React expects this flag wherever `act` is used; without it, it warns about updates in tests.
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })

/**
 * Mounts the fields in a form, changes the first input on the page part and returns the record
 * that the form wrote into. The record starts empty, so whatever is in it afterwards came from
 * that one change.
 */
function changeFirstField(fields: ReactNode) {
  const form = {}
  const formDidChange = vi.fn()
  const holder = document.body.appendChild(document.createElement('div'))
  act(() =>
    createRoot(holder).render(
      <Form form={form} formDidChange={formDidChange}>
        {fields}
      </Form>,
    ),
  )
  const input = holder.querySelector('input')!
  // A click turns a checkbox over: the one drawn as checked reports false, which is stored as the
  // empty text.
  act(() => (input.type === 'checkbox' ? input.click() : typeText(input, '7B')))
  // The form must hand back the very object it was given, not a copy. With no calls at all the
  // loop passes, as the ignored rows need.
  for (const [changed] of formDidChange.mock.calls) expect(changed).toBe(form)
  return form
}

// Each case gives its title, the fields to draw and the whole record expected after the change.
test.each<[string, ReactNode, object]>([
  [
    'a field in a row, by its id',
    <FormRow key="row">
      <Input id="a" />
    </FormRow>,
    { a: '7B' },
  ],
  ['the other key of a field', <Input key="input" id="a" altKey="name" />, { name: '7B' }],
  ['an unchecked box as the empty text', <Checkbox key="box" id="a" label="A" checked />, { a: '' }],
  ['a field without a key', <Input key="input" />, { 'unknown key': '7B' }],
  [
    'nothing from a row that the form ignores',
    <FormRow key="row" formIgnore>
      <Input id="a" />
    </FormRow>,
    {},
  ],
  [
    'nothing from inside a plain block',
    <div key="block">
      <Input id="a" />
    </div>,
    {},
  ],
])('stores %s', (_, fields, record) => {
  expect(changeFirstField(fields)).toEqual(record)
})

test('a field that reports itself is stored under its id', () => {
  // Only the keys are compared, because ElementInput reports the change event itself as the value.
  expect(Object.keys(changeFirstField(<ElementInput id="a" name="a" />))).toEqual(['a'])
})

test('keeps its own record while the owner draws it anew', () => {
  // The record is one object written in place, so the handler below copies it; otherwise the
  // mock's earlier calls would show later values too.
  const formDidChange = vi.fn()
  const holder = document.body.appendChild(document.createElement('div'))
  const root = createRoot(holder)
  // The first pass ticks the first box. The second draws both again with `checked={false}` and
  // ticks the other, so `first` can only come from the record kept between the passes.
  for (const place of [0, 1]) {
    act(() =>
      root.render(
        <Form formDidChange={(form) => formDidChange({ ...form })}>
          <Checkbox id="first" label="First" checked={false} />
          <Checkbox id="second" label="Second" checked={false} />
        </Form>,
      ),
    )
    act(() => holder.querySelectorAll('input')[place]!.click())
  }
  expect(formDidChange).toHaveBeenLastCalledWith({ first: true, second: true })
})
