/*
 * Runs the real shell in this process on a display of its own and times how soon one point of the
 * screen turns white. One side presses Pen on the open wheel, the other shows a captured picture
 * under a white strip in a plain window. After each showing the side is hidden again until the
 * desktop's colour is back, so both start from the same screen.
 */
import { mkdtempSync } from 'node:fs'
import { rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as pause } from 'node:timers/promises'
import type { Messages, WindowEvents } from '#common/shell/messages.ts'
import { WheelWindow } from '#common/shell/wheel/WheelWindow.ts'
import { createHost } from '#host/main/index.ts'
import { readSettings } from '#main-process/settings.ts'
import type { Shell } from '#main-process/shell.ts'
import { start } from '#main-process/start.ts'
import { openDisplay } from '../scenarios/support/display.ts'
import { loaded } from '../scenarios/support/loaded.ts'
import { acceptAgreement } from '../scripts/accept-agreement.mjs'
import { buildFolder } from '../scripts/folders.mjs'
import { inTurns, median, report } from './support/compare.ts'

/**
 * From the press on the wheel's Pen until the whiteboard's bar is on the screen, beside a capture without the wheel
 * that a window with nothing else in it shows.
 */

const ROUNDS = 7
const DESKTOP = '#3f757d'
/**
 * The whiteboard's bar and the bare page's strip, which begins 700 pixels down, must both cover
 * this point, or a side would never count as shown.
 */
const BAR: [number, number] = [500, 722]
/** As long as the shell lets the screen be drawn anew without the wheel. */
const REDRAW = 300

const dataFolder = mkdtempSync(join(tmpdir(), 'pen-start-'))
acceptAgreement(dataFolder)
const display = await openDisplay()
display.paint(DESKTOP)
// Has to be set before the host is made, so that what it starts draws on this display.
process.env.DISPLAY = display.name
const shell: Shell = createHost<Messages, WindowEvents>({ appFolder: buildFolder, dataFolder, version: '3.0.0' })
const { windows } = shell

try {
  await start(shell, readSettings({ ORVANTA_DATA: dataFolder }))
  await until(async () => windows.get('whiteboard')?.page.evaluate('!!document.querySelector(".ov-tools-bar")'))
  const bare = await windows.open('bare', 'data:text/html,<body style="margin:0">', {
    ...windows.screen.primary().workArea,
    kind: 'online',
    hidden: true,
  })
  await loaded(bare.page)
  const inWheel = (script: string) => windows.get('wheel')!.page.evaluate(script)
  await inWheel(`document.querySelector('[aria-label="Open the wheel"]').click()`)
  await pause(1500)
  // Serves for showing and for hiding, as a second press takes the bar away again.
  const pressPen = () =>
    inWheel(
      `document.querySelector('[role=menuitem][aria-label=Pen]').dispatchEvent(new MouseEvent('click', { bubbles: true }))`,
    )

  async function showBare(): Promise<void> {
    WheelWindow.hide(windows)
    await pause(REDRAW)
    const picture = await shell.capture.frame('screen')
    WheelWindow.show(windows)
    bare.show()
    await bare.page.evaluate(`new Promise((onload) => document.body.append(Object.assign(new Image(), { onload, src: '${picture}' })))
      .then(() => document.body.insertAdjacentHTML('beforeend', '<p style="position:fixed;inset:700px 0 0;background:white">'))`)
  }
  async function hideBare(): Promise<void> {
    // Otherwise the pictures and strips of earlier rounds would pile up in the page.
    await bare.page.evaluate('document.body.replaceChildren()')
    await pause(100)
    bare.hide()
  }
  const times = await inTurns(ROUNDS, { ours: () => time(pressPen, pressPen), bare: () => time(showBare, hideBare) })
  report('Pen', { ours: median(times.ours), bare: median(times.bare) }, 1.7)
} finally {
  // The shell has to have ended before its display and its data folder are taken away.
  shell.app.quit()
  await shell.app.ended
  await display.end()
  await rm(dataFolder, { recursive: true, force: true, maxRetries: 10 })
}

async function time(show: () => Promise<unknown>, hide: () => Promise<unknown>): Promise<number> {
  const isShown = (color: string) => async () => (await display.colors(BAR))[0] === color
  const begin = performance.now()
  // Not awaited, because the colour on the screen ends the timing, not the end of the call.
  // Looking begins after REDRAW, so no result is below 300 ms.
  void show()
  await pause(REDRAW)
  await until(isShown('#ffffff'))
  const taken = performance.now() - begin
  await pause(400)
  await hide()
  await until(isShown(DESKTOP))
  await pause(400)
  return taken
}

async function until(isDone: () => Promise<unknown>): Promise<void> {
  const end = performance.now() + 20_000
  // A look that fails counts as not yet, as when a page isn't ready. After 20 seconds it throws.
  while (!(await isDone().catch(() => false))) {
    if (performance.now() > end) throw new Error(`It never came to ${isDone}`)
    await pause(5)
  }
}
