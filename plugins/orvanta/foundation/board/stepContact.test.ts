/*
 * Feeds rows of made-up points through one contact and compares the events that come out, then
 * builds touch events from contacts in that state. The points differ only in what a test passes,
 * since `down` and `up` fill in the rest.
 */
import { expect, test } from 'vitest'
import { createTouchEvent } from './createTouchEvent.ts'
import { type ContactPoint, createContact, stepContact } from './stepContact.ts'

const card = new EventTarget() as Element
const menu = new EventTarget() as Element
/** The card fills the page's left half; nothing lies on the right. */
const findElement = (x: number) => (x < 500 ? card : null)

const down = (x: number, y = 100, more: Partial<ContactPoint> = {}): ContactPoint => ({
  id: 7,
  x,
  y,
  pressed: true,
  isPenEvent: false,
  isTouchEvent: true,
  totalTouches: 1,
  time: 0,
  ...more,
})
/**
 * `totalTouches` still counts the contact that is coming up, so 1 means that it was alone.
 */
const up = (x: number, totalTouches = 1) => down(x, 100, { pressed: false, totalTouches })

// Distances count from the last reported place. In the fourth row 14 is a move from 10, 17 is only
// 3 from 14 and gives nothing, and 18 is 4 from 14 and moves again.
test.each([
  ['a tap is a click', [down(10), up(10)], 'start end', true],
  ['3 pixels are a tremble', [down(10), down(13), down(10, 103), up(13)], 'start - - end', true],
  ['4 pixels are a move', [down(10), down(14), up(14)], 'start move end', false],
  ['the next move counts from there', [down(10), down(14), down(17), down(18)], 'start move - move', false],
  ['two fingers make no click', [down(10), up(10, 2)], 'start end', false],
  ['nothing lies there', [down(700), down(10), up(10)], '- start end', true],
  ['it hovers', [up(10), up(20)], '- -', false],
])('%s', (_, points, types, isClickEvent) => {
  const contact = createContact(7)
  // A step without an event becomes "-", which keeps one word for each point.
  const events = points.map((point) => stepContact(contact, point, findElement)?.replace('touch', '') ?? '-')
  expect([events.join(' '), contact.isClickEvent]).toEqual([types, isClickEvent])
})

test('a pen clicks although a hand rests on the board', () => {
  const contact = createContact(7)
  stepContact(contact, down(10), findElement, true)
  // Three contacts are down, which would rule out a click but for the last argument.
  stepContact(contact, up(10, 3), findElement, true)
  expect(contact.isClickEvent).toBe(true)
})

test('an event lists the contacts that are down, on its own target and elsewhere', () => {
  const [first, second] = [createContact(1), createContact(2)]
  stepContact(first, down(10), () => card)
  stepContact(second, down(20), () => menu)
  const place = { left: 1000, top: 50 }
  const pressed = createTouchEvent('touchstart', first, [first, second], place)
  expect(pressed).toMatchObject({
    el: card,
    changedTouches: [{ identifier: 1, clientX: 10, pageX: 10, screenX: 1010, screenY: 150, isTouchEvent: true }],
    touches: [{ identifier: 1 }, { identifier: 2 }],
    targetTouches: [{ identifier: 1 }],
  })
  // The record keeps its target after the release, so the event can still name the card while only
  // the second contact is listed as down.
  stepContact(first, up(10), () => card)
  const released = createTouchEvent('touchend', first, [first, second], place)
  expect(released).toMatchObject({
    changedTouches: [{ identifier: 1 }],
    touches: [{ identifier: 2 }],
    targetTouches: [],
  })
})
