/*
 * A stubbed `window` stands in for the browser's, as the constructor takes nothing from it but
 * `screen` and `open`.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { PopupWindow } from './PopupWindow.ts'

afterEach(() => vi.unstubAllGlobals())

/**
 * On 1920 by 1080, top is 1080 / 2 - 210 = 330 and left is 1920 / 2 - 375 = 585; a screen smaller
 * than the popup gives 0 for both.
 */
const screens = [
  { screen: { width: 1920, height: 1080 }, place: 'width=750,height=500,top=330,left=585' },
  { screen: { width: 700, height: 480 }, place: 'width=750,height=500,top=0,left=0' },
]

test.each(screens)('opens at $place', ({ screen, place }) => {
  const opened = { closed: false }
  const open = vi.fn(() => opened)
  vi.stubGlobal('window', { screen, open })
  expect(new PopupWindow({ url: 'https://provider.example' }).window).toBe(opened)
  expect(open).toHaveBeenCalledWith('https://provider.example', '_blank', expect.stringMatching(`${place}$`))
})

// The bare `{}` fails too, because `closed` must be exactly `false`.
test.each([null, { closed: true }, {}])('fails when the browser gives %o', (opened) => {
  vi.stubGlobal('window', { screen: screens[0]!.screen, open: () => opened })
  expect(() => new PopupWindow({ specs: {} })).toThrow('Failed to pop up about:blank')
})
