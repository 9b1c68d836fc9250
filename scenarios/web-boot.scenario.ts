/*
 * Visits the page as a visitor, a teacher and a student on three screens, and in all nine cases
 * takes a picture and expects no barriers.
 */
import { expect, findBarriers, scenario, takePicture } from './harness.ts'

scenario('the header', async ({ visit }) => {
  for (const as of [undefined, 'teacher', 'student1'] as const) {
    for (const screen of ['phone', 'tablet', 'laptop'] as const) {
      const page = await visit({ as, screen })
      await page.locator('.ov-masthead').waitFor()
      await takePicture(page, `header ${as ?? 'visitor'} ${screen}`)
      expect(await findBarriers(page)).toEqual([])
    }
  }
})
