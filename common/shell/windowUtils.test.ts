/*
 * Checks how windows are parked, brought back and ranked, on an in-memory desk with one screen
 * and, where a test needs it, a projector. Parking notes a window's place in the shared values,
 * and showing reads it from there, clears it and stamps the window; the window with the highest
 * stamp is on top. Time stands still unless a test moves it, so the stamps are predictable.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { MemoryShell } from '#main-process/testing/memoryShell.ts'
import { setApplication } from './application.ts'
import {
  bringToWheel,
  findTopWindow,
  hideWindow,
  isWindowOnTop,
  isWindowVisible,
  showWindow,
  toggleWindow,
} from './windowUtils.ts'

/**
 * Has to run before the functions under test, which fall back on this application's windows when
 * they get no manager. The platform decides whether parking moves a window or hides it.
 */
function desk(platform: 'linux' | 'darwin' = 'linux'): MemoryShell {
  const memory = new MemoryShell({ platform })
  setApplication({ info: memory.shell.app.info, windows: memory.shell.windows })
  return memory
}

/**
 * Reaches from 1280 to 2304, so a window at x 2304 just misses it.
 */
const area = { x: 1280, y: 200, width: 1024, height: 768 }
const projector = { id: 'projector', bounds: area, workArea: area, scaleFactor: 1 }

beforeEach(() => {
  vi.useFakeTimers({ now: 1000 })
})

test.each([
  ['on the screen', { x: 100, y: 100 }, true],
  ['half beyond its left edge', { x: -400, y: 100 }, true],
  ['on the projector', { x: 1300, y: 300 }, true],
  ['beside them both', { x: 2304, y: 0 }, false],
  ['without a width', { x: 100, y: 100, width: 0 }, false],
  ['hidden by the host', { x: 100, y: 100, hidden: true }, false],
])('a window %s', (_, options, visible) => {
  const memory = desk()
  memory.projectors = [projector]
  memory.addWindow('builder', options)
  expect(isWindowVisible('builder')).toBe(visible)
})

describe('parking', () => {
  test('moves the window off every screen and brings it back to its place', () => {
    const memory = desk()
    const builder = memory.addWindow('builder', { x: 40, y: 50, width: 600, height: 400 })
    hideWindow('builder')
    // The screen grows while the window is parked. It was put 10,000 beyond the old width, so the
    // larger screen doesn't reach it either.
    memory.workArea = { x: 0, y: 0, width: 3840, height: 2160 }
    expect(isWindowVisible('builder')).toBe(false)
    // Parking again must change nothing. Otherwise the far-away place would be noted as the one to
    // return to.
    hideWindow('builder')
    showWindow('builder')
    expect(builder.getBounds()).toEqual({ x: 40, y: 50, width: 600, height: 400 })
  })

  test('gives a window that filled the screen the whole of another one', () => {
    const memory = desk()
    const session = memory.addWindow('presenter-session', memory.workArea)
    hideWindow('presenter-session')
    memory.workArea = { x: 0, y: 0, width: 1024, height: 720 }
    // There is no wheel on this desk, so the window goes to the primary display.
    showWindow('presenter-session')
    expect(session.getBounds()).toEqual(memory.workArea)
  })

  test('brings a window that fills a display to the one where the wheel stands, parked or not', () => {
    const memory = desk()
    memory.projectors = [projector]
    const session = memory.addWindow('presenter-session', { ...memory.workArea, hidden: true })
    const wheel = memory.addWindow('wheel', { x: 2000, y: 700, width: 90, height: 90 })
    // A parked wheel counts as standing at the place noted for it, here on the projector, not
    // where it lies out of sight.
    hideWindow('wheel')
    showWindow('presenter-session')
    expect(session.getBounds()).toEqual(area)
    hideWindow('presenter-session')
    showWindow('wheel')
    wheel.setBounds({ x: 100, y: 100 })
    // The place noted for the session is still on the projector, but a window that fills a display
    // follows the wheel, which has moved to the first screen.
    showWindow('presenter-session')
    expect(session.getBounds()).toEqual(memory.workArea)
  })

  test('knows a window that fills a display also where the window manager has pushed it', () => {
    const memory = desk()
    memory.projectors = [projector]
    const webApp = memory.addWindow('orvanta', area)
    // The reported place is 102 to the left of the real one, so comparing it with the display
    // would fail. The window's home still tells that it fills one.
    webApp.getBounds = () => ({ ...area, x: 1178 })
    memory.projectors = []
    bringToWheel(webApp)
    expect(webApp.getHome().place).toEqual(memory.workArea)
  })

  test('brings a window back to its display, wherever that has been arranged meanwhile', () => {
    const memory = desk()
    memory.projectors = [projector]
    const strip = memory.addWindow('connection', { x: 1300, y: 200, width: 300, height: 87 })
    hideWindow('connection')
    // The strip stood 20 from the projector's left edge, 1300 - 1280, and keeps that distance:
    // -1024 + 20 = -1004.
    memory.projectors = [{ ...projector, bounds: { ...area, x: -1024 }, workArea: { ...area, x: -1024 } }]
    showWindow('connection')
    expect(strip.getBounds()).toMatchObject({ x: -1004, y: 200 })
  })

  test.each([
    ['at the left edge', { x: 0, y: 50 }],
    ['at the top edge', { x: 900, y: 0 }],
    ['on another display', { x: 1500, y: 60 }],
    ['half beyond the edge', { x: -20, y: 300 }],
  ])('leaves a window in its place that stands %s', (_, place) => {
    const wheel = desk().addWindow('wheel', { x: 300, y: 300 })
    // This first round leaves 300, 300 behind as a noted place. The second must return to the new
    // place and not to that one.
    hideWindow('wheel')
    showWindow('wheel')
    wheel.setBounds(place)
    hideWindow('wheel')
    showWindow('wheel')
    expect(wheel.getBounds()).toMatchObject(place)
  })

  // Here hiding is left to the host, so the window's bounds stay the same throughout.
  test('hides the window on a Mac and leaves it in its place', () => {
    const builder = desk('darwin').addWindow('builder', { x: 40, y: 50 })
    hideWindow('builder')
    expect(builder.isVisible()).toBe(false)
    showWindow('builder')
    expect(builder.isVisible()).toBe(true)
    expect(builder.getBounds()).toMatchObject({ x: 40, y: 50 })
  })
})

// A position counts only when both coordinates are other than 0; with x at 0 the window is centred
// as if none had been given.
test.each([
  ['at the given place', { x: 7, y: 8 }, true, { x: 7, y: 8 }],
  ['centred when a coordinate is 0', { x: 0, y: 8 }, true, { x: 240, y: 125 }],
  ['where it was, when not to be centred', undefined, false, { x: 300, y: 300 }],
])('a window that was never shown comes up %s', (_, position, center, place) => {
  const wheel = desk().addWindow('wheel', { x: 300, y: 300, hidden: true })
  showWindow('wheel', undefined, position, center)
  expect(wheel.isVisible()).toBe(true)
  expect(wheel.getBounds()).toMatchObject(place)
})

test('the window shown last is on top, and the one before it when that is parked', () => {
  const memory = desk()
  memory.addWindow('wheel', { alwaysOnTop: true })
  for (const id of ['builder', 'whiteboard']) memory.addWindow(id, { x: 1, y: 1 })
  const onTop = () => ['wheel', 'builder', 'whiteboard'].filter((id) => isWindowOnTop(id))
  // All three are visible, but none has been shown through showWindow, and a window without a
  // stamp can't be on top.
  expect(onTop()).toEqual([])
  for (const id of ['whiteboard', 'builder', 'wheel']) {
    vi.advanceTimersByTime(1)
    showWindow(id)
  }
  // The wheel has the latest stamp, 1003, but floating windows are left out, so the builder with
  // 1002 comes first.
  expect(onTop()).toEqual(['builder'])
  toggleWindow('builder')
  expect(onTop()).toEqual(['whiteboard'])
  // Somebody corrects the computer's clock.
  vi.setSystemTime(0)
  // The clock now says 0, yet the builder gets 1004, one more than the highest stamp of any
  // window. By the clock alone it would stay behind the whiteboard's 1001.
  toggleWindow('builder')
  expect(onTop()).toEqual(['builder'])
})

test('each display has a window on top of its own', () => {
  const memory = desk()
  const { windows } = memory.shell
  memory.projectors = [projector]
  memory.addWindow('builder', memory.workArea)
  memory.addWindow('whiteboard', area)
  for (const id of ['builder', 'whiteboard']) {
    vi.advanceTimersByTime(1)
    showWindow(id)
  }
  // The whiteboard was shown last, but it counts only for the projector, where it stands. Without
  // the filter by display both entries would name it.
  expect(windows.screen.displays().map((display) => findTopWindow(windows, display)?.id)).toEqual([
    'builder',
    'whiteboard',
  ])
})

test('an id without a window is nothing to worry about', () => {
  const memory = desk()
  hideWindow('print')
  showWindow('print')
  expect([isWindowVisible('print'), isWindowOnTop('print')]).toEqual([false, false])
  // showWindow returns before it stamps anything, so no value is left behind for a window that
  // doesn't exist.
  expect(memory.shell.windows.shared.get('print-showTS')).toBeUndefined()
})
