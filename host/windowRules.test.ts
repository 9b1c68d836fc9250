import { expect, test } from 'vitest'
import { broughtAlong, centredOver, hasFilled, movedOnto } from './windowRules.ts'

test.each([
  ['one that reaches over the right edge and the bottom moves in', { x: 900, y: 600 }, { x: 760, y: 500 }],
  ['one that reaches over the left edge and the top moves in', { x: -100, y: -5 }, { x: 0, y: 30 }],
  ['one on another display stays there', { x: 1400, y: 100 }, { x: 1400, y: 100 }],
])('of windows beside the screen %s', (_, place, expected) => {
  const size = { width: 520, height: 220 }
  const screen = { x: 0, y: 30, width: 1280, height: 690 }
  expect(movedOnto({ ...place, ...size }, screen)).toEqual({ ...expected, ...size })
})

test.each([
  ['at the right keeps its distance to that edge when its screen becomes smaller', 1700, [1280], [1920], 1060],
  ['finds its place again when its screen is as large as before', 1060, [1920], [1280], 1700],
  ['at the left stays there', 100, [1280], [1920], 100],
  ['comes to the first display when its own is unplugged', 1700, [1280], [1280, 1920], 1190],
  ['stays on its own when another one is unplugged', 1700, [1280, 1920], [1280, 1920, 800], 1700],
  ['stays parked beside them all', 9000, [1280], [1280, 1920], 9000],
])('a window %s', (_, x, widths, widthsBefore, expected) => {
  const row = (all: number[]) =>
    all.map((width, at) => ({ x: all.slice(0, at).reduce((sum, one) => sum + one, 0), y: 0, width, height: 800 }))
  const hub = { x, y: 600, width: 90, height: 90 }
  expect(broughtAlong(hub, row(widths), row(widthsBefore))).toEqual({ ...hub, x: expected })
})

test.each([
  ['that still stands there', 1366, 1366, [1366], true],
  ['that the window manager has fetched from a display that has gone', 1264, 1366, [], true],
  ['that its user has carried to another display', 2390, 1366, [2390], false],
  ['that is parked', 12_000, 12_000, [], false],
])('whether a window filled its display is known of one %s', (_, x, placed, others, expected) => {
  const at = (left: number) => ({ x: left, y: 0, width: 1024, height: 768 })
  expect(hasFilled(at(1366), at(x), at(placed), others.map(at))).toBe(expected)
})

test.each([
  ['over a window at the edge, as far as there is room', 1100, 1080],
  ['over a window on the second display', 1500, 1500],
  ['in the middle when the window is parked', 11_000, 540],
])('a question is asked %s', (_, x, expected) => {
  const displays = [0, 1280].map((left) => ({ x: left, y: 0, width: 1280, height: 800 }))
  const window = { x, y: 100, width: 200, height: 400 }
  expect(centredOver({ width: 200, height: 100 }, window, displays, displays[0]!).x).toBe(expected)
})
