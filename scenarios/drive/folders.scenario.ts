/*
 * Follows teachers through the drive: making, moving, renaming and deleting entries, and finding
 * their way back to them. driveOf wraps the page with the locators and actions for tree, list and
 * details, and the crumbs and names it reads are mostly polled, since the page catches up after a
 * click. Much of it concerns the address and the browser's history: reload, Back, Forward and a
 * pasted link have to restore the same folder, selection or search. Within a scenario, steps build
 * on the folder the one before left open.
 */
import { actorFor } from '#tenant-server/src/resources/drive/testDrive.ts'
import { storeLesson } from '#tenant-server/src/resources/lessons/storeLesson.ts'
import { driveOf } from '../support/drivePage.ts'
import { expect, findBarriers, SCREENS, scenario } from '../support/harness.ts'
import { tap } from '../support/touch.ts'
import { entry } from '../support/walkThrough.ts'

scenario('a teacher makes folders, adds a link, drags it away and finds all as it was', async ({ visit }) => {
  const page = await visit({ as: 'teacher2', route: 'home/drive' })
  const drive = driveOf(page)
  // The folder is made inside the one that is open, and is then opened itself, as the crumbs show.
  // So two calls in a row nest: Geometry in My Drive, then Angles in Geometry.
  const addFolder = async (name: string) => {
    await drive.create('Folder')
    await page.getByRole('textbox', { name: 'Folder name' }).fill(name)
    await page.keyboard.press('Enter')
  }
  await drive.folder('My Drive').waitFor()
  await expect.poll(drive.crumbs).toEqual(['My Drive'])
  await addFolder('Geometry')
  await expect.poll(drive.crumbs).toEqual(['My Drive', 'Geometry'])
  await addFolder('Angles')
  await expect.poll(drive.crumbs).toEqual(['My Drive', 'Geometry', 'Angles'])
  // Goes up one level first. Inside Angles a second "Angles" would be no duplicate; in Geometry it
  // clashes with the first.
  await page.getByRole('button', { name: 'Geometry', exact: true }).click()
  await expect.poll(() => page.getByRole('treeitem', { selected: true }).innerText()).toMatch(/^Geometry/)
  await addFolder('Angles')
  await page.getByText('There is already a folder named "Angles" here.').waitFor()

  await drive.create('Web link')
  await page.getByLabel('Name', { exact: true }).fill('Guide')
  await page.getByLabel('Address').fill('javascript:alert(1)')
  await page.getByRole('button', { name: 'Save' }).click()
  await page.getByText('is not a web address').waitFor()
  await page.getByLabel('Address').fill('example.org/http-guide')
  await page.keyboard.press('Enter')
  await drive.details.getByRole('heading', { name: 'Guide' }).waitFor()
  await drive.row('Guide').dragTo(drive.folder('Angles'))
  await expect.poll(drive.names).toEqual(['Angles'])

  // Angles lies in Geometry, so this drop would make a folder its own descendant and has to be
  // refused.
  await drive.folder('Geometry').dragTo(drive.folder('Angles'))
  await page.getByText("A folder can't be put into itself.").waitFor()
  await drive.row('Angles').getByText('Angles').click()
  await drive.select('Guide')
  // After the reload, both the open folder and the selected link must come back without a click.
  await page.reload()
  await drive.details.getByRole('link', { name: 'http://example.org/http-guide' }).waitFor()
  await expect.poll(drive.crumbs).toEqual(['My Drive', 'Geometry', 'Angles'])
  expect(await findBarriers(page)).toEqual([])

  await page.getByRole('button', { name: 'More for Angles' }).click()
  await page.getByRole('menuitem', { name: 'Rename' }).click()
  await page.getByRole('textbox', { name: 'Folder name' }).fill('Lines')
  await page.keyboard.press('Enter')
  await expect.poll(drive.crumbs).toEqual(['My Drive', 'Geometry', 'Lines'])
  // Angles, now Lines, is the folder that is open. Deleting it has to lead to its parent, which is
  // empty because the link went with it.
  await page.getByRole('button', { name: 'More for Lines' }).click()
  await page.getByRole('menuitem', { name: 'Delete' }).click()
  await page.getByRole('alertdialog').getByRole('button', { name: 'Delete' }).click()
  await expect.poll(drive.crumbs).toEqual(['My Drive', 'Geometry'])
  await page.getByText('This folder is empty').waitFor()
})

scenario('whoever comes back to a long folder finds the lesson that was left', async ({ visit, school }) => {
  for (let number = 1; number <= 70; number++) {
    // Each lesson is dated a minute before the one made just before it, so Lesson 70 is the
    // oldest, 70 minutes back, and is looked for at the end of the list.
    const teacher = { ...actorFor(school.db, 'teacher2'), now: school.now() - number * 60_000 }
    storeLesson(teacher, { name: `Lesson ${number}`, cards: [] })
  }
  const page = await visit({ as: 'teacher2', route: 'drive' })
  const drive = driveOf(page)
  const row = drive.row('Lesson 70')
  const rows = page.getByRole('listbox', { name: 'Resources' }).getByRole('option')
  await rows.first().waitFor()
  // A row that isn't in the page yet counts as not visible. Scrolling to the last row there is
  // repeats until Lesson 70 has turned up.
  while (!(await row.isVisible())) await rows.last().scrollIntoViewIfNeeded()
  await drive.select('Lesson 70')
  await page.getByRole('link', { name: 'Classes', exact: true }).click()
  await page.getByRole('heading', { level: 1, name: 'Overview' }).waitFor()
  await page.goBack()
  await drive.details.getByRole('heading', { name: 'Lesson 70' }).waitFor()
  // The box is measured from the top of the window. Being visible wouldn't be enough, as that also
  // holds for a row scrolled out of sight.
  const isInView = ({ y }: { y: number }) => y > 0 && y < SCREENS.laptop.height
  await expect.poll(() => row.boundingBox()).toSatisfy(isInView)
})

scenario('on a phone, tree, list and details are a column each, and moving needs no dragging', async ({ visit }) => {
  const page = await visit({ as: 'teacher', route: 'drive', screen: 'phone', touch: true })
  const drive = driveOf(page)
  const back = page.getByRole('button', { name: 'Back', exact: true })
  await tap(page, drive.row('Science'))
  await expect.poll(drive.crumbs).toEqual(['My Drive', 'Science'])
  await drive.row('Clouds from above').waitFor()
  await tap(page, drive.row('Clouds from above'))
  await drive.details.getByRole('heading', { name: 'Clouds from above' }).waitFor()
  // The list has given way to the details, so a row that was there a moment ago can't be seen.
  expect(await drive.row('Worksheets').isVisible()).toBe(false)
  await drive.act('Move')
  const chooser = page.getByRole('form', { name: /Choose a folder/ })
  await tap(page, chooser.getByRole('option', { name: /Science/ }))
  await chooser.getByRole('option', { name: /Worksheets/ }).waitFor()
  await tap(page, chooser.getByRole('button', { name: 'New folder' }))
  await page.getByRole('textbox', { name: 'Folder name' }).fill('Weather')
  // The name of the new folder isn't confirmed with Enter: this one button has to make Weather
  // inside Science and move the picture into it.
  await tap(page, chooser.getByRole('button', { name: 'Move here' }))
  await page.getByText('Moved to Weather.').waitFor()
  await expect.poll(drive.names).not.toContain('Clouds from above')

  await tap(page, back)
  await tap(page, drive.folder('Weather'))
  await expect.poll(drive.names).toEqual(['Clouds from above'])
  expect(await page.evaluate(() => document.documentElement.scrollWidth)).toBe(390)
})

scenario(
  'a link to an item that is pasted over the open drive shows that item and where it lies',
  async ({ visit, school }) => {
    const page = await visit({ as: 'teacher', route: 'drive' })
    const drive = driveOf(page)
    await drive.row('Science').waitFor()
    const search = page.getByRole('textbox', { name: 'Search' })
    await search.fill('water')
    await search.press('Enter')
    await page.getByText('for "water"').waitFor()
    const { id } = entry(school, 'Planets')
    // Setting the hash keeps the document, as pasting a link over the open app does. The route is
    // handed over as an argument because the function runs in the page and can't see variables
    // from here.
    await page.evaluate((route) => (location.hash = route), `#!/drive/itemId=${id}`)
    await expect.poll(drive.names).toEqual(['Planets'])
    // The item replaces the search, so neither the typed word nor the note about it may remain.
    // Going back then brings the results for "water" again.
    expect([await search.inputValue(), await page.getByText('for "water"').count()]).toEqual(['', 0])
    await page.goBack()
    await drive.row('The water cycle').waitFor()
    await page.goForward()
    await expect.poll(drive.names).toEqual(['Planets'])

    // Its folder is near, and is what remains without it.
    await page.getByRole('navigation', { name: 'Path' }).getByRole('button', { name: 'Games' }).click()
    await drive.row('Capitals').waitFor()
    await page.goBack()
    await expect.poll(drive.names).toEqual(['Planets'])
    await page.getByRole('region', { name: 'Details' }).getByRole('button', { name: 'More options' }).click()
    await page.getByRole('menuitem', { name: 'Delete' }).click()
    await page.getByRole('alertdialog').getByRole('button', { name: 'Delete' }).click()
    // With the linked item deleted, the list falls back to the folder it lay in, where Capitals is
    // its neighbour.
    await drive.row('Capitals').waitFor()
    expect(await drive.names()).not.toContain('Planets')

    await page.evaluate((route) => (location.hash = route), `#!/drive/itemId=${entry(school, 'Capitals').id}`)
    await expect.poll(drive.names).toEqual(['Capitals'])
    // The other way round, a search started while a linked item is shown must not stay limited to
    // that item.
    await search.fill('water')
    await search.press('Enter')
    await drive.row('The water cycle').waitFor()

    const team = school.db.one<{ id: string }>("SELECT id FROM drive_entry WHERE name = 'Mathematics team'")!
    await page.evaluate((route) => (location.hash = route), `#!/drive/itemId=${team.id}`)
    await expect.poll(drive.names).toEqual(['Mathematics team'])
    // The link shows the shared folder as a single entry, and a double click opens it. Its path
    // starts at "Shared folders" instead of "My Drive", and has to survive the reload too.
    await drive.row('Mathematics team').dblclick()
    await drive.row('Grade 5').waitFor()
    await expect.poll(drive.crumbs).toEqual(['Shared folders', 'Mathematics team'])
    await expect.poll(() => page.getByRole('button', { name: 'New', exact: true }).isEnabled()).toBe(true)
    await page.reload()
    await expect.poll(drive.crumbs).toEqual(['Shared folders', 'Mathematics team'])
  },
)

for (const screen of ['phone', 'tablet', 'laptop'] as const)
  scenario(`on a ${screen}, the dots of a row open its whole menu`, async ({ visit }) => {
    const page = await visit({ as: 'teacher', route: 'drive', screen, touch: true })
    const drive = driveOf(page)
    await tap(page, drive.row('Science').locator('.mod-opens').first())
    await tap(page, drive.row('The water cycle').locator('.ov-resource-row__menu'))
    const menu = page.getByRole('menu')
    await menu.getByRole('menuitem', { name: 'Delete' }).waitFor()
    // The menu's scrollHeight is the height of all its entries, and its parent's clientHeight is
    // the room they get. Entries of 320 pixels in a room of 300 would have to be scrolled, and the
    // check below would fail.
    const [entries, shown] = await menu.evaluate(({ scrollHeight, parentElement }) => [
      scrollHeight,
      parentElement!.clientHeight,
    ])
    expect(shown).toBeGreaterThanOrEqual(entries!)
    await tap(page, menu.getByRole('menuitem', { name: 'Move' }))
    await page.getByRole('form', { name: /Choose a folder/ }).waitFor()
  })

scenario(
  'Back leads out of a question, the details, a search and each folder, where Forward leads again, and only then to the page before',
  async ({ visit }) => {
    // Starting at the classes puts a page before the drive into the history, which the last Back
    // has to reach. On top of it come the drive, Science, the details and the question.
    const page = await visit({ as: 'teacher', route: 'class', screen: 'phone', touch: true })
    const drive = driveOf(page)
    const overview = page.getByRole('heading', { level: 1, name: 'Overview' })
    const question = page.getByRole('alertdialog')
    await overview.waitFor()
    await page.evaluate(() => (location.hash = '#!/drive'))
    await tap(page, drive.row('Science'))
    await tap(page, drive.row('The water cycle'))
    await drive.act('Delete')
    await question.waitFor()
    // Back must close the question without deleting: the details of the same item are still there
    // afterwards.
    await page.goBack()
    await question.waitFor({ state: 'detached' })
    expect(await drive.details.isVisible()).toBe(true)
    await page.goBack()
    await drive.row('Worksheets').waitFor()
    await page.goBack()
    await drive.row('Science').waitFor()
    await page.goForward()
    await drive.row('Worksheets').waitFor()
    const search = page.getByRole('textbox', { name: 'Search' })
    // Searching from Science adds a step after it, in place of the details that Forward could have
    // led to. Back and Forward then switch between the folder and the results.
    await search.fill('fraction')
    await search.press('Enter')
    await drive.row('Fractions').waitFor()
    await page.goBack()
    await drive.row('Worksheets').waitFor()
    await page.goForward()
    await drive.row('Fractions').waitFor()
    await page.goBack()
    await drive.row('Worksheets').waitFor()
    // The steps before the reload must still work after it: one Back leads to My Drive, the next
    // out of the drive. A step left over from the question or the search would make the overview
    // come too late.
    await page.reload()
    await drive.row('Worksheets').waitFor()
    await page.goBack()
    await drive.row('Science').waitFor()
    await page.goBack()
    await overview.waitFor()
  },
)
