/*
 * Checks that `emitEvent` passes over empty places and children without the handler, and keeps to
 * the order of the keys.
 */
import { expect, test } from 'vitest'
import { emitEvent, receiveEvents } from './emitEvent.ts'

test('an event reaches the children that handle it, in the order in which their keys were first filed', () => {
  const host = {}
  const calls: string[] = []
  const child = (name: string) => ({ handleNavigate: (to: string) => calls.push(`${name} ${to}`) })
  emitEvent(host, 'Navigate', 'next')
  const stage = receiveEvents(host, 'stage')
  stage(child('old stage'))
  receiveEvents(host, 'toolbar')({})
  receiveEvents(host, 'cards')({}, child('cards'))
  receiveEvents(host, 'panel')(null)
  // Null empties the place but keeps its key, so the new stage is still called before the cards.
  stage(null)
  stage(child('stage'))
  emitEvent(host, 'Navigate', 'next')
  emitEvent(host, 'Close')
  expect(calls).toEqual(['stage next', 'cards next'])
})
