/*
 * Writes ink on a card with the mouse, with fingers and through a board's relay, and checks that
 * the same pixels come back wherever the card is shown. Ways are laid down in card pixels; a
 * `Hand` turns them into window points and plays them as input, so one scenario runs unchanged
 * with different devices. A board's hand may write only after `untilTheBoardTouches` has shown
 * that the relay reaches the page.
 */
import { createHash } from 'node:crypto'
import type { Page } from 'playwright-core'
import type { BoardRelay } from '../support/boardRelay.ts'
import { boardStory } from '../support/boardStory.ts'
import { expect, takePicture } from '../support/harness.ts'
import { askSchool, cardOn, onCard, openStage, storedComponents, storeLesson } from '../support/stagePage.ts'
import { Fingers, type Point } from '../support/touch.ts'

type Way = [x: number, y: number][]

/**
 * 16 points, 20 apart: `wave(60, 120)` runs from 60 to 360 across and stays within 50 of 120.
 */
const wave = (left: number, top: number): Way =>
  Array.from({ length: 16 }, (_, step) => [left + step * 20, top + 50 * Math.sin(step / 2)])
/**
 * Both ends are included, so 9 points make 8 equal steps: from 100 to 700 they lie 75 apart.
 */
const line = ([x1, y1]: Way[0], [x2, y2]: Way[0]): Way =>
  Array.from({ length: 9 }, (_, step) => [x1 + ((x2 - x1) * step) / 8, y1 + ((y2 - y1) * step) / 8])

const tool = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
/** The pen's button has the name of the last kind. */
async function takePen(page: Page, kind: string): Promise<void> {
  await page.getByRole('button', { name: /^(Pen|Highlighter): Options$/ }).click()
  await page.locator('.pen-options-dropdown').getByText(kind, { exact: true }).click()
}

const inkOn = (page: Page) => cardOn(page).locator('canvas').first()

/**
 * Two points are enough, since a card is only moved and scaled. If (0, 0) lies at 200 across and
 * (1, 1) at 200.5, an x of 100 becomes 250.
 */
async function inWindow(page: Page, way: Way): Promise<Point[]> {
  const [corner, far] = [await onCard(page, 0, 0), await onCard(page, 1, 1)]
  return way.map(([x, y]) => ({ x: corner.x + x * (far.x - corner.x), y: corner.y + y * (far.y - corner.y) }))
}

/** Something that writes some ways at once. */
type Hand = (...ways: Way[]) => Promise<void>

const mouseOf =
  (page: Page): Hand =>
  async (way) => {
    for (const [step, { x, y }] of (await inWindow(page, way!)).entries()) {
      await page.mouse.move(x, y)
      if (step === 0) await page.mouse.down()
    }
    await page.mouse.up()
  }

const fingersOf =
  (page: Page): Hand =>
  async (...ways) => {
    const fingers = await Fingers.on(page)
    const paths = await Promise.all(ways.map((way) => inWindow(page, way)))
    // The first path sets the number of steps, so ways written together need equally many points.
    for (const step of paths[0]!.keys()) await fingers[step ? 'move' : 'press'](...paths.map((path) => path[step]!))
    await fingers.lift()
  }

const boardOf =
  (page: Page, relay: BoardRelay, kind: 'pen' | 'touch'): Hand =>
  async (...ways) => {
    const paths = await Promise.all(ways.map((way) => inWindow(page, way)))
    const lifts = await page.evaluateHandle(() => {
      const heard = { count: 0 }
      // Touch 0 belongs to the taps of `untilTheBoardTouches` and isn't counted, as one may come
      // late; hands therefore number from 1. The capture phase hears a lift even if the page stops
      // the event further down.
      addEventListener('touchend', ({ changedTouches }) => changedTouches[0]!.identifier > 0 && heard.count++, true)
      return heard
    })
    const send = (step: number, pressed: number) => {
      for (const [id, path] of paths.entries())
        relay.send(id + 1, kind, path.at(step)!.x, path.at(step)!.y, pressed, paths.length)
    }
    for (const step of paths[0]!.keys()) send(step, 1)
    send(-1, 0)
    // What the relay sends arrives in its own time, so the hand returns only when the page has
    // seen each contact lift. Otherwise the next tool could be picked in the middle of a stroke.
    await expect.poll(() => lifts.evaluate(({ count }) => count)).toBe(paths.length)
  }

async function pixelsOf(page: Page): Promise<string> {
  const picture = await inkOn(page).evaluate((canvas: HTMLCanvasElement) => canvas.toDataURL())
  return createHash('sha1').update(picture).digest('hex')
}

/** How opaque the ink is along a way, from 0 to 255. */
function inkAlong(page: Page, way: Way): Promise<number[]> {
  return inkOn(page).evaluate((canvas: HTMLCanvasElement, way) => {
    const { width, height } = canvas
    const copy = new OffscreenCanvas(width, height).getContext('2d')!
    copy.drawImage(canvas, 0, 0)
    const { data } = copy.getImageData(0, 0, width, height)
    // Four bytes to a pixel, opacity last. On a canvas of 1600 by 1200, the point (300, 400) is
    // column 600 of row 800, at 4 * (800 * 1600 + 600) + 3.
    return way.map(([x, y]) => data[4 * (Math.floor((y * height) / 600) * width + Math.floor((x * width) / 800)) + 3]!)
  }, way)
}

for (const input of ['mouse and fingers', "the board's relay"]) {
  boardStory(
    `ink by ${input} is the same when written, shown again, reloaded and seen in a second browser`,
    async ({ visit, relay }) => {
      // Has to come before the other page, as the relay talks to the latest one.
      const other = await visit({ as: 'teacher' })
      const page = await visit({ as: 'teacher', touch: true })
      const lesson = await storeLesson(page, [], [])
      await openStage(other, lesson)
      await openStage(page, lesson)
      const isBoard = input.includes('board')
      if (isBoard) await untilTheBoardTouches(page, relay)
      const [pen, fingers] = isBoard
        ? [boardOf(page, relay, 'pen'), boardOf(page, relay, 'touch')]
        : [mouseOf(page), fingersOf(page)]

      await tool(page, 'Pen').click()
      await pen(wave(60, 120))
      await fingers(line([450, 80], [750, 180]), line([450, 180], [750, 80]))
      await takePen(page, 'Highlighter')
      // One stroke that goes across, jumps back and goes down through itself at (600, 400).
      const marked: Way = [...line([100, 400], [700, 400]), ...line([600, 300], [600, 500])]
      await pen(marked)
      const highlighted = line([150, 400], [600, 400])
      // Half opaque is 128; ink laid twice on the crossing would give about 192.
      await expect
        .poll(() => inkAlong(page, highlighted), { message: 'even, also where it crosses itself' })
        .toEqual(highlighted.map(() => 128))
      await tool(page, 'Eraser').click()
      await pen(line([300, 350], [300, 450]))
      const erased: Way = [
        [290, 400],
        [300, 400],
        [310, 400],
      ]
      await expect.poll(() => inkAlong(page, erased)).toEqual([128, 0, 128])
      const written = await pixelsOf(page)

      await tool(page, 'Card 2').click()
      const stored = async (card: number) => (await storedComponents(page, lesson, card)).map(({ type }) => type).sort()
      // The four scribbles are one wave, two finger lines and the eraser's trace, which is stored
      // as a component too instead of changing the highlight.
      await expect.poll(() => stored(0)).toEqual(['highlight', 'scribble', 'scribble', 'scribble', 'scribble'])
      expect(await stored(1)).toEqual([])
      await tool(page, 'Card 1').click()
      await expect.poll(() => pixelsOf(page)).toBe(written)
      await expect.poll(() => pixelsOf(other)).toBe(written)
      await takePicture(page, `stage/ink by ${input}`)

      await takePen(page, 'Pen')
      const revision = async () =>
        (await askSchool<{ revision: number }>(page, '/lesson/findById', { id: lesson })).revision
      const before = await revision()
      await pen(wave(400, 520))
      await expect.poll(() => pixelsOf(page)).not.toBe(written)
      await page.keyboard.press('Control+z')
      await expect.poll(() => pixelsOf(page)).toBe(written)
      // The stroke and its undoing each raise the revision by one.
      await expect.poll(revision).toBe(before + 2)

      await page.reload()
      await cardOn(page).waitFor()
      await expect.poll(() => pixelsOf(page)).toBe(written)
    },
  )
}

boardStory(
  'ink shows under the pen before it lifts, and a finger at the board drags a shape',
  async ({ visit, relay }) => {
    const page = await visit({ as: 'teacher' })
    const shape = {
      id: 'box',
      type: 'shape',
      blob: { url: 'rect' },
      styles: { left: 50, top: 50, width: 120, height: 90, fill: 'gold' },
    }
    const lesson = await storeLesson(page, [shape])
    await openStage(page, lesson)
    await untilTheBoardTouches(page, relay)
    // The finger starts inside the box and moves by 150 and 80, so 50 and 50 become 200 and 130.
    await boardOf(page, relay, 'touch')(line([100, 100], [250, 180]))
    await expect
      .poll(async () => (await storedComponents(page, lesson))[0]!.styles)
      .toMatchObject({ left: expect.closeTo(200), top: expect.closeTo(130) })

    await takePen(page, 'Highlighter')
    const [from, to] = await inWindow(page, [
      [400, 400],
      [600, 450],
    ])
    await page.mouse.move(from!.x, from!.y)
    await page.mouse.down()
    await page.mouse.move(to!.x, to!.y, { steps: 4 })
    // The button is still down, so the ink is read from the last canvas, not from the first as
    // elsewhere. The tip at (600, 450) lies at three quarters of 800 by 600.
    const atTip = () =>
      cardOn(page)
        .locator('canvas')
        .last()
        .evaluate(
          (wet: HTMLCanvasElement) =>
            wet.getContext('2d')!.getImageData((wet.width * 3) / 4, (wet.height * 3) / 4, 1, 1).data[3],
        )
    await expect.poll(atTip).toBe(128)
  },
)

/** The relay tells the page that came last, and a page comes some time after it has loaded. */
async function untilTheBoardTouches(page: Page, relay: BoardRelay): Promise<void> {
  const touches = await page.evaluateHandle(() => {
    const heard = { any: false }
    addEventListener('touchend', () => Object.assign(heard, { any: true }), true)
    return heard
  })
  // Between the tools, and by a number that no hand has: a tap that comes late changes nothing.
  const [x, y] = [640, 30]
  await expect
    .poll(() => {
      // Press and lift are sent anew on each poll, since a tap sent too early may never be heard.
      if (relay.visitors.length > 0) for (const pressed of [1, 0]) relay.send(0, 'touch', x, y, pressed, 1)
      return touches.evaluate(({ any }) => any)
    })
    .toBe(true)
}
