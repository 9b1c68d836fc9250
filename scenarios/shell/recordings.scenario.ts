/*
 * Records the screen, the microphone and a single window through the wheel's capture panel, then
 * plays the files to see that they hold what was recorded. The lights change their colour
 * steadily, so that play can tell a moving picture from a frozen one and the chosen window from
 * its surroundings. Lengths are checked against wall-clock times taken around the presses.
 * recordUntil lets a recording run until the wheel's clock shows a given time, and hasPicture
 * waits until a video element can show a frame.
 */
import { execFileSync } from 'node:child_process'
import { statSync } from 'node:fs'
import { basename } from 'node:path'
import { pathToFileURL } from 'node:url'
import type { Locator, Page } from 'playwright-core'
import { captureScenario, captures, expect, openCapturePanel } from '../support/captureHarness.ts'
import { pressLast, takePicture } from '../support/shellHarness.ts'

/** Another program's window that shows another colour every 300 ms. */
const lights = `<title>Lights</title><body><script>
  const colors = ['#c03020', '#20a040', '#2050c0']
  setInterval(() => (document.body.style.background = colors[Math.floor(Date.now() / 300) % 3]), 50)
</script>`

captureScenario(
  'a teacher records the screen twice, pauses in between, and both recordings play',
  async ({ display, documents, controls, programs, startShell, findPage, openWindow }) => {
    await openWindow(lights)
    const ended = startShell()
    const wheel = await openCapturePanel(await findPage('wheel'))
    await wheel.getByRole('combobox').selectOption('Video')
    await wheel.getByRole('button', { name: 'Screen' }).click()
    await takePicture(display, wheel, 'capture question about sound')
    expect(await wheel.getByRole('button', { name: 'With sound', exact: true }).isEnabled()).toBe(true)
    await wheel.getByRole('button', { name: 'Without sound' }).click()
    const item = (name: string) => wheel.getByRole('menuitem', { name, exact: true })
    // Taken ahead of the press, so untilPause can be longer than the recorded time but not
    // shorter.
    const begun = performance.now()
    await item('Record').click()
    await recordUntil(wheel, '00:00:03')
    await display.takePicture('capture running')
    await item('Pause recording').click()
    await item('Record').waitFor()
    const untilPause = (performance.now() - begun) / 1000
    await display.takePicture('capture half ring')
    await new Promise((resolve) => setTimeout(resolve, 1500))
    // The last two characters are the seconds. Paused at 3.4 s, the clock may show 03; had it run
    // on through the wait of 1.5 s, it would show 04, which is above 3.4.
    expect(Number((await readClock(wheel))?.slice(-2))).toBeLessThanOrEqual(untilPause)
    await item('Record').click()
    await recordUntil(wheel, '00:00:05')
    await item('Stop recording').click()
    const stopped = performance.now()
    await item('Record').click()
    await recordUntil(wheel, '00:00:02')
    await item('Stop recording').click()
    const ending = performance.now()
    await expect.poll(() => controls.notices()).toHaveLength(2)

    // The newest capture comes first, while the notices come in the order in which the recordings
    // ended.
    const [second, first] = captures(documents)
    const notices = (await controls.notices()).map(({ title, message }) => [title, message.split('\n')[0]])
    expect(notices).toEqual([
      ['Recording saved', basename(first!)],
      ['Recording saved', basename(second!)],
    ])
    const [long, short] = await Promise.all([play(wheel, first!), play(wheel, second!)])
    // The clock reached 00:00:05 with the pause left out. If 7.5 s passed from the first press to
    // the stop, the file has to be shorter than 7.5 - 1.4 = 6.1 s, which it wouldn't be with the
    // pause recorded.
    expect(long.duration).toBeGreaterThan(4.9)
    // The pause isn't in it.
    expect(long.duration).toBeLessThan((stopped - begun) / 1000 - 1.4)
    expect(long.played).toBeCloseTo(long.duration, 0)
    expect(short.duration).toBeLessThan((ending - stopped) / 1000 + 0.5)
    // One round of the lights takes 0.9 s, so two seconds of moving picture show all three
    // colours, a frozen one a single colour.
    expect(long.colors.length).toBeGreaterThan(2)
    expect(short.colors.length).toBeGreaterThan(2)

    // Whoever quits while recording keeps what was recorded.
    await item('Record').click()
    await recordUntil(wheel, '00:00:01')
    programs[0]!.kill()
    await ended
    expect(captures(documents)).toHaveLength(3)
    expect(statSync(captures(documents)[0]!).size).toBeGreaterThan(1000)
  },
  // Three recordings take their time, and a busy machine adds to it.
  120_000,
)

captureScenario(
  'a teacher records sound; a full disk ends it with a notice, and what was written plays',
  async ({ documents, controls, programs, startShell, findPage }) => {
    void startShell()
    const wheel = await openCapturePanel(await findPage('wheel'))
    await wheel.getByRole('combobox').selectOption('Sound')
    await wheel.getByRole('button', { name: 'Microphone' }).click()
    const record = wheel.getByRole('menuitem', { name: 'Record', exact: true })
    const begun = performance.now()
    await record.click()
    await record.waitFor({ state: 'detached' })
    // Undefined as long as there is no capture; the comparison then fails and the poll tries
    // again.
    const size = () => captures(documents).map((file) => statSync(file).size)[0]
    await expect.poll(size).toBeGreaterThan(1000)
    // From now on no file of the shell can grow beyond this one, in the middle of the next slice.
    execFileSync('prlimit', [`--pid=${programs[0]!.pid}`, `--fsize=${size()! + 500}`])
    // With 20,000 bytes written, the limit is 20,500: a slice that needs more than 500 bytes can't
    // be written whole.
    const written = size()
    const full = performance.now()
    await expect.poll(() => controls.notices()).toHaveLength(1)
    const [notice] = await controls.notices()
    expect(notice).toMatchObject({ title: 'The recording has stopped' })
    await record.waitFor()
    // Nothing of the slice that failed stays at the end of the file.
    expect(size()).toBe(written)
    const { duration } = await play(wheel, captures(documents)[0]!)
    expect(duration).toBeGreaterThan(3)
    expect(duration).toBeLessThan((full - begun) / 1000 + 0.5)
  },
)

captureScenario(
  'a teacher records one window among others, with the panel that then shows it',
  async ({ documents, display, startShell, findPage, openWindow }) => {
    await openWindow(lights)
    void startShell()
    const wheel = await openCapturePanel(await findPage('wheel'))
    await wheel.getByRole('combobox').selectOption('Video')
    await wheel.getByRole('button', { name: 'Window' }).click()
    await wheel.getByRole('button', { name: 'Without sound' }).click()
    await pressLast((await findPage('snapshotWindow')).getByRole('button', { name: 'Lights' }))
    await wheel.getByRole('menuitem', { name: 'Record', exact: true }).click()
    await recordUntil(wheel, '00:00:02')
    await wheel.getByRole('menuitem', { name: 'Stop recording' }).click()
    await expect.poll(() => captures(documents)).toHaveLength(1)
    await wheel.getByRole('button', { name: 'Close the wheel' }).click()
    await wheel.getByRole('menuitem', { name: 'Screenshot' }).click()
    const recording = wheel.locator('.thumbnail-list .webm button')
    await recording.waitFor()
    await hasPicture(wheel.locator('.thumbnail-list video'))
    await takePicture(display, wheel, 'capture panel with recording')
    await recording.click()
    await hasPicture(wheel.locator('video.capture-preview'))
    await takePicture(display, wheel, 'capture preview of recording')
    // The picture holds the chosen window alone, so each sample is one of the lights' colours; a
    // dark desktop at that spot would be counted as other.
    expect((await play(wheel, captures(documents)[0]!)).colors).not.toContain('other')
  },
)

const readClock = (wheel: Page) => wheel.locator('.wheel-timer').textContent()

/** Looking takes time too, so the clock may have gone on. */
function recordUntil(wheel: Page, time: string): Promise<void> {
  // Texts of the form 00:00:00 sort like the times they show, so the comparison also accepts a
  // clock that is already at 00:00:04 when 00:00:03 is asked for.
  return expect.poll(() => readClock(wheel)).toSatisfy((shown: string) => shown >= time)
}

function hasPicture(video: Locator): Promise<void> {
  // From readyState 2 on, the video has data for its current frame; at 1 it knows just its length
  // and size.
  return expect.poll(() => video.evaluate((element: HTMLVideoElement) => element.readyState)).toBeGreaterThan(1)
}

/** Plays a recording in a page and tells how long it is and which colours it shows within the lights. */
function play(page: Page, file: string): Promise<{ duration: number; played: number; colors: string[] }> {
  return page.evaluate(async (address) => {
    const video = document.createElement('video')
    video.muted = true
    video.preload = 'auto'
    video.src = address
    await new Promise((resolve) => (video.onloadeddata = resolve))
    const { duration } = video
    const canvas = new OffscreenCanvas(1, 1).getContext('2d', { willReadFrequently: true })!
    const colors = new Set<string>()
    const watch = setInterval(() => {
      // Copies the one pixel at (300, 200), so the lights have to cover that spot of the picture.
      canvas.drawImage(video, 300, 200, 1, 1, 0, 0, 1, 1)
      const [red = 0, green = 0, blue = 0] = canvas.getImageData(0, 0, 1, 1).data
      // Lossy video shifts colours, so each is told by its strong channel: #c03020 has red 192,
      // #20a040 has green 160, #2050c0 has blue 192. Red is asked first, so white would count as
      // red.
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
