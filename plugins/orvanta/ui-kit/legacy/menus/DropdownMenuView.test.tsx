// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { DropdownMenuView } from './DropdownMenuView.tsx'

test('a menu comes and goes as often as it is asked for', async () => {
  const opener = document.body.appendChild(document.createElement('button'))
  const menu = new DropdownMenuView({ dataSource: [{ text: 'Copy' }] })
  const shown = () => document.querySelectorAll('[role=menuitem]').length
  // The second round shows that hiding leaves the menu fit to be shown again.
  for (let round = 0; round < 2; round++) {
    await menu.show(opener)
    await vi.waitFor(() => expect(shown()).toBe(1))
    menu.hide()
    await vi.waitFor(() => expect(shown()).toBe(0))
  }
  menu.destroy()
  // Only the opener is left, so destroy has cleared the menu's place too. This needs an otherwise
  // empty body: the test below leaves its button behind and has to run after this one.
  expect(document.body.children).toHaveLength(1)
})

test('who opens a menu by keyboard is in it, and back at its button afterwards', async () => {
  const opener = document.body.appendChild(document.createElement('button'))
  const menu = new DropdownMenuView({ dataSource: [{ text: 'Copy' }] })
  opener.focus()
  // Makes show take the opener for one focused by keyboard.
  vi.spyOn(opener, 'matches').mockImplementation((selector) => selector === ':focus-visible')
  await menu.show(opener)
  await vi.waitFor(() => expect(document.activeElement?.textContent).toBe('Copy'))
  menu.hide()
  // No waiting here: hide moves the focus before it sets visible to false.
  expect(document.activeElement).toBe(opener)
  menu.destroy()
})
