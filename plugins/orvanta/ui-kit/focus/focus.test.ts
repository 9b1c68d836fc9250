// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { keepFocus } from './keepFocus.ts'
import { takeFocus } from './takeFocus.ts'

const find = (id: string) => document.getElementById(id)!
const holder = () => document.activeElement?.id
/**
 * Main itself stays. The search for a neighbour stops there and goes on to the headings.
 */
const showPage = (content: string) => {
  document.querySelector('main')!.innerHTML = content
}
/**
 * The key comes before the act because the place is noted at keydown, while the element still
 * stands among its parents.
 */
const press = (id: string, key: string, act: () => void) => {
  find(id).focus()
  find(id).dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }))
  act()
}

// Once is enough: the listeners sit on the document, which outlives the content that is replaced
// before each test.
keepFocus()
beforeEach(() => {
  vi.useFakeTimers()
  document.body.innerHTML = `<main><ul id="list"><li id="a"><button id="delete">Delete</button></li><li id="b">b</li></ul>
    <button id="save">Save</button><input id="name"><section id="panel" tabindex="-1"><button id="close">Close</button></section></main>
    <svg><g id="handle" tabindex="0"></g></svg><div id="menu"><button id="entry">Duplicate</button></div>`
})
afterEach(() => {
  // A pointerdown makes keepFocus drop its place and its interval, which live in the module and
  // would reach into the next test. It has to come before the real timers return, since the
  // interval belongs to the fake ones.
  document.body.dispatchEvent(new Event('pointerdown', { bubbles: true }))
  vi.useRealTimers()
})

test.each<[string, string, string, () => void, string]>([
  ['a row that goes leaves the focus to the next', 'delete', 'Enter', () => find('a').remove(), 'b'],
  [
    'a key that opened a panel leaves it there',
    'delete',
    ' ',
    () => (find('a').remove(), find('panel').focus()),
    'panel',
  ],
  ['a field is left on purpose', 'name', 'Escape', () => find('name').blur(), ''],
  ['a page that goes takes the place along', 'save', 'Enter', () => find('save').remove(), ''],
  ['the next page begins at its heading', 'save', 'Enter', () => showPage('<h1 id="title">Drive</h1>'), 'title'],
  [
    'a heading in a text that can be written is no place for it',
    'save',
    'Enter',
    () => showPage('<div contenteditable="true"><h1 id="written">Ponds</h1></div><h1 id="title">Drive</h1>'),
    'title',
  ],
])('%s', (_, id, key, act, expected) => {
  press(id, key, act)
  // Ten checks, one every 100 ms. The first that finds the focus gone only notes the loss, and the
  // second acts on it.
  vi.advanceTimersByTime(1000)
  expect(holder()).toBe(expected)
})

test('a pane about a row leaves the focus to its list, where that goes on', () => {
  showPage(`<div><section><ul><li role="option" tabindex="-1">Monday</li><li role="option" tabindex="0" id="next">Tuesday</li></ul></section>
    <aside id="pane"><button id="more">More</button></aside></div>`)
  // The pane was child 1 of the div. Only the section is left, so the index is cut to 0, and
  // within the section the option with tabindex 0 is preferred to the section itself.
  press('more', 'Enter', () => find('pane').remove())
  vi.advanceTimersByTime(1000)
  expect(holder()).toBe('next')
})

test('a button that was off while it worked gets the focus back', () => {
  const save = find('save') as HTMLButtonElement
  press('save', 'Enter', () => {
    save.blur()
    save.disabled = true
  })
  // While the button is off, each check tries it again in vain. Both waits together use 20 of the
  // 50 steps, so the place is still known when the button is back on.
  vi.advanceTimersByTime(1000)
  save.disabled = false
  vi.advanceTimersByTime(1000)
  expect(holder()).toBe('save')
})

test('a field that took nothing while its form was sent gets the focus back', () => {
  const [name, form] = [find('name'), document.querySelector('main')!]
  press('name', 'Enter', () => {
    // An inert ancestor means that the field was not left on purpose. Without it the first check
    // after the blur would forget the place, as in the Escape case above.
    form.setAttribute('inert', '')
    name.blur()
  })
  vi.advanceTimersByTime(1000)
  form.removeAttribute('inert')
  vi.advanceTimersByTime(1000)
  expect(holder()).toBe('name')
})

test('a menu that goes with its entry leaves the focus to its opener, also to a drawn one', () => {
  // The menu and the drawing are different children of the body, so the place of the handle is
  // kept below that of the entry.
  press('handle', 'Enter', () => find('entry').focus())
  vi.advanceTimersByTime(200)
  press('entry', 'Enter', () => find('menu').remove())
  vi.advanceTimersByTime(1000)
  expect(holder()).toBe('handle')
})

test('a menu that was open for long leaves the focus to what follows the row that went with it', () => {
  press('delete', 'Enter', () => find('entry').focus())
  // This is far beyond the 5 seconds of patience, but no steps are counted while the focus rests
  // in a layer above another place.
  vi.advanceTimersByTime(60_000)
  press('entry', 'Enter', () => (find('menu').remove(), find('a').remove()))
  vi.advanceTimersByTime(1000)
  expect(holder()).toBe('b')
})

test('a panel whose first field is off takes the focus itself', () => {
  find('delete').focus()
  // A disabled button can't take the focus, but the panel can, through its own tabindex.
  find('close').setAttribute('disabled', '')
  takeFocus(find('panel'), find('close'))
  expect(holder()).toBe('panel')
})

test.each<[string, () => void, string]>([
  ['gives it back to its opener', () => {}, 'delete'],
  ['leaves it with whoever has moved on', () => find('name').focus(), 'name'],
  ['gives it to what stands in the place of an opener that has gone', () => find('a').remove(), 'b'],
])('a panel takes the focus, and %s', (_, meanwhile, expected) => {
  find('delete').focus()
  const giveBack = takeFocus(find('panel'), find('close'))
  expect(holder()).toBe('close')
  meanwhile()
  // No timer runs on after this, so the focus must be in its final place as soon as the call
  // returns.
  giveBack()
  expect(holder()).toBe(expected)
})
