// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { AppEventBus } from '#foundation/events/buses.ts'
import { SortableView } from './SortableView.ts'

// Two drags of the first child over the last one run through the whole path from DOM event to
// application bus, first cancelled and then dropped.
test('children change places, and every step is told', () => {
  document.body.innerHTML = '<ul><li>a</li><li>b</li><li>c</li></ul>'
  const list = document.querySelector('ul')!
  const [first, , last] = [...list.children] as [Element, Element, Element]
  const steps: string[] = []
  for (const step of ['start', 'move', 'end', 'change', 'cancel']) {
    AppEventBus.subscribe(`sort:${step}`, () => steps.push(step))
  }
  // The events bubble because the view listens on the list, not on its children. A plain
  // dataTransfer object is enough, since only its dropEffect is read.
  const send = (type: string, target: Element, dropEffect = 'move') =>
    target.dispatchEvent(Object.assign(new Event(type, { bubbles: true }), { dataTransfer: { dropEffect } }))
  const view = new SortableView()
  // Without a target this returns before it makes anything.
  view.sortable({})
  view.sortable({ targetElem: list, handler: '' })

  // Dropped with 'none', a goes back before b, so no change is told. With 'move' it stays behind
  // c, and change follows end.
  for (const dropEffect of ['none', 'move']) {
    send('dragstart', first)
    send('dragover', last)
    send('dragend', first, dropEffect)
    steps.push(list.textContent ?? '')
  }
  expect(steps).toEqual(['start', 'move', 'cancel', 'abc', 'start', 'move', 'end', 'change', 'bca'])
  view.destroy()
  // The listeners ended with the view, so the nine steps stay nine.
  send('dragstart', first)
  expect(steps).toHaveLength(9)
})
