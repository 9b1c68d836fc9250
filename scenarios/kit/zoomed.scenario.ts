/*
 * Imitates browser zoom by shrinking the window, since an enlarged page has fewer CSS pixels to
 * lay itself out in. One scenario walks a teacher's pages at half size and looks for a tool on
 * each; the other presents a card to a student and measures its text at growing zoom.
 */
import { demoAssessmentId } from '#tenant-server/src/resources/assessments/testAssessments.ts'
import { entryNamed } from '#tenant-server/src/resources/assignments/testAssignments.ts'
import { expect, scenario, takePicture } from '../support/harness.ts'
import { joinClass } from '../support/learners.ts'
import { presentToClass, sendCard } from '../support/presenting.ts'
import { storeLesson } from '../support/stagePage.ts'

scenario('a computer’s page at twice its size is no smaller device: its tools stay', async ({ visit, school }) => {
  const page = await visit({ as: 'teacher' })
  await page.setViewportSize({ width: 640, height: 400 })
  const tools = {
    '': 'Create Lesson',
    [`assessment-builder/${demoAssessmentId(school.db)}`]: 'Edit question 2',
    [`edit-rubric/${entryNamed(school.db, 'Explaining a calculation').id}`]: 'Insert Row Below',
    reports: 'Run report',
  }
  for (const [route, tool] of Object.entries(tools)) {
    await page.goto(`${school.url}/orvanta/#!/${route}`)
    // A tool may carry its name as a tooltip, a label or plain text, so any of the three will do.
    await page.locator(`[title="${tool}"], [aria-label="${tool}"], :text-is("${tool}")`).first().waitFor()
    await takePicture(page, `zoomed ${route.split('/')[0]}`)
    // Nothing may stick out sideways. The route is passed along so that a failure names its page.
    expect(await page.evaluate(() => document.documentElement.scrollWidth <= innerWidth), route).toBe(true)
  }
})

scenario('a student who enlarges the page sees a larger card, too', async ({ visit, school }) => {
  const board = await visit({ as: 'teacher' })
  const blob = { content: '<h1>Which is one half?</h1>' }
  const text = { type: 'text', blob, styles: { left: 40, top: 40, width: 700, height: 90 } }
  await presentToClass(board, school, await storeLesson(board, [text]))
  const student = await visit({ as: 'student1' })
  await joinClass(student, school.url, 'MATH5')
  await sendCard(board)
  let last = 0
  for (const zoom of [1, 2, 3]) {
    await student.setViewportSize({ width: Math.round(1280 / zoom), height: Math.round(680 / zoom) })
    // The box is in CSS pixels, which zoom makes larger on the screen: 30 of them at zoom 2 count
    // as 60. Each step must beat the one before.
    const height = async () => zoom * (await student.getByText('Which is one half?').boundingBox())!.height
    await expect.poll(height).toBeGreaterThan(last)
    last = await height()
  }
})
