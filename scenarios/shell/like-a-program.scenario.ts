/*
 * Checks that the wheel behaves like a program of its own and not like a page in a browser.
 * Separate stories cover the browser's shortcuts, a reload in the middle of a recording, and a
 * screen capture under Wayland. Keys and clicks go through the display where the real path of
 * input matters, and through the page elsewhere.
 */
import { readFileSync } from 'node:fs'
import type { Page } from 'playwright-core'
import { onTestFinished, vi } from 'vitest'
import { decodePng } from '#host/main/capture/pictures.ts'
import { captureScenario, captures, expect, openCapturePanel } from '../support/captureHarness.ts'
import { openPanel, takePicture } from '../support/shellHarness.ts'

const placeOf = (wheel: Page) => wheel.evaluate(() => [screenX, screenY, innerWidth, innerHeight])

captureScenario(
  'the browser’s keys do nothing to the wheel, and a field keeps its own',
  async ({ display, startShell, findPage }) => {
    void startShell()
    const wheel = await findPage('wheel')
    await openPanel(wheel, 'Menu')
    await wheel.getByText('Sign in', { exact: true }).click()
    const field = wheel.locator('input:focus')
    await field.fill('typed')
    // The field's position is measured next, and would be out of date if the wheel were still
    // moving.
    await wheel.locator('.wheel:not(.is-moving)').waitFor({ state: 'attached' })
    const [x = 0, y = 0] = await placeOf(wheel)
    const box = (await field.boundingBox())!
    // Adds the window's place on the screen to the field's place in the page, because the display
    // knows screen positions only.
    display.click(x + box.x + box.width / 2, y + box.y + box.height / 2)
    const zoom = await wheel.evaluate(() => devicePixelRatio)
    display.pressKeys('F5')
    // A reload or a closed window would lose the field, and "+" would change the zoom. Control+A
    // must still select the text: the "w" that follows then replaces "typed", where without a
    // selection it would be added to it.
    for (const key of ['r', 'w', '+', 'a'] as const) display.pressKeys('Control', key)
    display.pressKeys('w')
    await expect.poll(() => field.inputValue()).toBe('w')
    expect(await wheel.evaluate(() => devicePixelRatio)).toBe(zoom)
  },
)

captureScenario(
  'a wheel that loads again gets back its place, its shape and its recording',
  async ({ controls, startShell, findPage }) => {
    void startShell()
    const wheel = await findPage('wheel')
    await wheel.getByRole('button', { name: 'Open the wheel' }).waitFor()
    await expect.poll(() => placeOf(wheel)).toEqual([1093, 630, 90, 90])
    await wheel.getByRole('button', { name: 'Open the wheel' }).click()
    // The wheel grows around its centre: 1093 + 45 and 1013 + 125 are both 1138, and 630 + 45 and
    // 550 + 125 are both 675.
    await expect.poll(() => placeOf(wheel)).toEqual([1013, 550, 250, 250])
    await wheel.reload()
    await expect.poll(() => placeOf(wheel)).toEqual([1093, 630, 90, 90])

    await openCapturePanel(wheel)
    await wheel.getByRole('combobox').selectOption('Video')
    await wheel.getByRole('button', { name: 'Screen' }).click()
    await wheel.getByRole('button', { name: 'Without sound' }).click()
    // Without an exact match, "Record" would also find "Pause recording" and "Stop recording".
    const item = (name: string) => wheel.getByRole('menuitem', { name, exact: true })
    await item('Record').click()
    await item('Pause recording').waitFor()
    await wheel.reload()
    await item('Pause recording').waitFor()
    await item('Stop recording').click()
    await expect.poll(() => controls.notices()).toHaveLength(1)
  },
)

captureScenario(
  'on a Wayland desktop the screen’s picture comes from the recorder’s stream',
  async ({ display, documents, startShell, findPage }) => {
    vi.stubEnv('WAYLAND_DISPLAY', 'none')
    // The environment belongs to the whole test process, so later stories would otherwise run as
    // Wayland too.
    onTestFinished(() => void vi.unstubAllEnvs())
    void startShell()
    const wheel = await openCapturePanel(await findPage('wheel'))
    await takePicture(display, wheel, 'Wayland wheel')
    await wheel.getByRole('button', { name: 'Screen' }).click()
    await expect.poll(() => captures(documents)).toHaveLength(1)
    const { width, height, pixels } = await decodePng(readFileSync(captures(documents)[0]!))
    expect([width, height]).toEqual([1280, 800])
    const desktop = [0x3f, 0x75, 0x7d]
    // First byte of the pixel at column 20 in row 700: (700 × 1280 + 20) × 4 = 3584080. Each
    // channel may be off by up to 7, since a picture from a stream need not match to the last
    // digit.
    const corner = (700 * width + 20) * 4
    for (const [channel, value] of desktop.entries())
      expect(Math.abs(pixels[corner + channel]! - value)).toBeLessThan(8)
  },
)
