import { expect, test } from 'vitest'
import { clearPlace } from './clearPlace.ts'

const laptop = { x: 0, y: 0, width: 1280, height: 800 }
const corner = { x: 980, y: 0 }
const userMenu = { x: 1200, y: 10, width: 60, height: 40 }
const heading = { x: 20, y: 10, width: 500, height: 40 }
const search = { x: 300, y: 80, width: 900, height: 44 }
const tiles = [193, 373, 553, 733, 913].map((x) => ({ x, y: 220, width: 160, height: 160 }))
const offers = [33, 338, 643, 948].map((x) => ({ x, y: 582, width: 285, height: 342 }))
const bar = (y: number) => Array.from({ length: 26 }, (_, index) => ({ x: index * 49, y, width: 44, height: 44 }))
const panel = { x: 930, y: 100, width: 350, height: 700 }

test.each([
  ['stands in its corner over an empty desktop', 87, [], corner],
  ['moves along the edge, off the buttons of a title bar', 87, [userMenu, heading], { x: 900, y: 0 }],
  ['goes to the lower edge where a bar is too low for it', 87, [userMenu, heading, search], { x: 980, y: 713 }],
  ['stays above a panel of the wheel', 87, [panel], corner],
  ['moves beside that panel when a poll makes it taller', 172, [panel], { x: 630, y: 0 }],
  [
    'touches large tiles before it hides a small button',
    258,
    [userMenu, heading, ...tiles, ...offers],
    { x: 900, y: 0 },
  ],
  ['stands between two bars that are full', 258, [...bar(10), ...bar(746)], { x: 980, y: 80 }],
  ['covers as little as it can where all is full', 87, [{ ...laptop, width: 990 }, userMenu], { x: 980, y: 713 }],
])('the strip %s', (_, height, taken, place) => {
  expect(clearPlace({ width: 300, height }, corner, taken, laptop)).toEqual(place)
})
