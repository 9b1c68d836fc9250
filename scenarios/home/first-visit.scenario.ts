/*
 * Checks that the school's bare address leads a visitor's phone to the web application, without
 * barriers on its page.
 */
import { expect, findBarriers, scenario, takePicture } from '../support/harness.ts'

scenario('a visitor reaches the web application at the school’s address', async ({ visit, school }) => {
  const page = await visit({ screen: 'phone' })
  await page.goto(school.url)
  expect(page.url()).toBe(`${school.url}/orvanta/`)
  expect(await findBarriers(page)).toEqual([])
  await takePicture(page, 'first visit')
})
