import { demoAssessmentId } from '#tenant-server/src/resources/assessments/testAssessments.ts'
import { entryNamed } from '#tenant-server/src/resources/assignments/testAssignments.ts'
import { expect, scenario, takePicture } from '../support/harness.ts'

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
    await page.locator(`[title="${tool}"], [aria-label="${tool}"], :text-is("${tool}")`).first().waitFor()
    await takePicture(page, `zoomed ${route.split('/')[0]}`)
    expect(await page.evaluate(() => document.documentElement.scrollWidth <= innerWidth), route).toBe(true)
  }
})
