/*
 * Drives the desktop shell on a real display and checks the pictures, videos and sound it leaves
 * in the captures folder. Another program's window supplies known colours, the wheel's capture
 * panel starts the capture, and the file is then decoded or played and compared with those
 * colours, sizes and times. Colours read off the display also tell when an overlay has come or
 * gone. The helpers at the end are used by all scenarios, and openPanel has to come first, because
 * it leads from the closed wheel to the panel.
 */
import { execFileSync } from 'node:child_process'
import { existsSync, readdirSync, readFileSync, statSync } from 'node:fs'
import { basename, join } from 'node:path'
import { pathToFileURL } from 'node:url'
import type { Page } from 'playwright-core'
import { decodePng } from '#host/main/capture/png.ts'
import type { Display } from './display.ts'
import { openOtherProgram } from './otherProgram.ts'
import { expect, shellScenario } from './shellHarness.ts'

const patience = { timeout: 20_000 }

/** Another program's window with stripes in three colours, each 100 pixels high. */
const stripes = `<title>Painting</title><body style="margin:0;background:
  linear-gradient(#c03020 100px, #20a040 100px 200px, #2050c0 200px)">`

/**
 * The red stripe under the overlay, at about 80 percent of its brightness: c0 is 192, which gives
 * 153.6 and so 99 or 9a, and 30 is 48, which gives 38.4 or 26. The last channel is left open.
 */
const dimmedRed = expect.stringMatching(/^#9[9a]26/)

const captureScenario = shellScenario
  .extend('documents', ({ dataFolder }) => join(dataFolder, 'Documents/OrvantaDesktop'))
  .extend('openWindow', async ({ display }, { onCleanup }) => {
    // Windows opened during a scenario are collected here and closed one after the other when it
    // ends, even if it fails.
    const ends: Array<() => Promise<void>> = []
    onCleanup(async () => {
      for (const end of ends) await end()
    })
    return async (html: string) => {
      const { page, end } = await openOtherProgram(display, html)
      ends.push(end)
      return page
    }
  })

captureScenario(
  'a teacher captures an area, the screen and a window, and finds and deletes the pictures',
  async ({ display, desktopColor, documents, startShell, findPage, openWindow }) => {
    const painting = await openWindow(stripes)
    // The screen position at which the stripes begin. The window's frame is taken to lie wholly to
    // the left and above, so the difference between outer and inner size is added.
    const [left, top] = await painting.evaluate(() => [
      screenX + outerWidth - innerWidth,
      screenY + outerHeight - innerHeight,
    ])
    // Not awaited: the scenario goes on as soon as findPage has the wheel.
    void startShell()
    const wheel = await openPanel(await findPage('wheel'))
    await wheel.getByText('No captures yet').waitFor()
    await takePicture(display, wheel, 'capture panel')

    await wheel.getByRole('button', { name: 'Area' }).click()
    await findPage('areaWindow')
    // The red has to change first, which shows that the overlay is on the screen. A drag begun
    // earlier would land in the painting.
    await expect.poll(() => display.colors([left! + 10, top! + 10]), patience).not.toEqual(['#c03020'])
    // Dragged from the lower right to the upper left, so the area has to come out right in that
    // direction too. The button stays down, which leaves time to look at the overlay before
    // release finishes the capture.
    await drag(display, [left! + 240, top! + 260], [left! + 40, top! + 50])
    // What is chosen shows its true colours, the rest stays dimmed.
    await expect.poll(() => display.colors([left! + 100, top! + 80]), patience).toEqual(['#c03020'])
    expect(await display.colors([left! + 10, top! + 10])).toEqual([dimmedRed])
    await display.takePicture('capture area')
    display.release()
    await expect.poll(() => captures(documents), patience).toHaveLength(1)
    const area = readPicture(captures(documents)[0]!)
    expect([area.width, area.height]).toEqual([200, 210])
    // The area starts 50 pixels down in the red stripe, so red fills rows 0 to 49, green 50 to 149
    // and blue the rest. The points lie right at these borders and at both sides, where a shift by
    // one pixel would show.
    expect([area.at(0, 0), area.at(199, 49), area.at(0, 50), area.at(199, 149), area.at(0, 150)]).toEqual([
      '#c03020',
      '#c03020',
      '#20a040',
      '#20a040',
      '#2050c0',
    ])
    await wheel.locator('.thumbnail-list li').waitFor()

    // A click without a drag gives up.
    await wheel.getByRole('button', { name: 'Area' }).click()
    await expect.poll(() => display.colors([left! + 10, top! + 10]), patience).toEqual([dimmedRed])
    display.click(400, 400)
    await expect.poll(() => display.colors([left! + 10, top! + 10]), patience).toEqual(['#c03020'])

    await wheel.getByRole('button', { name: 'Screen' }).click()
    // Two pictures, not three: the click that gave up has left no file behind.
    await expect.poll(() => captures(documents), patience).toHaveLength(2)
    const [newest] = captures(documents)
    const screen = readPicture(newest!)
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
    // The lower right corner showed the bare desktop until now. Once its colour changes, the
    // picker is drawn across the screen and can be photographed.
    await expect.poll(() => display.colors([1270, 790]), patience).not.toEqual([desktopColor])
    await takePicture(display, picker, 'capture window')
    await choice.click()
    await expect.poll(() => captures(documents), patience).toHaveLength(3)
    const window = readPicture(captures(documents)[0]!)
    // The window's picture has red in its very first pixel, so it begins with the content and not
    // with a frame.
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
    await wheel.getByRole('button', { name: 'Delete' }).click()
    await wheel.getByRole('alertdialog').getByRole('button', { name: 'Delete' }).click()
    await expect.poll(() => tiles.count()).toBe(2)
    // Deleting must remove the file from the folder as well, not just the tile from the panel.
    expect(captures(documents)).toHaveLength(2)
    await wheel.getByRole('button', { name: 'All captures' }).click()
    await wheel.getByRole('button', { name: 'List' }).click()
    await wheel.locator('.thumbnail-list.mod-list').waitFor()
    await takePicture(display, wheel, 'capture filmstrip')
  },
)

/** Another program's window that shows another colour every 300 ms. */
const lights = `<title>Lights</title><body><script>
  const colors = ['#c03020', '#20a040', '#2050c0']
  setInterval(() => (document.body.style.background = colors[Math.floor(Date.now() / 300) % 3]), 50)
</script>`

captureScenario(
  'a teacher records the screen twice, pauses in between, and both recordings play',
  async ({ display, documents, controls, startShell, findPage, openWindow }) => {
    await openWindow(lights)
    void startShell()
    const wheel = await openPanel(await findPage('wheel'))
    await wheel.getByRole('combobox').selectOption('Video')
    await wheel.getByRole('button', { name: 'Screen' }).click()
    await takePicture(display, wheel, 'capture question about sound')
    await wheel.getByRole('button', { name: 'Without sound' }).click()
    const item = (name: string) => wheel.getByRole('menuitem', { name, exact: true })
    await item('Record').click()
    const clock = wheel.locator('.wheel-timer')
    await expect.poll(() => clock.textContent(), patience).toBe('00:00:03')
    await item('Pause recording').click()
    const paused = await clock.textContent()
    await display.takePicture('capture half ring')
    // Longer than a second, so a clock that still ran would show another time afterwards.
    await new Promise((resolve) => setTimeout(resolve, 1500))
    expect(await clock.textContent()).toBe(paused)
    await item('Record').click()
    await expect.poll(() => clock.textContent(), patience).toBe('00:00:05')
    await item('Stop recording').click()
    // A second recording starts right from the ring, without going back to the panel, and its
    // clock begins anew.
    await item('Record').click()
    await expect.poll(() => clock.textContent(), patience).toBe('00:00:02')
    await item('Stop recording').click()
    await expect.poll(() => controls.notices(), patience).toHaveLength(2)

    // captures lists the newest first, so the second recording comes before the first.
    const [second, first] = captures(documents)
    const notices = (await controls.notices()).map(({ title, message }) => [title, message.split('\n')[0]])
    expect(notices).toEqual([
      ['Recording saved', basename(first!)],
      ['Recording saved', basename(second!)],
    ])
    const [long, short] = await Promise.all([play(wheel, first!), play(wheel, second!)])
    console.log(long, short)
    // The clock was stopped at 5 seconds, 3 before the pause and 2 after it; the upper bound
    // leaves room for slow steps. Precision 0 in the next check but one allows half a second
    // between the length and where playing ended.
    expect(long.duration).toBeGreaterThan(4.9)
    expect(long.duration).toBeLessThan(8)
    expect(long.played).toBeCloseTo(long.duration, 0)
    expect(short.duration).toBeLessThan(4)
    // The lights go through three colours in 900 ms, so a recording that really moves shows more
    // than two. A frozen picture would give one.
    expect(long.colors.length).toBeGreaterThan(2)
    expect(short.colors.length).toBeGreaterThan(2)
  },
)

captureScenario(
  'a teacher records sound; a full disk ends it with a notice, and what was written plays',
  async ({ documents, controls, programs, startShell, findPage }) => {
    void startShell()
    const wheel = await openPanel(await findPage('wheel'))
    await wheel.getByRole('combobox').selectOption('Sound')
    await wheel.getByRole('button', { name: 'Microphone' }).click()
    const record = wheel.getByRole('menuitem', { name: 'Record', exact: true })
    await record.click()
    // The Record item disappears once recording is under way.
    await record.waitFor({ state: 'detached' })
    const size = () => captures(documents).map((file) => statSync(file).size)[0]
    await expect.poll(size, patience).toBeGreaterThan(1000)
    // From now on no file of the shell can grow beyond this one, in the middle of the next slice.
    const written = size()!
    // The limit lets 500 more bytes through, so the next slice is cut off partway and the write
    // fails as on a full disk.
    execFileSync('prlimit', [`--pid=${programs[0]!.pid}`, `--fsize=${written + 500}`])
    await expect.poll(() => controls.notices(), patience).toHaveLength(1)
    const [notice] = await controls.notices()
    expect(notice).toMatchObject({ title: 'The recording has stopped' })
    await record.waitFor()
    // The piece of the slice that still fitted must be gone again, leaving the file at the size it
    // had, so that it ends on a whole slice and can be played.
    expect(size()).toBe(written)
    const { duration } = await play(wheel, captures(documents)[0]!)
    expect(duration).toBeGreaterThan(3)
    expect(duration).toBeLessThan(8)
  },
)

/** Plays a recording in a page and tells how long it is and which colours it shows within the lights. */
function play(page: Page, file: string): Promise<{ duration: number; played: number; colors: string[] }> {
  // This function runs inside the page and sees nothing of the surrounding code, so the address is
  // passed in as an argument.
  return page.evaluate(async (address) => {
    const video = document.createElement('video')
    // Browsers may refuse to start a video with sound when nobody has clicked, but they let a
    // muted one play.
    video.muted = true
    video.src = address
    await new Promise((resolve) => (video.onloadedmetadata = resolve))
    const { duration } = video
    const canvas = new OffscreenCanvas(1, 1).getContext('2d', { willReadFrequently: true })!
    const colors = new Set<string>()
    const watch = setInterval(() => {
      // Copies the single pixel at 300, 200 of the video. Looking every 50 ms gives about six
      // samples for each light of 300 ms, so none is missed.
      canvas.drawImage(video, 300, 200, 1, 1, 0, 0, 1, 1)
      const [red = 0, green = 0, blue = 0] = canvas.getImageData(0, 0, 1, 1).data
      // Video compression shifts colours a little, so limits are used instead of exact values. Red
      // c0 is 192 and above 150, green a0 is 160 and above 130, blue c0 is again above 150.
      colors.add(red > 150 ? 'red' : green > 130 ? 'green' : blue > 150 ? 'blue' : 'other')
    }, 50)
    await video.play()
    await new Promise((resolve, reject) => {
      video.onended = resolve
      video.onerror = () => reject(new Error(video.error?.message))
    })
    clearInterval(watch)
    return { duration, played: video.currentTime, colors: [...colors] }
  }, pathToFileURL(file).href)
}

/** What slides or fades has come to rest. */
async function takePicture(display: Display, page: Page, name: string): Promise<void> {
  await page.evaluate(() => {
    // Endless animations are left out, since waiting for them would never finish.
    const ending = document.getAnimations().filter(({ effect }) => effect?.getComputedTiming().endTime !== Infinity)
    return Promise.allSettled(ending.map(({ finished }) => finished))
  })
  await display.takePicture(name)
}

async function openPanel(wheel: Page): Promise<Page> {
  await wheel.getByRole('button', { name: 'Open the wheel' }).click()
  await wheel.getByRole('menuitem', { name: 'Screenshot' }).click()
  await wheel.getByRole('heading', { name: 'Capture', exact: true }).waitFor()
  return wheel
}

/** The files in the captures folder, newest first. */
function captures(folder: string): string[] {
  // The folder may not exist before the first capture, which counts as no captures.
  if (!existsSync(folder)) return []
  return readdirSync(folder)
    .sort()
    .reverse()
    .map((name) => join(folder, name))
}

function readPicture(file: string) {
  const { width, height, pixels } = decodePng(readFileSync(file))
  // A pixel takes four bytes, row after row. In a picture 200 wide, the point 0, 50 starts at (50
  // * 200 + 0) * 4 = 40000. Three bytes are written as hex, which leaves out the fourth, the
  // opacity.
  const at = (x: number, y: number) => `#${Buffer.from(pixels.subarray((y * width + x) * 4)).toString('hex', 0, 3)}`
  return { width, height, at }
}

async function drag(display: Display, from: [number, number], to: [number, number]): Promise<void> {
  display.movePointer(...from)
  // The button is pressed and not let go; the caller has to call release. The stop halfway makes
  // the pointer travel instead of jumping straight to the end.
  display.press()
  display.movePointer(Math.round((from[0] + to[0]) / 2), Math.round((from[1] + to[1]) / 2))
  display.movePointer(...to)
}
