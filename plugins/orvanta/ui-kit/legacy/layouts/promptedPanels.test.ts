// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { CHOICE_LIST } from '../../elements/choices/CHOICE_LIST.ts'
import { judgeClick, type StackedPanel, watchPanel } from './promptedPanels.ts'

// Each target sits in a wrapper of its own, because judgeClick also looks at the target's
// siblings: an input beside one of them would turn its answer into "pass". The label is the one
// that is meant to have such a neighbour.
document.body.innerHTML = `
  <div id="panel"><b id="inside"></b><a id="link" href="#!/terms"></a><a id="no-link" href="#"></a></div>
  <label id="beside-input">Name</label><input>
  <div class="popup"><i id="in-popup"></i></div>
  <div class="dropdown-menu"><i id="in-menu"></i></div>
  <div class="uploads-window"><i id="in-uploads"></i></div>
  <p><i id="elsewhere"></i></p>`
const panel = { element: document.querySelector('#panel'), allowContainers: '.popup' } as unknown as StackedPanel

// "link" passes although it is an anchor too: only an href of exactly "#" is cancelled inside the
// panel.
test.each([
  ['inside', 'pass'],
  ['link', 'pass'],
  ['no-link', 'cancel'],
  ['beside-input', 'pass'],
  ['in-popup', 'pass'],
  ['in-menu', 'cancel'],
  ['in-uploads', 'cancel'],
  ['elsewhere', 'leave'],
])('a click on "%s" means: %s', (id, meaning) => {
  expect(judgeClick(document.getElementById(id)!, panel)).toBe(meaning)
})

test('panels that close only by themselves let every click pass', () => {
  const target = document.getElementById('elsewhere')!
  // The same target means "leave" in the table above, so it is the flag alone that changes the
  // answer.
  expect(judgeClick(target, { ...panel, __promptModal: true } as StackedPanel)).toBe('pass')
  expect(judgeClick(target, undefined)).toBe('cancel')
})

test('a tap that closes a list does not leave the panel, but the next one does', () => {
  document.body.innerHTML = '<form></form><p></p>'
  const [element, elsewhere] = document.body.children
  const panel = { element } as unknown as StackedPanel
  const meanings: string[] = []
  const stop = watchPanel(panel, () => {})
  const list = document.createElement('div')
  list.className = CHOICE_LIST
  document.body.append(list)
  // The first press finds the list and is remembered, so its click passes though the list is gone
  // by then. The second press finds none and clears that memory.
  for (let tap = 0; tap < 2; tap++) {
    elsewhere!.dispatchEvent(new Event('pointerdown', { bubbles: true }))
    list.remove()
    meanings.push(judgeClick(elsewhere!, panel))
  }
  expect(meanings).toEqual(['pass', 'leave'])
  stop()
})

test('Tab goes round in a panel, as the page behind it is masked', () => {
  document.body.innerHTML = `<button id="behind"></button><form tabindex="-1"><button disabled></button><input id="title">
    <div id="notes" contenteditable="true" tabindex="0"></div><button id="save"></button></form>`
  // No layout is done here, so each element is given one box to count as visible.
  vi.spyOn(HTMLElement.prototype, 'getClientRects').mockReturnValue([{}] as unknown as DOMRectList)
  const element = document.querySelector('form')!
  const stop = watchPanel({ element } as unknown as StackedPanel, () => {})
  element.focus()
  const press = (shiftKey = false) => {
    document.activeElement!.dispatchEvent(
      new KeyboardEvent('keydown', { key: 'Tab', shiftKey, bubbles: true, cancelable: true }),
    )
    return document.activeElement!.id
  }
  // From the form itself Shift+Tab goes to the last field, and Tab from there round to the first.
  // A dispatched key has no default action, so the next Tab, away from the edge, leaves the focus
  // on "title".
  expect([press(true), press(), press(), press(true)]).toEqual(['save', 'title', 'title', 'save'])
  stop()
})

test('Escape closes also a panel that a click outside leaves open', () => {
  const panel = { confirmCancel: vi.fn(), onBlur: vi.fn() }
  const stop = watchPanel(panel as unknown as StackedPanel, () => {})
  document.body.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' }))
  // With both ways out present, confirmCancel is preferred to onBlur.
  expect([panel.confirmCancel, panel.onBlur].map(({ mock }) => mock.calls.length)).toEqual([1, 0])
  stop()
})

test('Back leaves the panel, also once more after it has stayed to ask', () => {
  const covers: (() => void)[] = []
  vi.spyOn(AppRouter, 'addCover').mockImplementation((close) => {
    covers.push(close)
    return () => void covers.splice(covers.indexOf(close), 1)
  })
  const goBack = () => covers.at(-1)?.()
  const confirmCancel = vi.fn()
  const stop = watchPanel({ confirmCancel } as unknown as StackedPanel, () => {})
  goBack()
  // The first Back found a panel that stays, so its cover remained. Now closing takes the cover
  // away, and the third Back finds nothing to call.
  confirmCancel.mockImplementation(stop)
  goBack()
  goBack()
  expect(confirmCancel).toHaveBeenCalledTimes(2)
})
