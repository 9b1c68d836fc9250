/*
 * Follows the small window with the class code while the web application runs beneath it, and
 * checks that it covers no button there. The wheel signs in and opens the class, which brings up
 * the strip; the application's pages are then visited one by one, and the strip's bounds are
 * compared with the places of their buttons. Layout settles late, so the comparisons are polled.
 */
import type { Page } from 'playwright-core'
import type { Rect } from '#host/types.ts'
import { isOffScreen } from '#host/windowRules.ts'
import { expect } from '../support/shellHarness.ts'
import { fingerDrag } from '../support/touch.ts'
import { pressOnWheel, schoolScenario, signInFor } from '../support/whiteboardHarness.ts'

/** The buttons of the page that lie beneath the strip. */
async function findCovered(page: Page, strip: Rect): Promise<string[]> {
  // Places are measured in the page's viewport and compared directly with the strip's window
  // bounds, so both must share origin and scale.
  const buttons = await page.locator('header :is(a, button), .ov-tools-bar button').evaluateAll((all) =>
    all.map((one) => ({
      name: one.getAttribute('aria-label') ?? one.textContent ?? '',
      place: one.getBoundingClientRect().toJSON() as Rect,
    })),
  )
  // The strip is passed as if it were the screen: a button outside it is uncovered. Buttons of
  // zero width are not displayed and are dropped.
  return buttons.filter(({ place }) => place.width > 0 && !isOffScreen(place, strip)).map(({ name }) => name)
}

schoolScenario(
  'the web application leaves room for the class’s code, which gives way to the wheel and follows a finger',
  async ({ school, openShell, findPage, display }) => {
    const shell = await openShell(school.url)
    const wheel = await findPage('wheel')
    await signInFor(wheel, 'Class')
    await wheel.getByText('Maths 5B').click()
    const strip = await findPage('connections')
    await strip.getByText('MATH5').waitFor()
    // Reads the bounds afresh at each call, so a poll sees the window move.
    const place = () => shell.windows.get('connection')!.getBounds()
    expect(place()).toMatchObject({ x: 980, y: 0 })

    await wheel.getByRole('button', { name: 'Close the wheel' }).click()
    await pressOnWheel(wheel, 'Orvanta')
    const page = await findPage(/\/orvanta\/\?lang/)
    await page.locator('body.loggedin').waitFor()
    await page.evaluate(`location.hash = '#!/drive'`)
    await page.getByText('Fractions').first().waitFor()
    await expect.poll(() => findCovered(page, place())).toEqual([])
    await display.takePicture('live class code over the drive')

    const lesson = school.db.one<{ id: string }>("SELECT object_id AS id FROM drive_entry WHERE name = 'Fractions'")!
    await page.evaluate(`location.hash = '#!/planner/${lesson.id}'`)
    await page.getByRole('button', { name: 'Exit' }).waitFor()
    await expect.poll(() => findCovered(page, place())).toEqual([])
    await display.takePicture('live class code over the builder')
    await strip.getByRole('button', { name: 'Move to the left corner' }).click()
    await expect.poll(place).toMatchObject({ x: 0, y: 0 })
    await expect.poll(() => findCovered(page, place())).toEqual([])

    // The strip sits at the top after its move to the left corner, so a y above 0 can come only
    // from the drag.
    await fingerDrag(strip, strip.getByText('MATH5'), { x: 100, y: 200 })
    await expect.poll(() => place().y).toBeGreaterThan(0)
    await expect.poll(() => page.evaluate('document.documentElement.dataset.strip')).toBeUndefined()
  },
)
