/*
 * Draws along a ruler, a compass, a protractor and a set square, and checks the strokes the school
 * has stored, not just what the screen shows. Ways are planned in the card's own coordinates,
 * mostly with `beside`, and turned into window points right before the mouse or the fingers follow
 * them. `storedInk` then waits for the expected number of strokes, so each story has to know how
 * many the card holds at that moment.
 */
import type { Page } from 'playwright-core'
import { toRad } from '#foundation/utils/geometry.ts'
import type { Component } from '#lesson/model/Component.ts'
import { outlineOf, sweepOf } from '#lesson/stage/ink/strokes.ts'
import { button, menuItem, openBuilder } from '../support/builderPage.ts'
import { expect, findBarriers, scenario, takePicture } from '../support/harness.ts'
import { cardOn, onCard, openStage, openToColleagues, storedComponents, storeLesson } from '../support/stagePage.ts'
import { Fingers, type Point, pointOf, tap } from '../support/touch.ts'

const instrument = (page: Page, name: string) => cardOn(page).getByRole('group', { name })
/**
 * A component without ink, or none at all, gives an empty list, so the expectations fail on the
 * content instead of on a missing property.
 */
const segmentsOf = (ink?: Component) => ink?.blob.__groups?.[0]?.points ?? []

async function insert(page: Page, name: string): Promise<void> {
  await button(page, 'Toolbox').click()
  await menuItem(page, name).click()
  // An instrument of the same name that is already there satisfies this too, so a story with two
  // has to wait for the second itself.
  await instrument(page, name).last().waitFor()
}

/** The card's strokes, once the school has that many. */
async function storedInk(page: Page, lesson: string, count: number): Promise<Component[]> {
  const read = async () => (await storedComponents(page, lesson)).filter(({ type }) => type === 'scribble')
  await expect.poll(read).toHaveLength(count)
  return read()
}

/** A point that lies ahead of a centre in the direction of an angle, and to the right of that. */
function beside(center: Point, degrees: number, ahead: number, right = 0): Point {
  // As y grows downwards, a positive angle turns clockwise and a negative `right` lies to the
  // left. From 400, 300 at 30°, 200 ahead and −40 to the right: x = 400 + 200 · 0.866 + 40 · 0.5 =
  // 593.2, y = 300 + 200 · 0.5 − 40 · 0.866 = 365.4.
  const [cos, sin] = [Math.cos(toRad(degrees)), Math.sin(toRad(degrees))]
  return { x: center.x + ahead * cos - right * sin, y: center.y + ahead * sin + right * cos }
}

const inWindow = (page: Page, way: Point[]) => Promise.all(way.map(({ x, y }) => onCard(page, x, y)))

/** The mouse is still down afterwards. */
async function lead(page: Page, way: Point[]): Promise<void> {
  // The points are worked out before the first move. The button goes down only at the first of
  // them, and the caller lets it go, so that a story can look at what shows during the drag.
  for (const [step, { x, y }] of (await inWindow(page, way)).entries()) {
    await page.mouse.move(x, y)
    if (step === 0) await page.mouse.down()
  }
}

/**
 * The middle of a card of 800 by 600, around which the ruler and the protractor turn here.
 */
const MIDDLE = { x: 400, y: 300 }

scenario(
  'a wobbly stroke along a turned ruler is a straight line, which outlasts the ruler',
  async ({ school, visit }) => {
    const page = await visit({ as: 'teacher' })
    const lesson = await storeLesson(page, [])
    openToColleagues(school, lesson)
    await openBuilder(page, lesson)
    await insert(page, 'Ruler')

    // Takes the ruler 240 from its middle and leads that point round to 30°. The angle is shown
    // only while the drag lasts.
    await lead(
      page,
      [0, 10, 20, 30].map((degrees) => beside(MIDDLE, degrees, 240)),
    )
    await cardOn(page).getByText('30°').waitFor()
    await takePicture(page, 'tools/turning the ruler')
    await page.mouse.up()
    await cardOn(page).getByText('30°').waitFor({ state: 'hidden' })

    // The hand sways up to 14 to either side of a way 42 left of the middle line, while the
    // ruler's edge lies at 40. It goes from −100 to 340, past the ruler's end at 300.
    await lead(
      page,
      Array.from({ length: 12 }, (_, step) => beside(MIDDLE, 30, -100 + 40 * step, -42 + 14 * Math.sin(step))),
    )
    await page.mouse.up()
    const points = segmentsOf((await storedInk(page, lesson, 1))[0]).flatMap(outlineOf)
    const [from, to] = [beside(MIDDLE, 30, -100, -40), beside(MIDDLE, 30, 300, -40)]
    // The distance from the line through `from` at 30°, measured at right angles to it.
    const offLine = ({ x, y }: Point) =>
      Math.abs((x - from.x) * Math.sin(toRad(30)) - (y - from.y) * Math.cos(toRad(30)))
    expect(Math.max(...points.map(offLine))).toBeLessThan(1)
    // The hand went on beyond the ruler's end; the line didn't.
    expect(points.at(-1)).toEqual({ x: expect.closeTo(to.x, 0), y: expect.closeTo(to.y, 0) })

    await insert(page, 'Ruler')
    const [first, second] = [instrument(page, 'Ruler').first(), instrument(page, 'Ruler').nth(1)]
    await second.waitFor()
    await button(first, 'Metric scale').click()
    await first.locator('.mod-metric').waitFor({ state: 'detached' })
    // The first ruler has only its standard scale left. The second keeps both, so the switch
    // belongs to one instrument and not to all rulers.
    expect([
      await first.locator('.mod-standard').count(),
      await second.locator('.ov-instrument__scale').count(),
    ]).toEqual([1, 2])
    await takePicture(page, 'tools/two rulers')

    const colleague = await visit({ as: 'teacher2' })
    await openStage(colleague, lesson)
    await instrument(colleague, 'Ruler').nth(1).waitFor()
    await button(first, 'Remove').click()
    await expect.poll(() => instrument(colleague, 'Ruler').count()).toBe(1)
    await openBuilder(page, lesson)
    // Runs in the browser, where this module's constants don't exist. The canvas may have more
    // pixels than the card has units, so it is first copied at the card's size; then one painted
    // pixel in the 5 by 5 around the point is enough.
    const isInked = (canvas: HTMLCanvasElement, { x, y }: Point) => {
      const copy = new OffscreenCanvas(800, 600).getContext('2d')!
      copy.drawImage(canvas, 0, 0, 800, 600)
      return copy.getImageData(x - 2, y - 2, 5, 5).data.some(Boolean)
    }
    for (const one of [page, colleague])
      await expect
        .poll(() =>
          cardOn(one)
            .locator('canvas')
            .first()
            .evaluate(isInked, beside(MIDDLE, 30, 200, -40)),
        )
        .toBe(true)
  },
)

scenario('fingers draw a circle with the compass and an angle with the protractor', async ({ visit }) => {
  const page = await visit({ as: 'teacher', screen: 'board', touch: true })
  const lesson = await storeLesson(page, [])
  await openBuilder(page, lesson)
  const fingers = await Fingers.on(page)
  async function trace(way: Point[]): Promise<void> {
    // The first point presses and the others move the same finger.
    for (const [step, place] of (await inWindow(page, way)).entries()) await fingers[step ? 'move' : 'press'](place)
    await fingers.lift()
  }

  await insert(page, 'Compass')
  const needle = { x: 325, y: 410 }
  await trace([0, 30, 42].map((wider) => ({ x: 445 + wider, y: 212 })))
  await cardOn(page).getByText('5.08cm').waitFor()
  // 25 points, 15° apart, make one full turn. Most lie at 170 from the needle and only those at
  // 0°, 180° and 360° at 192, yet the radius must stay 192: while drawing, the hand gives the
  // direction alone. At 96 pixels an inch, 192 are the 5.08 cm shown above.
  await trace(Array.from({ length: 25 }, (_, step) => beside(needle, 15 * step, step % 12 ? 170 : 192)))
  const circle = segmentsOf((await storedInk(page, lesson, 1))[0])
  for (const arc of circle) expect(arc).toMatchObject({ radius: 192, center: needle })
  // The sweeps add up to one turn, so the circle is closed and no part of it is drawn twice over.
  expect(circle.reduce((turn, { angles = [] }) => turn + sweepOf(angles), 0)).toBeCloseTo(2 * Math.PI, 2)
  await takePicture(page, 'tools/the compass')
  // Takes the circle away again, so that the angle below is the only stroke to be counted.
  await tap(page, button(page, 'Undo'))
  await storedInk(page, lesson, 0)
  await tap(page, button(instrument(page, 'Compass'), 'Remove'))

  await insert(page, 'Protractor')
  // A finger needn't hit the small drawing of a button.
  const arms = await pointOf(button(cardOn(page), 'Draw the angle’s arms'))
  await tap(page, { x: arms.x, y: arms.y + 19 })
  await cardOn(page).getByRole('button', { name: 'arms', pressed: true }).waitFor()
  await trace([0, -20, -40, -60].map((degrees) => beside(MIDDLE, degrees, 170)))
  const angle = segmentsOf((await storedInk(page, lesson, 1))[0])
  // A precision of −0.6 allows 10^0.6 / 2, just under 2 pixels.
  const near = ({ x, y }: Point) => ({ x: expect.closeTo(x, -0.6), y: expect.closeTo(y, -0.6) })
  // The stroke begins with one arm and ends with the other, both from the middle out to 160
  // although the finger went along at 170. The segments between them are the arc, which sweeps
  // −60°.
  expect([angle[0]?.points, angle.at(-1)?.points]).toEqual(
    [0, -60].map((degrees) => [MIDDLE, near(beside(MIDDLE, degrees, 160))]),
  )
  expect(angle.slice(1, -1).reduce((turn, { angles = [] }) => turn + sweepOf(angles), 0)).toBeCloseTo(toRad(-60), 1)
  await takePicture(page, 'tools/the protractor')
})

scenario('one finger holds the set square while another draws along it', async ({ visit }) => {
  const page = await visit({ as: 'teacher', touch: true })
  const styles = { left: 200, top: 100, width: 300, height: 300 }
  const full = { toolType: 'protractor', properties: { protractorType: 'full' } }
  const lesson = await storeLesson(page, [
    { type: 'tool', blob: { toolType: 'setSquare' }, styles },
    { type: 'tool', blob: full, styles: { left: 460, top: 20, width: 320, height: 320 } },
  ])
  await openBuilder(page, lesson)
  await instrument(page, 'Set Square').waitFor()
  const fingers = await Fingers.on(page)
  const at = (x: number, y: number) => onCard(page, x, y)

  await fingers.press(await at(260, 330))
  await fingers.move(await at(260, 360))
  await fingers.move(await at(260, 380))
  // A touch start lists every finger that is down. The first keeps its place in the list, and with
  // it its identity, and the second joins 4 pixels below the edge, now at 100 + 300 + 50 = 450.
  await fingers.press(await at(260, 380), await at(300, 454))
  // The holding finger wanders 30 pixels too, which must not take the set square along while the
  // other one draws.
  for (const step of [1, 2, 3])
    await fingers.move(await at(260 + 10 * step, 380 - 10 * step), await at(300 + 40 * step, 460))
  await fingers.lift()

  const [line] = await storedInk(page, lesson, 1)
  // The drawing finger went from 300 to 420 at a height of 460; the stroke is 120 wide and lies
  // flat on the edge at 450.
  expect(line?.styles).toMatchObject({ top: expect.closeTo(450, 0), height: 0, width: expect.closeTo(120, 0) })
  await expect
    .poll(async () => (await storedComponents(page, lesson))[0]?.styles)
    .toMatchObject({ left: expect.closeTo(200, 0), top: expect.closeTo(150, 0) })
  expect(await findBarriers(page)).toEqual([])
  await takePicture(page, 'tools/the set square')
})
