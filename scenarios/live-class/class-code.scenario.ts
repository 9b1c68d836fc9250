import { coveredBy } from '#main-process/windows/session/clearPlace.ts'
import { expect } from '../support/shellHarness.ts'
import { fingerDrag } from '../support/touch.ts'
import { pressOnWheel, schoolScenario, signInFor } from '../support/whiteboardHarness.ts'

schoolScenario(
  'the class’s code lies over no button of the web application, returns to its corner, and follows a finger',
  async ({ school, openShell, findPage, display }) => {
    const shell = await openShell(school.url)
    const wheel = await findPage('wheel')
    await signInFor(wheel, 'Class')
    await wheel.getByText('Maths 5B').click()
    const strip = await findPage('connections')
    await strip.getByText('MATH5').waitFor()
    const place = () => shell.windows.get('connection')!.getBounds()
    expect(place()).toMatchObject({ x: 980, y: 0 })

    await wheel.getByRole('button', { name: 'Close the wheel' }).click()
    await pressOnWheel(wheel, 'Orvanta')
    const page = await findPage(/\/orvanta\/\?lang/)
    await page.waitForFunction('document.body.classList.contains("loggedin")')
    await page.evaluate(`location.hash = '#!/drive'`)
    await page.getByText('Fractions').first().waitFor()
    const buttons = () =>
      page.getByRole('button').evaluateAll((all) => all.map((button) => button.getBoundingClientRect().toJSON()))
    await expect.poll(async () => coveredBy(place(), await buttons())).toBe(0)
    await display.takePicture('live class code over the drive')

    const lesson = school.db.one<{ id: string }>("SELECT object_id AS id FROM drive_entry WHERE name = 'Fractions'")!
    await page.evaluate(`location.hash = '#!/planner/${lesson.id}'`)
    // They are off until a text is edited.
    await page.getByRole('button', { name: 'Superscript' }).waitFor()
    await expect.poll(async () => coveredBy(place(), await buttons())).toBe(0)
    await display.takePicture('live class code over the builder')

    shell.windows.get('orvanta')!.close()
    await expect.poll(place).toMatchObject({ x: 980, y: 0 })

    await fingerDrag(strip, strip.getByText('MATH5'), { x: 100, y: 200 })
    await expect.poll(() => place().y).toBeGreaterThan(0)
  },
)
