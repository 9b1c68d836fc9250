import { expect, test } from 'vitest'
import { createScreen } from './createScreen.ts'
import type { Display } from './types.ts'
import { broughtAlong, centredOver, movedOnto } from './windowRules.ts'

/** A display with a bar at its top, told in the order of its place. */
const display = (id: string, x: number, width: number, height = 800): Display => ({
  id,
  bounds: { x, y: 0, width, height },
  workArea: { x, y: 30, width, height: height - 30 },
  scaleFactor: 1,
})

test.each([
  ['one that reaches over the right edge and the bottom moves in', { x: 900, y: 600 }, { x: 760, y: 500 }],
  ['one that reaches over the left edge and the top moves in', { x: -100, y: -5 }, { x: 0, y: 30 }],
  ['one on another display stays there', { x: 1400, y: 100 }, { x: 1400, y: 100 }],
])('of windows beside the screen %s', (_, place, expected) => {
  const size = { width: 520, height: 220 }
  const screen = { x: 0, y: 30, width: 1280, height: 690 }
  expect(movedOnto({ ...place, ...size }, screen)).toEqual({ ...expected, ...size })
})

const laptop = display('laptop', 0, 1280)
const projector = display('projector', 1280, 1920)

test.each<[string, number, Display[], Display[], number]>([
  ['keeps its distance to the right edge in a lower resolution', 1100, [laptop], [display('laptop', 0, 1024)], 844],
  ['finds its place again when the resolution is back', 844, [display('laptop', 0, 1024)], [laptop], 1100],
  ['at the left stays there', 100, [laptop], [display('laptop', 0, 1024)], 100],
  ['comes to the first display when its own is unplugged', 1700, [laptop, projector], [laptop], 1190],
  ['stays on its own when another one is unplugged', 1700, [laptop, projector], [projector], 1700],
  ['stays when a display joins', 1100, [laptop], [laptop, projector], 1100],
  ['stays parked beside them all', 13_000, [laptop, projector], [laptop], 13_000],
  [
    'goes with the laptop when the projector is arranged to its left',
    1100,
    [laptop, projector],
    [display('laptop', 1920, 1280), display('projector', 0, 1920)],
    3020,
  ],
  ['stays when the projector becomes the first display', 1100, [laptop, projector], [projector, laptop], 1100],
])('a hub %s', (_, x, before, now, expected) => {
  const hub = { x, y: 600, width: 90, height: 90 }
  expect(broughtAlong(hub, now, before)).toEqual({ ...hub, x: expected })
})

test.each<[string, number, Display[], number]>([
  ['fills it again when that has moved and changed its size', 1280, [laptop, display('projector', 1400, 800)], 1400],
  ['fills the first when its own has gone', 1280, [laptop], 0],
  ['does so also when the window manager has fetched it from there', 1180, [laptop], 0],
  ['fills it again when the window manager has pushed it aside on its way', 1380, [projector, laptop], 1280],
  ['stays where its user has carried it', 40, [laptop, display('projector', 1280, 800)], 40],
])('a window that was put to fill a display %s', (_, x, now, expected) => {
  const window = { ...projector.workArea, x }
  const goal = broughtAlong(projector.workArea, now, [laptop, projector], window)
  const filled = now.find(({ bounds }) => bounds.x === expected)
  expect(goal).toEqual(filled ? filled.workArea : window)
})

test.each([
  ['over a window at the edge, as far as there is room', 1100, 1080],
  ['over a window on the second display', 1500, 1500],
  ['in the middle when the window is parked', 11_000, 540],
])('a question is asked %s', (_, x, expected) => {
  const screen = createScreen(() => [laptop, projector])
  const window = { x, y: 100, width: 200, height: 400 }
  expect(centredOver({ width: 200, height: 100 }, window, screen).x).toBe(expected)
})
