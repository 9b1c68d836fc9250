/*
 * Checks the rules of window placement on plain rectangles, so that no real window or screen is
 * needed. `homeAt` records where a window belongs among the displays before a change, and
 * `homeAmong` or `broughtHome` reckons its place among those after it. Displays are recognised by
 * their id, which is why the helpers can move or resize one and still mean the same. The longer
 * scenarios carry one state through several changes, so a wrong home in an early step shows in a
 * later one.
 */
import { expect, test } from 'vitest'
import { createScreen } from './createScreen.ts'
import type { Display, Rect } from './types.ts'
import { atHeight, broughtHome, centredOver, homeAmong, homeAt, movedOnto } from './windowRules.ts'
import type { WindowState } from './wire.ts'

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
  // The window fits up to x 1280 − 520 = 760 and y 30 + 690 − 220 = 500. At x 1400 it shares
  // nothing with this screen and must come back untouched, because only a partial overlap is
  // corrected.
  const screen = { x: 0, y: 30, width: 1280, height: 690 }
  expect(movedOnto({ ...place, ...size }, screen)).toEqual({ ...expected, ...size })
})

// The height shrinks by 40. About the middle the top moves by half of that, −500 to −480; upwards
// the bottom edge stays, so the top moves by all of it, to −460. From −1110 the half gives −1090,
// which lies above the display and is held at −1080.
test.each([
  ['about its middle', { y: -500 }, false, { y: -480 }],
  ['upwards from its place', { y: -500 }, true, { y: -460 }],
  ['no higher than its display', { y: -1110 }, false, { y: -1080 }],
])('on a display above the first one a question takes its height %s', (_, place, isUpwards, expected) => {
  const above = { x: 0, y: -1080, width: 1920, height: 1080 }
  const window = { x: 700, width: 520, height: 220, ...place }
  expect(atHeight(window, 180, above, isUpwards)).toEqual({ ...window, height: 180, ...expected })
})

/**
 * The laptop ends at x 1280, where the projector begins, which itself ends at 3200. Both are 800
 * high, so y drops out of the sums for the hub.
 */
const laptop = display('laptop', 0, 1280)
const projector = display('projector', 1280, 1920)

/**
 * Keeps id and size and moves only the corner; the work area again begins 30 below the top.
 */
const arranged = (own: Display, x: number, y = 0): Display => ({
  ...own,
  bounds: { ...own.bounds, x, y },
  workArea: { ...own.workArea, x, y: y + 30 },
})

// A hub whose middle lies in the right half follows the right edge: 1100 + 1024 − 1280 = 844, and
// back again. On the projector, 1700 is in the left half, so it keeps its 420 from the left. At
// 1250 it hangs over the edge and stays so, because an unchanged display skips the step that would
// pull it to 1190. At 13,000 no display shows it, so it has none to follow.
test.each<[string, number, Display[], Display[], number]>([
  ['keeps its distance to the right edge in a lower resolution', 1100, [laptop], [display('laptop', 0, 1024)], 844],
  ['finds its place again when the resolution is back', 844, [display('laptop', 0, 1024)], [laptop], 1100],
  ['at the left stays there', 100, [laptop], [display('laptop', 0, 1024)], 100],
  ['comes to the first display when its own is unplugged', 1700, [laptop, projector], [laptop], 420],
  ['keeps its distance to the right edge on a display in place of its own', 1100, [laptop], [projector], 3020],
  ['stays on its own when another one is unplugged', 1700, [laptop, projector], [projector], 1700],
  ['stays when a display joins', 1100, [laptop], [laptop, projector], 1100],
  ['half beyond the edge stays so when a display joins', 1250, [laptop], [laptop, projector], 1250],
  ['stays parked beside them all', 13_000, [laptop, projector], [laptop], 13_000],
  [
    'goes with the laptop when the projector is arranged to its left',
    1100,
    [laptop, projector],
    [arranged(laptop, 1920), arranged(projector, 0)],
    3020,
  ],
  ['stays when the projector becomes the first display', 1100, [laptop, projector], [projector, laptop], 1100],
])('a hub %s', (_, x, before, now, expected) => {
  const hub = { x, y: 600, width: 90, height: 90 }
  // Nothing is given for `seen`, so a display that has gone is replaced by the one that shows most
  // of the old place, else by the first.
  expect(homeAmong(homeAt(hub, before), now).place).toEqual({ ...hub, x: expected })
})

const television = display('television', 3200, 1000)

/** What the browser tells while no display is lit. */
const dark = (width: number) => display('0', 0, width)

const shownAt = (bounds: Rect, displays: Display[]): WindowState => ({
  bounds,
  home: homeAt(bounds, displays),
  visible: true,
  alwaysOnTop: true,
})

/** On which display it stands after each change, and where the window manager had pushed it meanwhile. */
test.each<[string, Array<{ now: Display[]; pushedTo?: number; fills: string }>]>([
  [
    'goes with it to the left, and comes to the laptop when it is unplugged there',
    [
      { now: [arranged(laptop, 1920), arranged(projector, 0)], pushedTo: 1264, fills: 'projector' },
      { now: [laptop], pushedTo: 1264, fills: 'laptop' },
    ],
  ],
  [
    'goes with it from one side to the next, pushed onto the laptop each time',
    [
      { now: [arranged(laptop, 0, 800), arranged(projector, 0)], pushedTo: 40, fills: 'projector' },
      { now: [arranged(laptop, 1920), arranged(projector, 0)], pushedTo: 2000, fills: 'projector' },
      { now: [laptop, projector], pushedTo: 0, fills: 'projector' },
    ],
  ],
  [
    'goes with it also when both showed the same on the way',
    [
      { now: [display('laptop', 0, 1920), arranged(projector, 0)], fills: 'projector' },
      { now: [arranged(laptop, 1920), arranged(projector, 0)], fills: 'projector' },
    ],
  ],
  [
    'fills it in each resolution',
    [
      { now: [laptop, display('projector', 1280, 800, 600)], fills: 'projector' },
      { now: [projector, laptop], pushedTo: 1180, fills: 'projector' },
    ],
  ],
  [
    'stays on the laptop when the projector is plugged in again',
    [
      { now: [laptop], pushedTo: 0, fills: 'laptop' },
      { now: [laptop, projector], fills: 'laptop' },
    ],
  ],
  [
    'is on it again after a while in which no display is lit',
    [
      { now: [dark(3200)], fills: '0' },
      { now: [dark(2080)], fills: '0' },
      { now: [laptop, display('projector', 1280, 800)], fills: 'projector' },
    ],
  ],
  [
    'comes to the display onto which the window manager has fetched it from one that has gone',
    [{ now: [laptop, television], pushedTo: 3100, fills: 'television' }],
  ],
])('a window that fills the projector %s', (_, changes) => {
  // Only the first home is reckoned from a place; afterwards `broughtHome` hands it on. While
  // dark, it has to stay with the projector: a window spanning 0 to 2080 would otherwise go to the
  // laptop, which shows 1280 of it against 800.
  let window = shownAt(projector.workArea, [laptop, projector])
  for (const { now, pushedTo, fills } of changes) {
    const { bounds } = window
    // The push changes the bounds but not the home, as when a window manager moves a window by
    // itself. It counts only if the home display has gone: at 3100 the television shows the
    // window, so it goes there.
    window = broughtHome({ ...window, bounds: { ...bounds, x: pushedTo ?? bounds.x } }, now)
    expect(window.bounds).toEqual(now.find(({ id }) => id === fills)?.workArea)
  }
})

test.each([1280, 1024])('a hub keeps its distance to the edge when the screen is dark at a width of %i', (width) => {
  const hub = { x: 1100, y: 600, width: 90, height: 90 }
  // The made-up display may move the hub but doesn't become its home, so the second step starts
  // from 1100 on the laptop again and not from where the dark screen left it.
  const changes = [[dark(width)], [display('laptop', 0, 1024)]]
  // `broughtHome` takes the state first and the displays second, as `reduce` passes them; the
  // index that follows is ignored.
  expect(changes.reduce(broughtHome, shownAt(hub, [laptop])).bounds).toEqual({ ...hub, x: 844 })
})

test.each([
  ['over a window at the edge, as far as there is room', 1100, 1080],
  ['over a window on the second display', 1500, 1500],
  ['in the middle when the window is parked', 11_000, 540],
])('a question is asked %s', (_, x, expected) => {
  const screen = createScreen(() => [laptop, projector])
  // As wide as the question, so centring leaves x as it is and only the limits of the work area
  // change it: 1100 becomes 1280 − 200 = 1080. Parked at 11,000 it counts for nothing, and the
  // question goes to the middle of the laptop, (1280 − 200) / 2 = 540.
  const window = { x, y: 100, width: 200, height: 400 }
  expect(centredOver({ width: 200, height: 100 }, window, screen).x).toBe(expected)
})
