/*
 * Plays a graph calculator through from the keypad to a student's tablet. Curves are judged by
 * their SVG paths: `zerosOf` works out from a path where it meets the x axis, while the thumbnail,
 * the presented card and the tablet must show the very same path texts. The story is one long
 * chain, so later steps count on the lines, the view and the number of undo steps that earlier
 * ones left.
 */
import type { Locator, Page } from 'playwright-core'
import { button, menuItem, openBuilder, thumbnail } from '../support/builderPage.ts'
import { expect, findBarriers, scenario, takePicture } from '../support/harness.ts'
import { joinClass } from '../support/learners.ts'
import { presentToClass, sendCard } from '../support/presenting.ts'
import { cardOn, mouseDrag, onCard, storedComponents, storeLesson } from '../support/stagePage.ts'
import { Fingers } from '../support/touch.ts'

const line = (page: Page, number: number) => page.getByRole('textbox', { name: `Line ${number}` })
const pathsIn = (place: Locator) =>
  place.locator('.ov-graph__curve').evaluateAll((all) => all.map((one) => one.getAttribute('d')!))

/**
 * Presses keys by their names. A text spread into characters works where each character is a key;
 * names such as `Enter` are given whole.
 */
async function type(page: Page, ...keys: string[]): Promise<void> {
  for (const key of keys) await button(page.getByRole('group', { name: 'Keypad' }), key).click()
}

/** Where a curve meets the x axis of the starting view: 500 by 600 pixels, counted in tenths. */
async function zerosOf(page: Page, index: number): Promise<number[]> {
  // Each `M` starts a new piece, and pieces are looked at apart, so a jump between two of them
  // isn't taken for a crossing. A unit is 250 tenths wide and the origin lies at 2500, 3000: a
  // path x of 3000 gives (3000 − 2500) / 250 = 2.
  return (await pathsIn(cardOn(page)))[index]!.split('M').flatMap((piece) => {
    const points = [...piece.matchAll(/(\S+) (\S+)/g)].map(([, x, y]) => ({
      x: (Number(x) - 2500) / 250,
      isAbove: Number(y) < 3000,
    }))
    // Reports the first point on the other side of the axis, so a zero is only as exact as the
    // points are dense. The first point has none before it to compare with.
    return points.filter(({ isAbove }, at) => at > 0 && isAbove !== points[at - 1]!.isAbove).map(({ x }) => x)
  })
}

/**
 * One decimal means a difference of less than 0.05.
 */
const about = (...values: number[]) => values.map((value) => expect.closeTo(value, 1))

scenario(
  'a graph that is made with the keypad is the same in its thumbnail, after a reload and for a student',
  async ({ school, visit }) => {
    const page = await visit({ as: 'teacher' })
    const lesson = await storeLesson(page, [])
    const stored = async () => (await storedComponents(page, lesson))[0]?.blob.properties
    await openBuilder(page, lesson)
    await button(page, 'Toolbox').click()
    await takePicture(page, 'tools/the toolbox')
    await menuItem(page, 'Graph Calculator').click()

    await type(page, ...'y=x^2−4')
    expect(await zerosOf(page, 0)).toEqual(about(-2, 2))
    // The text has seven characters, so five steps left put the caret right after `y=`, and the 4
    // lands before the x. The zeros then move from ±2 to ±1.
    await type(page, ...Array(5).fill('Caret left'), '4', 'Enter')
    expect(await line(page, 1).inputValue()).toBe('y=4x^2−4')
    expect(await zerosOf(page, 0)).toEqual(about(-1, 1))
    await type(page, ...'1÷x', 'Enter', 'sin', 'Backspace', 'log', ...'100)', 'Enter')
    // 1÷x changes sides at 0 without meeting the axis, which shows that its path is broken there.
    // The third line, log(100), has a value of 2 and no curve.
    expect(await zerosOf(page, 1)).toEqual([])
    await cardOn(page).getByText('= 2', { exact: true }).waitFor()

    for (const [text, fault] of Object.entries({
      'x.constructor': 'isn’t known',
      'f(y)=y': '“f” isn’t known',
      '2+': 'is missing',
    })) {
      await line(page, 4).fill(text)
      await line(page, 4).press('Enter')
      await page.getByRole('alert').getByText(fault).waitFor()
    }
    expect(await findBarriers(page)).toEqual([])
    await takePicture(page, 'tools/the calculator')

    // A gesture is one step.
    await mouseDrag(page, await onCard(page, 500, 200), await onCard(page, 600, 250))
    // At 25 pixels a unit, 100 to the right and 50 down are 4 and 2 units. The view moves against
    // the hand, so its x falls and its y rises.
    await expect.poll(stored).toMatchObject({ view: { x: expect.closeTo(-4, 0), y: expect.closeTo(2, 0), span: 20 } })
    await button(cardOn(page), 'Zoom In').click()
    await expect.poll(stored).toMatchObject({ view: { span: 10 } })
    // One undo for the zoom and one for the whole drag lead back to the starting view.
    await button(page, 'Undo').click()
    await button(page, 'Undo').click()
    await expect.poll(stored).toMatchObject({ view: { x: 0, y: 0, span: 20 }, lines: { length: 4 } })

    const graph = await pathsIn(cardOn(page))
    expect(graph).toHaveLength(2)
    expect(await pathsIn(thumbnail(page, 1).locator('..'))).toEqual(graph)
    await presentToClass(page, school, lesson)
    await expect.poll(() => pathsIn(cardOn(page))).toEqual(graph)

    const tablet = await visit({ screen: 'tablet', touch: true })
    await joinClass(tablet, school.url, 'MATH5', 'Dana Haddad')
    await sendCard(page)
    await expect.poll(() => pathsIn(cardOn(tablet)), { timeout: 20_000 }).toEqual(graph)
    const fingers = await Fingers.on(tablet)
    await fingers.press(await onCard(tablet, 500, 300), await onCard(tablet, 600, 300))
    // The fingers start 100 pixels apart and end 200 apart, which doubles the scale. `zerosOf`
    // still reckons with the starting view, so the zeros at ±1 read as ±2.
    for (const apart of [75, 100])
      await fingers.move(await onCard(tablet, 550 - apart, 300), await onCard(tablet, 550 + apart, 300))
    await fingers.lift()
    await expect.poll(() => zerosOf(tablet, 0)).toEqual(about(-2, 2))
    await takePicture(tablet, 'tools/a student’s calculator')

    await button(page, 'Remove the calculator').click()
    await page.getByRole('group', { name: 'Keypad' }).waitFor({ state: 'detached' })
  },
)
