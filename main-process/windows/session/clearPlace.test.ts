/*
 * Pins the exact place clearPlace picks for a strip 300 pixels wide whose wanted place is the
 * screen's upper right corner. The fixtures are rectangles that stand for a page's buttons, with
 * `bar` and `row` building whole lines of them. Places are tried in steps of 20 pixels from the
 * area's origin, plus the last that fits, so a changed fixture or cost can shift a result by a
 * step or more.
 */
import { expect, test } from 'vitest'
import { clearPlace } from './clearPlace.ts'

const laptop = { x: 0, y: 0, width: 1280, height: 800 }
const corner = { x: 980, y: 0 }
const userMenu = { x: 1200, y: 10, width: 60, height: 40 }
const heading = { x: 20, y: 10, width: 500, height: 40 }
/**
 * Its top at 80 is 7 pixels too high for a strip of 87 at the upper edge. Just below it, y 140
 * costs 70 + 400, the lower edge only 713 / 2 = 356.5.
 */
const search = { x: 300, y: 80, width: 900, height: 44 }
const tiles = [193, 373, 553, 733, 913].map((x) => ({ x, y: 220, width: 160, height: 160 }))
/**
 * Only 202 pixels lie between the tiles' end at 380 and 582, so a strip of 258 has to hide the rim
 * of an offer.
 */
const offers = [33, 338, 643, 948].map((x) => ({ x, y: 582, width: 285, height: 342 }))
const bar = (y: number) => Array.from({ length: 26 }, (_, index) => ({ x: index * 49, y, width: 44, height: 44 }))
/**
 * The pairs are left and right edges, not widths.
 */
const row = (y: number, ...ends: [from: number, to: number][]) =>
  ends.map(([from, to]) => ({ x: from, y, width: to - from, height: 44 }))
const builder = [...row(10, [54, 246], [497, 1272]), ...row(74, [8, 702], [1147, 1272]), ...bar(746)]
const panel = { x: 930, y: 100, width: 350, height: 700 }

test.each([
  ['stands in its corner over an empty desktop', 87, [], corner],
  ['moves along the edge, off the buttons of a title bar', 87, [userMenu, heading], { x: 900, y: 0 }],
  ['goes to the lower edge where a bar is too low for it', 87, [userMenu, heading, search], { x: 980, y: 713 }],
  ['stays above a panel of the wheel', 87, [panel], corner],
  ['moves beside that panel when a poll makes it taller', 172, [panel], { x: 620, y: 0 }],
  ['keeps off large tiles, too', 258, [userMenu, heading, ...tiles, ...offers], { x: 980, y: 380 }],
  ['stands between two bars that are full', 258, [...bar(10), ...bar(746)], { x: 980, y: 60 }],
  ['covers as little as it can where all is full', 87, [{ ...laptop, width: 990 }, userMenu], { x: 900, y: 0 }],
])('the strip %s', (_, height, buttons, place) => {
  expect(clearPlace({ width: 300, height }, corner, { wheel: [], buttons }, laptop)).toEqual(place)
})

test.each([
  ['in a gap of the tool bars rather than on the card', 87, { x: 840, y: 60 }],
  ['in a corner of the card where no gap is large enough', 172, { x: 980, y: 120 }],
])('over a builder the strip stands %s', (_, height, place) => {
  // The second tool bar is free from 702 to 1147. At 840, 60 a strip of 87 ends at 1140 and 147,
  // just above the card, while one of 172 would reach into it.
  const card = { x: 361, y: 148, width: 755, height: 566 }
  expect(clearPlace({ width: 300, height }, corner, { wheel: [], buttons: builder, card }, laptop)).toEqual(place)
})

test('the strip lies between the words of a list rather than on a folder beside it', () => {
  const tree = [80, 136, 180, 224, 268, 312, 356, 400, 486].map((y) => ({ x: 12, y, width: 255, height: 44 }))
  const rows = [183, 249, 315, 381, 447, 513, 579, 645, 711].map((y) => ({ x: 311, y, width: 1009, height: 66 }))
  const words = rows.flatMap(({ y }) => row(y, [320, 610], [1187, 1305]))
  const buttons = [userMenu, ...row(80, [304, 1342]), ...row(128, [1184, 1342]), ...tree, ...words]
  const drive = { wheel: [{ x: 1179, y: 598, width: 90, height: 90 }], buttons, rows }
  const small = { x: 0, y: 0, width: 1366, height: 768 }
  const placeOf = (height: number) => clearPlace({ width: 300, height }, { x: 1066, y: 0 }, drive, small)
  // From 880 it ends at 1180, short of the buttons at 1184, and 140 is the first step below the
  // one that ends at 124. It lies on rows, but the lower left corner would hide part of the last
  // folder.
  expect(placeOf(258)).toEqual({ x: 880, y: 140 })
  // The last folder ends at 530, so this corner is free. The long way costs about 1119, less than
  // lying half on rows.
  expect(placeOf(87)).toEqual({ x: 0, y: 681 })
})
