/*
 * Builds bundles and courses in the pack builder and checks the tree of names after each larger
 * change. Both scenarios work through builderOf, which wraps one page, so the second can drive a
 * teacher and a colleague side by side. The steps build on each other: items are added, then
 * ordered or shared, then removed. Reloads and a look at the drive show what was really stored and
 * what belongs to whom.
 */
import type { Page } from 'playwright-core'
import { driveOf } from '../support/drivePage.ts'
import { expect, findBarriers, scenario, takePicture } from '../support/harness.ts'

/**
 * Separates two places where the same names occur: row finds an option in a list or picker, while
 * select clicks inside the tree. The names from nodes come in tree order with the pack itself
 * first, and callers rely on that position.
 */
function builderOf(page: Page) {
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  // Matches the whole name, so Fractions doesn't also find a longer title that begins with it.
  const row = (name: string) => page.getByRole('option').filter({ has: page.getByText(name, { exact: true }) })
  return {
    button,
    row,
    nodes: () => page.locator('.ov-pack-node > bdi').allInnerTexts(),
    select: (name: string) => page.getByRole('tree').getByText(name, { exact: true }).click(),
    async name(name: string) {
      await page.locator('input[name=name]').fill(name)
      await page.locator('.ov-builder-sheet').getByRole('button', { name: 'Save' }).click()
    },
    async add(container: string, entry: string) {
      await button(`Add to ${container}`).click()
      await page.getByRole('menuitem', { name: entry }).click()
    },
  }
}

scenario('a teacher fills a bundle, orders it and takes a member out', async ({ visit, school, tolerate }) => {
  const page = await visit({ as: 'teacher', route: 'drive' })
  const { button, row, nodes, select, name, add } = builderOf(page)
  await driveOf(page).create('Content bundle')
  await name('Revision')
  await add('Revision', 'From My Resources')
  const items = ['Fractions', 'Halves and quarters', 'Nature and numbers']
  // Control adds each row to the selection, where a plain click would replace it.
  for (const item of items) await row(item).click({ modifiers: ['Control'] })
  await button('Select').click()
  // Sorted, because the order in which the three arrive isn't fixed. The line after it notes the
  // actual order, without the bundle itself, for the comparisons that follow.
  await expect.poll(async () => (await nodes()).sort()).toEqual([...items, 'Revision'])
  const [, first = '', ...rest] = await nodes()
  await add('Revision', 'From My Resources')
  await row('Fractions').click()
  await button('Select').click()
  await page.getByText('already exists in the Content Bundle').waitFor()

  await add('Revision', 'Empty Lesson')
  // Saving before a name is given is refused, and the sheet stays open for the name.
  await page.locator('.ov-builder-sheet').getByRole('button', { name: 'Save' }).click()
  await page.getByText('Please complete creating your item').waitFor()
  await name('Warm-up')
  await driveOf(page).details.getByRole('heading', { name: 'Warm-up' }).waitFor()
  // The new lesson stands last, behind three members, at place 3 counted from 0. Two moves take it
  // to 2 and then to 1, right after the first member.
  await button('Move item up').click()
  await button('Move item up').click()
  const place = "SELECT sort_seq AS place FROM drive_entry WHERE name = 'Warm-up'"
  await expect.poll(() => school.db.one(place)).toEqual({ place: 1 })
  await page.reload()
  await expect.poll(nodes).toEqual(['Revision', first, 'Warm-up', ...rest])

  // The failure that the route causes is expected, so it is announced before it happens.
  tolerate(/updateItemsOrder/)
  await page.route('**/updateItemsOrder', (route) => route.fulfill({ status: 500, body: '{}' }))
  await button('Move item down').click()
  await page.getByText('The new order could not be saved').waitFor()
  // Checked after the message has appeared: a move that couldn't be saved is taken back in the
  // tree.
  await expect.poll(nodes).toEqual(['Revision', first, 'Warm-up', ...rest])

  await select('Fractions')
  await driveOf(page).details.getByRole('heading', { name: 'Fractions' }).waitFor()
  await takePicture(page, 'planning/a bundle')
  expect(await findBarriers(page)).toEqual([])
  await button('Delete').click()
  await page.getByRole('alertdialog').getByRole('button', { name: 'Delete' }).click()
  await expect.poll(nodes).not.toContain('Fractions')
  // Taking a lesson out of the bundle must leave the teacher's own one in the drive.
  await page.goto(`${school.url}/orvanta/#!/drive`)
  await row('Fractions').waitFor()
})

scenario("a course gets a unit of its own and a colleague's from the community", async ({ visit, school }) => {
  const colleague = await visit({ as: 'teacher2', route: 'edit-course' })
  const his = builderOf(colleague)
  await his.name('Geometry')
  await his.add('Geometry', 'Create New Unit')
  await colleague.getByRole('heading', { name: 'Unit Properties' }).waitFor()
  await colleague.locator('input[name=name]').fill('Angles')
  // The button still says Unit 1 although the unit has just been named Angles.
  await his.add('Unit 1', 'Empty Lesson')
  await colleague.getByRole('tree').getByText('Empty Lesson').waitFor()
  await colleague.locator('input[name=name]').fill('Right angles')
  // The names were typed without pressing Save; the poll waits until the tree shows them.
  await his.select('Angles')
  await expect.poll(his.nodes).toEqual(['Geometry', 'Angles', 'Right angles'])
  // Shares the course directly in the database by opening it to everyone and putting it on the
  // community shelf, so that the teacher's picker can find it.
  school.db.run(
    `UPDATE drive_entry SET sharing = 'EVERYONE', shelf_id = (SELECT id FROM drive_entry WHERE place = 'user_community' AND id = root_id)
     WHERE name = 'Geometry' AND object_type = 'COURSE'`,
  )

  const page = await visit({ as: 'teacher', route: 'drive' })
  const { button, row, nodes, name, add } = builderOf(page)
  await driveOf(page).create('Course')
  await name('Spring')
  await add('Spring', 'Create New Unit')
  await add('Unit 1', 'From My Resources')
  await row('Fractions').click()
  await button('Select').click()
  await page.getByText('Resources: 1').waitFor()
  await add('Spring', 'From Another Course')
  await page.locator('.ov-search-bar__row').first().locator('[aria-haspopup]').click()
  await page.getByRole('menuitem', { name: 'Community' }).click()
  // Choosing the course leads on to its units, from which one is picked.
  await row('Geometry').click()
  await row('Angles').click()
  await button('Select').click()
  await page.getByText('Units: 2').waitFor()

  // The colleague now deletes the original unit with its lesson. The teacher's course still has
  // both after a reload, so what was added there doesn't depend on the original.
  await his.select('Angles')
  await his.button('Delete').click()
  await colleague.getByText('with everything that was made in it').waitFor()
  await colleague.getByRole('alertdialog').getByRole('button', { name: 'Delete' }).click()
  await colleague.getByText('Units: 0').waitFor()
  await page.reload()
  await expect.poll(nodes).toEqual(['Spring', 'Unit 1', 'Fractions', 'Angles', 'Right angles'])
  await takePicture(page, 'planning/a course')
})
