/*
 * Plays short scenes to StripPlace, one step for each second, and checks where the strip ends up.
 * Each step changes only what it names, and the rest carries over from the step before. An empty
 * step thus repeats the scene, which is how StripPlace recognises that a page has come to rest.
 */
import { expect, test } from 'vitest'
import { StripPlace } from './StripPlace.ts'

const area = { x: 0, y: 0, width: 1280, height: 800 }
/**
 * Starts in the upper right corner: 980 + 300 is the full width of 1280.
 */
const strip = { x: 980, y: 0, width: 300, height: 87 }
/**
 * Flush with the lower edge, as 713 + 87 = 800. There it overlaps the hub, which reaches down to
 * 720, so the strip has to move left to 780.
 */
const low = { x: 980, y: 713 }
const hub = { x: 1093, y: 630, width: 90, height: 90 }
/**
 * Begins at y 100, so a strip of height 87 fits above it at y 0.
 */
const panel = { x: 930, y: 100, width: 350, height: 618 }
const tool = { x: 1000, y: 10, width: 60, height: 40 }
const logo = { x: 20, y: 10, width: 130, height: 40 }
const answer = { x: 910, y: 10, width: 60, height: 40 }
/**
 * A strip at x 900 ends exactly where this begins, at 1200; touching doesn't count as covering.
 */
const userMenu = { x: 1200, y: 10, width: 60, height: 40 }

/** What happens, one second after the other, and where the strip stands then. */
test.each([
  [
    'leaves the buttons of a page that comes, and returns to its corner when that has gone',
    [{ page: [userMenu] }, { stands: { x: 900, y: 0 } }, { address: 'next', page: [] }, {}, { stands: strip }],
  ],
  [
    'makes room for a panel of the wheel, and returns to where it was dragged',
    [
      { moved: { x: 960, y: 300 }, stands: { x: 960, y: 300 } },
      { wheel: panel, stands: { x: 960, y: 0 } },
      { wheel: hub },
      { stands: { x: 960, y: 300 } },
    ],
  ],
  [
    'never hides the wheel',
    [{ moved: low, stands: { x: 780, y: 713 } }, { wheel: { ...hub, y: 300 } }, { stands: low }],
  ],
  [
    'gives way to a menu of the page, and comes back once that has closed',
    [
      { page: [userMenu] },
      { stands: { x: 900, y: 0 } },
      { page: [userMenu, tool], stands: { x: 700, y: 0 } },
      { stands: { x: 700, y: 0 } },
      { page: [userMenu] },
      { stands: { x: 900, y: 0 } },
    ],
  ],
  [
    'keeps off what lies behind a dialog, too, and comes back once that has closed',
    [
      { page: [userMenu] },
      { stands: { x: 900, y: 0 } },
      { page: [answer], isCovered: true, stands: { x: 600, y: 0 } },
      { stands: { x: 600, y: 0 } },
      { page: [userMenu], isCovered: false },
      { stands: { x: 900, y: 0 } },
    ],
  ],
  [
    'hides nothing any more once there is a free place',
    [{ page: [{ ...area, width: 990 }] }, { stands: strip }, { page: [userMenu], stands: { x: 900, y: 0 } }],
  ],
  [
    'stays where it was dragged, also after a panel of the wheel was open',
    [
      { page: [userMenu] },
      { moved: { x: 960, y: 20 }, stands: { x: 960, y: 20 } },
      { wheel: panel, stands: { x: 960, y: 0 } },
      { wheel: hub },
      { stands: { x: 960, y: 20 } },
    ],
  ],
  [
    'goes to the side to which it was sent, and hides no button there',
    [{ page: [logo] }, {}, { moved: { x: 0 }, stands: { x: 160, y: 0 } }, {}, { stands: { x: 160, y: 0 } }],
  ],
  [
    'comes back whole when it grows near the lower edge',
    [
      { moved: { x: 100, y: 700 } },
      { height: 258, stands: { x: 100, y: 542 } },
      { height: 87, moved: { x: 100, y: 713 }, stands: { x: 100, y: 700 } },
    ],
  ],
] as const)('the strip %s', (_, seconds) => {
  const place = new StripPlace(strip)
  let bounds = strip
  let seen: { address: string; isCovered?: boolean; wheel: typeof hub; page: readonly (typeof hub)[] } = {
    address: '',
    wheel: hub,
    page: [],
  }
  for (const second of seconds as readonly Partial<{ moved: object; stands: object; height: number } & typeof seen>[]) {
    const { moved, stands, height = bounds.height, ...news } = second
    seen = { ...seen, ...news }
    // Stands for the teacher's hand. A move to the left or right edge at the same height, like `{
    // x: 0 }`, is taken as a choice of side, where buttons are still avoided; other moves fix the
    // very place, and then only the wheel is avoided.
    bounds = { ...bounds, ...moved, height }
    // The result is written back so that the next step starts where StripPlace left the strip;
    // otherwise it would take the difference for a drag. No `front` is given, so a page without
    // buttons can be at rest, too.
    bounds = { ...bounds, ...place.next(bounds, { ...seen, wheel: [seen.wheel], buttons: [...seen.page] }, area) }
    if (stands) expect(bounds).toMatchObject({ ...stands, height })
  }
})
