/*
 * Checks where the wheel's window lies for each view, by plain arithmetic on rectangles without
 * any window. boundsOf turns a hub's centre into a window and hubOf turns the window back into a
 * centre, so a change of view is tested as a round trip through both.
 */
import { expect, test } from 'vitest'
import { boundsOf, getPanelHeight, hubOf, type View } from './views.ts'

const workArea = { x: 0, y: 0, width: 1280, height: 800 }
const hub: View = { name: 'hub' }
const ring: View = { name: 'ring' }
const panel = (size: 'small' | 'medium' | 'large'): View => ({ name: 'panel', size })

test.each<[string, View, View]>([
  ['hub', hub, ring],
  ['ring', ring, hub],
  ['ring', ring, panel('large')],
  ['small panel', panel('small'), panel('large')],
  ['panel', panel('medium'), hub],
])('the hub keeps its place when the %s gives way', (_, before, now) => {
  // Far enough from the edges that nothing is pushed back: the large panel's top is at 600 + 125 -
  // 700 = 25.
  const centre = { x: 640, y: 600 }
  const bounds = boundsOf(now, hubOf(boundsOf(before, centre, workArea)), workArea)
  expect(hubOf(bounds)).toEqual(centre)
})

// At the right edge 1200 - 175 = 1025 is cut to 1280 - 350 = 930; at the left edge -125 becomes 0,
// and at the top edge 200 + 125 - 700 = -375 does too.
test.each([
  ['the right edge', { x: 1200, y: 600 }, { x: 930, y: 25 }],
  ['the left edge', { x: 50, y: 600 }, { x: 0, y: 25 }],
  ['the top edge', { x: 640, y: 200 }, { x: 465, y: 0 }],
])('a panel stays on the screen at %s', (_, centre, place) => {
  expect(boundsOf(panel('large'), centre, workArea)).toMatchObject(place)
})

test('a panel is never higher than the screen', () => {
  expect(getPanelHeight('large', { height: 600 })).toBe(600)
})

test('the ring of a hub in a corner opens on the screen', () => {
  expect(boundsOf(ring, { x: 45, y: 45 }, workArea)).toEqual({ x: 0, y: 0, width: 250, height: 250 })
})

// The display begins at x 1280, so limits counted from 0 would put both windows on its neighbour.
// The ring would end at 1125, below the screen, and moves up to 1080 - 250 = 830.
test('ring and panels open on the display to which the wheel was carried', () => {
  const board = { x: 1280, y: 0, width: 1920, height: 1080 }
  const centre = { x: 1325, y: 1000 }
  expect(boundsOf(ring, centre, board)).toMatchObject({ x: 1280, y: 830 })
  expect(boundsOf(panel('large'), centre, board)).toMatchObject({ x: 1280, y: 425 })
})

// The hub's centre is held at 512 - 45 = 467 or above. The window's top is then 467 + 125 - 512 =
// 80, so its lower part hangs over the edge while the hub just fits.
test('below a panel the whole hub is in reach, wherever a higher screen has left it', () => {
  const screen = { x: 0, y: 0, width: 683, height: 512 }
  const bounds = boundsOf(panel('large'), { x: 500, y: 575 }, screen)
  expect(hubOf(bounds).y + 45).toBeLessThanOrEqual(screen.height)
  expect(bounds.height).toBe(screen.height)
})
