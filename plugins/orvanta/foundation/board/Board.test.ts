// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest'
import './Board.ts'

/**
 * Board.ts builds its relay connection while it loads. The mocked class keeps the handler given to
 * it here, so that the tests can speak as the relay.
 */
const relay = vi.hoisted(() => ({ onMessage: (_: string) => {} }))
vi.mock('./RelayConnection.ts', () => ({
  RelayConnection: class {
    constructor({ onMessage }: typeof relay) {
      relay.onMessage = onMessage
    }
  },
}))

afterEach(() => vi.restoreAllMocks())

test('a page behind another one stays untouched, yet lets go of a finger that was on it', () => {
  const heard: string[] = []
  for (const type of ['touchstart', 'touchend']) document.body.addEventListener(type, () => heard.push(type))
  document.elementFromPoint = () => document.body
  const isHidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(false)
  relay.onMessage('7,touch,10,20,1,1')
  // The release still reaches the element that was touched, while a new press finds no element on
  // a hidden page and starts nothing.
  isHidden.mockReturnValue(true)
  relay.onMessage('7,touch,10,20,0,1')
  relay.onMessage('7,touch,10,20,1,1')
  expect(heard).toEqual(['touchstart', 'touchend'])
})

// Radii are the last two fields; where they are missing, they fall back to 0. Contacts outlive a
// test, so each message has an id of its own.
test.each([
  ['8,pen,10,20,1,1,7,4', [7, 4]],
  ['9,pen,10,20,1,1', [0, 0]],
])('the contact %s has the radii %j', (message, radii) => {
  const touches: Touch[] = []
  document.body.addEventListener('touchstart', (event) => touches.push(...event.changedTouches), { once: true })
  document.elementFromPoint = () => document.body
  relay.onMessage(message)
  expect(touches.map(({ radiusX, radiusY }) => [radiusX, radiusY])).toEqual([radii])
})
