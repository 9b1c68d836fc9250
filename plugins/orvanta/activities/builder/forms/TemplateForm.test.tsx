// @vitest-environment happy-dom
import { act, useState } from 'react'
import { createRoot } from 'react-dom/client'
import { afterEach, expect, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { root as texts } from '#strings/root.ts'
import { typeText } from '#ui-kit/testing/typeText.ts'
import type { BuilderBlob } from '../../document/LearningActivity.ts'
import MissingWordsForm from '../../games/missing-words/MissingWordsForm.tsx'
import type { CellProps, DatasetColumn, DatasetConfig } from './DatasetConfig.ts'
import { convertBlob, type FormEntry } from './FORMS.ts'
import { modifyValueByPath } from './modifyValueByPath.ts'
import { TemplateForm } from './TemplateForm.tsx'

// React warns about updates inside `act` unless this flag is set.
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })
// Fills the shared `lang` object in place, since the components read their texts from it when they
// are drawn.
Object.assign(lang, texts)

const root = createRoot(document.body.appendChild(document.createElement('div')))
// Unmounts the form, so that no state of its rows and fields reaches the next test.
afterEach(() => act(async () => root.render(null)))

/**
 * Both columns have the same type, which is what makes the table offer its swap button.
 */
const PAIR: DatasetColumn[] = ['A', 'B'].map((title) => ({ title, type: 'textAndImage', characterLimit: 5 }))
const rowsOf = (count: number) => Array.from({ length: count }, (_, row) => [{ text: `a${row}` }, { text: `b${row}` }])

/**
 * Shows the form in a small parent that holds the blob, as the form keeps none of its own changes.
 * The returned object is updated with each drawing, so a test reads the current blob from it after
 * every step.
 */
async function showForm(start: BuilderBlob, columns = PAIR, type = 'MATCHING') {
  const form = { blob: start, isModified: false, pick: (_id: string) => {} }
  const getConfig = (): DatasetConfig => ({ columns })
  // Asking for a picture only keeps the callback. A test answers later with `form.pick`, and can
  // type in between.
  const onRequestImage = (pick: typeof form.pick) => Object.assign(form, { pick })
  // biome-ignore lint/correctness/noComponentHookFactories: each call is to begin anew
  const Designer = () => {
    const [blob, setBlob] = useState(start)
    form.blob = blob
    const onChange = (changes: BuilderBlob, isModified = true) => {
      // One real modification is enough: a later change reported with false doesn't take it back.
      form.isModified ||= isModified
      // Merges into the newest blob, so that two changes before the next drawing don't overwrite
      // each other.
      setBlob((before) => ({ ...before, ...changes }))
    }
    return (
      <TemplateForm
        {...{ type, blob, getConfig, onChange, onRequestImage }}
        problems={[]}
        onRequestActivityImage={onRequestImage}
      />
    )
  }
  // Each call makes a new `Designer` type, so React mounts the form afresh even when a test calls
  // this twice.
  await act(async () => root.render(<Designer />))
  return form
}

const field = (label: string) => document.querySelector<HTMLInputElement>(`[aria-label="${label}"]`)!
const count = () => document.querySelector<HTMLInputElement>('[type=number]')!
const shownRows = () => document.querySelectorAll('.ov-dataset__row:not(.mod-titles)').length
const type = (input: HTMLInputElement, text: string) => act(async () => typeText(input, text))
const press = (name: string) =>
  act(async () => {
    const all = [...document.querySelectorAll<HTMLElement>('button, [role=menuitem]')]
    // Icon buttons are found by their title, menu items by their text. Where several match, the
    // last in the document is clicked.
    all.findLast(({ title, textContent }) => title === name || textContent === name)!.click()
  })

test('the table ends in one empty row, which is not stored; an empty row between others stays', async () => {
  const form = await showForm({})
  expect(shownRows()).toBe(1)
  await type(field('B, row 1'), 'x')
  await type(field('A, row 2'), 'y')
  await type(field('B, row 1'), '')
  // Row 1 is empty again but stays, because row 2 below it has content. The third row shown is the
  // empty one at the end.
  expect([shownRows(), form.blob.content]).toEqual([3, [[{}, { text: '' }], [{ text: 'y' }]]])
  // With row 2 emptied too, nothing holds row 1 in place, and both are dropped.
  await type(field('A, row 2'), '')
  expect([shownRows(), form.blob.content]).toEqual([1, []])
})

test('Enter leads through the texts of a table, into the row that typing has added', async () => {
  await showForm({})
  field('A, row 1').focus()
  const seen: (string | null)[] = []
  // The third text lands in row 2, which is shown only because typing in row 1 has moved the empty
  // row down.
  for (const text of ['a', 'b', 'c']) {
    await type(document.activeElement as HTMLInputElement, text)
    seen.push(document.activeElement!.getAttribute('aria-label'))
    const enter = new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true })
    await act(async () => void document.activeElement!.dispatchEvent(enter))
    expect(enter.defaultPrevented).toBe(true)
  }
  expect(seen).toEqual(['A, row 1', 'B, row 1', 'A, row 2'])
})

// The Thai letter consists of three characters, so the limit of 5 keeps five letters and not five
// characters. In the second case the old text has 8 letters, which raises the limit to 8 and lets
// the 7 typed ones stay.
test.each<[string, Partial<DatasetColumn>, string, string, string]>([
  ['is cut at the limit, by whole letters', {}, '', 'กิ่กิ่กิ่กิ่กิ่กิ่', 'กิ่กิ่กิ่กิ่กิ่'],
  ['that was too long keeps its end', {}, 'abcdefgh', 'abcdefg', 'abcdefg'],
  ['of pasted lines is one line', {}, '', 'a\n b\nc', 'a b c'],
  ['keeps the letters of its set, in their case', { type: 'text', charset: 'abc' }, '', 'A1b-x', 'Ab'],
])('a text %s', async (_, column, text, typed, stored) => {
  const form = await showForm({ content: [[{ text }]] }, [{ ...PAIR[0]!, ...column }])
  await type(field('A, row 1'), typed)
  expect(form.blob.content).toEqual([[{ text: stored }]])
})

// The rows 0, 1, 2 become 1, 0, 2 by the move and 1, 0 by the first deletion. The second deletes
// row 1, Undo brings back just that one, and the swap puts each b before its a.
test('rows are moved, deleted and swapped, and a half-typed date goes with its row', async () => {
  const form = await showForm({ content: rowsOf(3) })
  await press('Options for row 1')
  await press('Move down')
  await press('Options for row 3')
  await press('Delete row')
  await press('Options for row 1')
  await press('Delete row')
  await press('Undo')
  await press('Swap the columns')
  expect(form.blob.content?.flat().map(({ text }) => text)).toEqual(['b1', 'a1', 'b0', 'a0'])

  await showForm({ content: [[{ text: 'x' }], [{ text: 'y' }]] }, [PAIR[0]!, { title: 'When', type: 'date' }])
  // An unfinished date is stored as null, so the typed text lives only in the field's state. It
  // survives the deletion above it because the row keeps its key when it moves up.
  await type(field('When, row 2'), '0230')
  await press('Options for row 1')
  await press('Delete row')
  expect([field('When, row 1').value, field('When, row 1').getAttribute('aria-invalid')]).toEqual(['02/30/', 'true'])
})

test('a picture lands in its cell, beside what was typed while it was chosen', async () => {
  const form = await showForm({})
  await press('Add a picture: B, row 1')
  await type(field('A, row 1'), 'cat')
  // The picture is picked after the typing, so it must be written into the blob of now and not
  // that of the request; else the word would be lost.
  await act(async () => form.pick('p1'))
  expect(form.blob.content).toEqual([[{ text: 'cat' }, { image: 'p1' }]])
  await press('Remove the picture: B, row 1')
  expect(form.blob.content?.[0]?.[1]).toEqual({ image: null })
})

// Choosing a picture changes three keys at once: the red theme gives way to blue along with the
// new mode and background.
test('an own background goes with blue', async () => {
  const form = await showForm({ theme: 'RED' })
  await press('My picture')
  await act(async () => form.pick('p1'))
  expect(form.blob).toEqual({ theme: 'BLUE', themeMode: 'CUSTOM', customBackground: 'p1' })
})

test('the number of items follows the table until it is set, and never exceeds the table or the game', async () => {
  const form = await showForm({ content: rowsOf(4) })
  // Nothing is stored yet, so the field shows all 4 rows, and opening the form doesn't count as a
  // modification.
  expect([count().value, form.isModified]).toEqual(['4', false])
  await type(field('A, row 5'), 'x')
  expect(form.blob.numberOfItemsToUse).toBe(5)
  await type(count(), '3')
  // The count of 3 was set by hand, so a sixth row leaves it alone. The 9 exceeds the 6 rows: it
  // is refused and marked, and 3 stays stored.
  await type(field('A, row 6'), 'x')
  await type(count(), '9')
  expect([form.blob.numberOfItemsToUse, count().getAttribute('aria-invalid')]).toEqual([3, 'true'])
  // React hears `focusout` for `onBlur`. Leaving the field replaces the refused 9 by the highest
  // count, 6, which means all rows again and therefore falls to 5 with the next deletion.
  await act(async () => count().dispatchEvent(new Event('focusout', { bubbles: true })))
  await type(field('A, row 6'), '')
  expect([count().value, form.blob.numberOfItemsToUse]).toEqual(['5', 5])

  const long = await showForm({ content: rowsOf(29) })
  // The table grows from 29 to 31 rows, but the count stops at the 30 that the game allows.
  for (const row of [30, 31]) await type(field(`A, row ${row}`), 'x')
  expect(long.blob.numberOfItemsToUse).toBe(30)
})

// The count is lowered as soon as the form is shown, without any input.
test('more rows than the game plays, as another game leaves them, lower the number of items', async () => {
  expect((await showForm({ content: rowsOf(31) })).blob.numberOfItemsToUse).toBe(30)
})

// Filling in a missing value isn't a modification, but replacing a stored false is.
test.each([
  [undefined, false],
  [false, true],
])('a conveyor belt with randomizeItems %s is made random; modified: %s', async (randomizeItems, isModified) => {
  expect(await showForm({ randomizeItems }, PAIR, 'CONVEYOR_BELT')).toMatchObject({
    blob: { randomizeItems: true },
    isModified,
  })
})

test('a keystroke draws only its own row', async () => {
  const Cell = vi.fn((_: CellProps) => null)
  await showForm({ content: rowsOf(20) }, [PAIR[0]!, { type: 'text', Cell }])
  // Forgets the calls of the first drawing. After that, one call means that row 7 alone was drawn;
  // a prop that changed for all rows would give 21 calls, with the empty row at the end.
  Cell.mockClear()
  await type(field('A, row 7'), 'x')
  expect(Cell).toHaveBeenCalledOnce()
})

test('another game keeps the rows in its own columns, but not the rule to play them all', () => {
  const sorting = { hasRelationship: true, randomizeItems: false } as FormEntry
  // The empty cell takes the place of the relationship column, so b0 moves to the third column. On
  // the way back it is taken out again.
  const sorted = convertBlob({ content: rowsOf(1) }, undefined, sorting)
  expect(sorted).toEqual({ content: [[{ text: 'a0' }, {}, { text: 'b0' }]], randomizeItems: false })
  // The false came from the game and not from a choice, so it becomes undefined, which `toEqual`
  // treats like a missing key.
  expect(convertBlob(sorted, sorting, undefined)).toEqual({ content: rowsOf(1) })
})

test('a path makes the rows and cells before it', () => {
  const blob = {}
  modifyValueByPath(blob, 'content.2.1.image', 'p1')
  // An undefined value makes nothing on its way: the result has no `other`.
  modifyValueByPath(blob, 'other.key', undefined)
  expect(blob).toEqual({ content: [[], [], [{}, { image: 'p1' }]] })
})

test('each word of the longest sentence can be a gap', async () => {
  // One letter and a space, a hundred times, give the most words for the length of 200 characters.
  const text = 'a '.repeat(100)
  const form = { type: 'MISSING_WORDS', problems: [], onChange() {}, onRequestImage() {}, onRequestActivityImage() {} }
  await act(async () => root.render(<MissingWordsForm {...form} blob={{ content: [[{ text }]] }} />))
  expect(document.querySelectorAll('.ov-gap-words button')).toHaveLength(100)
})
