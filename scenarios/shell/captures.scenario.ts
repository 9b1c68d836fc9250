/*
 * Drives the capture panel of the whole shell on a virtual display and checks the pictures it
 * leaves in the documents folder. One long story takes an area, the screen and a window in turn,
 * then previews, lists and deletes the results. Its steps build on each other: the expected number
 * of files rises from 1 to 3 and falls again, so a step can't be moved or dropped alone. Screen
 * colours tell when a window has really been painted, while the colours in the saved files tell
 * what was captured.
 */
import { readFileSync, rmSync } from 'node:fs'
import { basename } from 'node:path'
import { decodePng } from '#host/main/capture/pictures.ts'
import { captureScenario, captures, expect, openCapturePanel } from '../support/captureHarness.ts'
import type { Display } from '../support/display.ts'
import { findBarriers } from '../support/harness.ts'
import { pressLast, takePicture } from '../support/shellHarness.ts'

/** Another program's window with stripes in three colours, each 100 pixels high. */
const stripes = `<title>Painting</title><body style="margin:0;background:
  linear-gradient(#c03020 100px, #20a040 100px 200px, #2050c0 200px)">`

/**
 * The stripe #c03020 at four fifths of its brightness: 192 × 0.8 = 153.6, which may come out as
 * 0x99 or 0x9a, and 48 × 0.8 = 38.4, which is 0x26. Blue is left open.
 */
const dimmedRed = expect.stringMatching(/^#9[9a]26/)

captureScenario(
  'a teacher captures an area, the screen and a window, and finds and deletes the pictures',
  async ({ display, desktopColor, documents, startShell, findPage, openWindow }) => {
    const painting = await openWindow(stripes)
    // Screen position of the page's own top left corner. The whole difference between outer and
    // inner size is counted as lying left of and above the content.
    const [left, top] = await painting.evaluate(() => [
      screenX + outerWidth - innerWidth,
      screenY + outerHeight - innerHeight,
    ])
    // Waits for both signs that an area capture is over: the stripe has its full colour again, and
    // the spot where the panel stands no longer shows the desktop.
    const untilPanelIsBack = () =>
      expect
        .poll(() => display.colors([left! + 10, top! + 10], [1105, 132]))
        .toEqual(['#c03020', expect.not.stringMatching(desktopColor)])
    // The promise settles when the shell ends, so awaiting it here would block the story.
    void startShell()
    const wheel = await openCapturePanel(await findPage('wheel'))
    await wheel.getByText('No captures yet').waitFor()
    await takePicture(display, wheel, 'capture panel')
    expect(await findBarriers(wheel)).toEqual([])

    await wheel.getByRole('button', { name: 'Area' }).click()
    await findPage('areaWindow')
    // The drag has to wait for the dimming, since finding the page doesn't yet mean that it is
    // painted.
    await expect.poll(() => display.colors([left! + 10, top! + 10])).not.toEqual(['#c03020'])
    await drag(display, [left! + 240, top! + 260], [left! + 40, top! + 50])
    // What is chosen shows its true colours, the rest stays dimmed.
    await expect.poll(() => display.colors([left! + 100, top! + 80])).toEqual(['#c03020'])
    expect(await display.colors([left! + 10, top! + 10])).toEqual([dimmedRed])
    await display.takePicture('capture area')
    display.release()
    await expect.poll(() => captures(documents)).toHaveLength(1)
    const area = await readPicture(captures(documents)[0]!)
    // Both ends of the drag belong to the picture: 240 − 40 + 1 = 201 wide and 260 − 50 + 1 = 211
    // high. It begins 50 pixels down the red stripe, so rows 0 to 49 are red, 50 to 149 green and
    // the rest blue.
    expect([area.width, area.height]).toEqual([201, 211])
    expect([area.at(0, 0), area.at(199, 49), area.at(0, 50), area.at(199, 149), area.at(0, 150)]).toEqual([
      '#c03020',
      '#c03020',
      '#20a040',
      '#20a040',
      '#2050c0',
    ])
    await wheel.locator('.thumbnail-list li').waitFor()

    // A click without a drag gives up.
    await untilPanelIsBack()
    await wheel.getByRole('button', { name: 'Area' }).click()
    await expect.poll(() => display.colors([left! + 10, top! + 10])).toEqual([dimmedRed])
    display.click(400, 400)
    await untilPanelIsBack()

    // So does whoever closes the window.
    await wheel.getByRole('button', { name: 'Area' }).click()
    const closed = await findPage('areaWindow')
    await expect.poll(() => display.colors([left! + 10, top! + 10])).toEqual([dimmedRed])
    await closed.close()
    await untilPanelIsBack()

    // The count of 2 below also proves that neither of the two abandoned areas left a picture
    // behind.
    await wheel.getByRole('button', { name: 'Screen' }).click()
    await expect.poll(() => captures(documents)).toHaveLength(2)
    const [newest] = captures(documents)
    const screen = await readPicture(newest!)
    expect([screen.width, screen.height]).toEqual([1280, 800])
    // Neither the panel nor the wheel is in it.
    expect([screen.at(1105, 300), screen.at(1105, 675), screen.at(100, 100)]).toEqual([
      desktopColor,
      desktopColor,
      '#c03020',
    ])

    await wheel.getByRole('button', { name: 'Window', exact: true }).click()
    const picker = await findPage('snapshotWindow')
    const choice = picker.getByRole('button', { name: 'Painting' })
    await choice.waitFor()
    // A spot near the bottom right corner of the 1280 × 800 screen, which loses the desktop's
    // colour once the picker has been painted that far.
    await expect.poll(() => display.colors([1270, 790])).not.toEqual([desktopColor])
    await takePicture(display, picker, 'capture window')
    await pressLast(choice)
    await expect.poll(() => captures(documents)).toHaveLength(3)
    const window = await readPicture(captures(documents)[0]!)
    expect([window.width, window.height, window.at(0, 0)]).toEqual([500, 400, '#c03020'])

    const tiles = wheel.locator('.thumbnail-list li')
    await expect.poll(() => tiles.count()).toBe(3)
    await takePicture(display, wheel, 'capture panel with pictures')
    await tiles.first().click()
    await wheel.getByRole('heading', { name: 'Preview' }).waitFor()
    await wheel
      .getByText(basename(captures(documents)[0]!))
      .last()
      .waitFor()
    await takePicture(display, wheel, 'capture preview')
    // No lesson is open that could take it.
    expect(await wheel.getByRole('button', { name: 'To lesson' }).isDisabled()).toBe(true)
    await wheel.getByRole('button', { name: 'Delete' }).click()
    // The question has a Delete button of its own, so the search is limited to the dialog.
    await wheel.getByRole('alertdialog').getByRole('button', { name: 'Delete' }).click()
    await expect.poll(() => tiles.count()).toBe(2)
    expect(captures(documents)).toHaveLength(2)
    await wheel.getByRole('button', { name: 'All captures' }).click()
    await wheel.getByRole('button', { name: 'List' }).click()
    const rows = wheel.locator('.thumbnail-list.mod-list li')
    await rows.first().waitFor()
    await takePicture(display, wheel, 'capture filmstrip')

    // A file that somebody else has removed meanwhile.
    await rows.first().click()
    // Index 0 is the newest capture, the same one that the first row stands for. Viewing it must
    // fail with a message, and deleting it must still take its row away.
    rmSync(captures(documents)[0]!)
    await wheel.getByRole('button', { name: 'View' }).click()
    await wheel.getByText('That didn’t work').waitFor()
    await takePicture(display, wheel, 'capture that has gone')
    await wheel.getByRole('button', { name: 'Delete' }).click()
    await wheel.getByRole('alertdialog').getByRole('button', { name: 'Delete' }).click()
    await expect.poll(() => rows.count()).toBe(1)
  },
)

/**
 * Decodes a saved picture and offers its pixels as "#rrggbb". Pixels lie row by row with four
 * bytes each, of which the first three are used: with a width of 201, at(0, 50) starts at byte 50
 * × 201 × 4 = 40200. Keep x below the width, or the colour comes from a later row.
 */
async function readPicture(file: string) {
  const { width, height, pixels } = await decodePng(readFileSync(file))
  const at = (x: number, y: number) => `#${Buffer.from(pixels.subarray((y * width + x) * 4)).toString('hex', 0, 3)}`
  return { width, height, at }
}

/**
 * Leaves the button down, so the caller can look at the selection before it calls release. The
 * stop halfway gives the window a movement with the button pressed before the pointer reaches its
 * goal.
 */
async function drag(display: Display, from: [number, number], to: [number, number]): Promise<void> {
  display.movePointer(...from)
  display.press()
  display.movePointer(Math.round((from[0] + to[0]) / 2), Math.round((from[1] + to[1]) / 2))
  display.movePointer(...to)
}
