/*
 * Checks the placement arithmetic on a page of 1000 by 800 with plain numbers, so no DOM is
 * needed. Each row gives a trigger, the menu's natural size, the preferences and the place
 * expected; `toMatchObject` ignores the keys that a row leaves out.
 */
import { expect, test } from 'vitest'
import { mirrored, placeDropdown } from './placeDropdown.ts'

const PAGE = { width: 1000, height: 800 }
/**
 * Each trigger is 100 by 40: `button(200, 400)` ends at 300 and 440, which leaves 400 - 10 = 390
 * above it and 800 - 440 - 5 = 355 below.
 */
const button = (left: number, top: number) => ({ left, top, right: left + 100, bottom: top + 40 })

test.each([
  ['below, left edges in line', button(200, 100), [150, 300], {}, { left: 195, top: 145 }],
  ['right edges in line near the right edge', button(880, 100), [150, 300], {}, { left: 835, top: 145 }],
  ['beside the trigger when asked', button(200, 100), [150, 300], { preferSideAlign: true }, { left: 305, top: 90 }],
  ['on the other side when there is no room', button(880, 100), [150, 300], { preferSideAlign: true }, { left: 725 }],
  ['above when asked', button(200, 400), [150, 300], { preferTopAlign: true }, { left: 195, top: 90 }],
  ['above when it does not fit below', button(200, 600), [150, 300], {}, { left: 195, top: 290, height: 300 }],
  [
    'below when asked for above, where there is no room',
    button(200, 100),
    [150, 300],
    { preferTopAlign: true },
    { top: 145 },
  ],
  [
    'whole beside it when it fits neither below nor above',
    button(200, 400),
    [150, 522],
    {},
    { left: 305, top: 278, height: 522 },
  ],
  ['as tall as the page beside it', button(880, 400), [150, 900], {}, { left: 725, top: 0, height: 800 }],
  ['shortened to the larger room above', button(200, 500), [800, 700], {}, { left: 195, top: 0, height: 490 }],
  ['shortened to the larger room below', button(200, 200), [800, 700], {}, { left: 195, top: 245, height: 555 }],
  ['as wide as the page', button(200, 100), [1400, 300], {}, { left: 0, top: 145, width: 1000 }],
])('places a menu %s', (_, trigger, [width, height], preferences, place) => {
  expect(placeDropdown(trigger, { width: width!, height: height! }, PAGE, preferences)).toMatchObject(place)
})

// The trigger's 500 to 600 becomes 400 to 500 when mirrored, which puts the menu at 395; turned
// back, that is 1000 - 395 - 150 = 455.
test('right to left, the right edges are in line first', () => {
  const place = mirrored(placeDropdown)(button(500, 100), { width: 150, height: 300 }, PAGE)
  expect(place).toMatchObject({ left: 455, top: 145 })
})
