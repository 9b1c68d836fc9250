/*
 * Teachers organise, copy and share lessons in the drive, partly in two sessions at once, and each
 * scenario compares what the page shows with what the server allows. Material is prepared by
 * requests sent as the page's user, which is quicker than clicking and gives back the ids needed
 * later. The steps under test go through the page itself. Since such requests bypass the page, the
 * drive is opened, or another folder entered, after them, so that its list includes what they
 * made.
 */
import type { Page } from 'playwright-core'
import { driveOf } from '../support/drivePage.ts'
import { expect, scenario } from '../support/harness.ts'

/** Asks the school as the page's user. */
async function ask(page: Page, path: string, data: object) {
  // The page's request context shares its cookies, so the answer depends on who is signed in
  // there. A refusal comes back as a status instead of an exception, which lets callers check for
  // 403; a body that isn't JSON does throw.
  const answer = await page.request.post(new URL(`/fundara${path}`, page.url()).href, { data })
  return { status: answer.status(), data: (await answer.json()).data }
}

/**
 * Takes the first hit of a search through the whole drive, or undefined if there is none, so the
 * words have to single out one entry.
 */
const findRow = async (page: Page, searchString: string) =>
  (await ask(page, '/drive/list', { searchString, filter: { allDrive: true } })).data[0]

/** A copy of the demo's lesson, under a name of its own. */
async function addLesson(page: Page, name: string, more: object = {}, categoryId?: string) {
  // Without a categoryId the field is undefined and drops out of the JSON, so the request names no
  // folder. The copy's id is taken from the first entry of the answer.
  const [{ id }] = (
    await ask(page, '/drive/copy', { idList: [(await findRow(page, 'fractions equal')).id], categoryId })
  ).data
  // The extra properties are spread last so that they win over the empty defaults: { tags: 'term
  // two' } replaces the empty tags.
  await ask(page, '/drive/updateMetaData', { idList: [id], name, description: '', tags: '', ...more })
  return id
}

/**
 * Searches the details as one text and collects each resource address up to its closing quote.
 * Without a match the result is null despite the type, and taking it apart would throw.
 */
const picturesOf = async (page: Page, categoryObjectId: string) =>
  JSON.stringify((await ask(page, '/drive/item/details', { categoryObjectId })).data).match(
    /\/fundara\/resource\/[^"]+/g,
  )!

scenario('two lessons get a tag together, keep all else, and are found by it', async ({ visit }) => {
  const page = await visit({ as: 'teacher' })
  const drive = driveOf(page)
  const grades: { id: string; name: string }[] = (await ask(page, '/educationLevel/findAllEducationLevels', {})).data
  const gradeOf = (grade: string) => grades.filter(({ name }) => name === grade)
  // The slice keeps a list, as the property expects, with at most one standard in it.
  const learningStandardItems = (
    await ask(page, '/tenantstandard/jurisdiction/standard/item/search', { searchString: 'MATH.5.1' })
  ).data.slice(0, 1)
  for (const name of ['Halves', 'Thirds']) {
    await addLesson(page, name, { notes: 'Bring apples', gradeLevels: gradeOf('5'), learningStandardItems })
  }
  // This lesson has the tag already but another grade. It must stay out of the later search for
  // grade 5 and the tag, which shows that both conditions count.
  await addLesson(page, 'Tenths', { tags: 'term two', gradeLevels: gradeOf('6') })
  await page.getByRole('link', { name: 'Drive', exact: true }).click()
  await drive.select('Halves')
  await drive.row('Thirds').getByTitle('Select Thirds').click()
  await drive.details.getByRole('heading', { name: '2 selected items' }).waitFor()
  const properties = drive.details.getByRole('button', { name: 'Properties' })
  await properties.click()
  // Cancelling has to leave both lessons as they are and still selected, because the properties
  // are opened again right away for the same two.
  await page.getByRole('button', { name: 'Cancel' }).click()
  expect(await drive.names()).toEqual(expect.arrayContaining(['Halves', 'Thirds']))
  await properties.click()
  await page.getByRole('form').getByLabel('Tags').fill('term two,')
  await page.getByRole('button', { name: 'Save' }).click()
  await page.getByText('The properties were saved.').waitFor()

  await page.getByRole('button', { name: 'Filter' }).click()
  const filter = page.getByRole('form', { name: 'Advanced search' })
  await filter.getByRole('combobox', { name: 'Grade Level' }).fill('5')
  await page.getByRole('option', { name: '5', exact: true }).click()
  // The tag is searched in other capitals and with a trailing comma, as it was entered, and has to
  // be found all the same.
  await filter.getByLabel('Tags').fill('Term Two,')
  await filter.getByRole('button', { name: 'Search', exact: true }).last().click()
  await page.getByText('2 results').waitFor()
  // Sorted first, since the comparison is strict about order and the order of the hits doesn't
  // matter here.
  await expect.poll(async () => (await drive.names()).sort()).toEqual(['Halves', 'Thirds'])
  await drive.select('Thirds')
  // With the s flag a dot crosses line breaks, so one pattern finds standard, notes and tag in
  // this order. The first two were set before the joint edit, so they show that saving a tag for
  // two lessons kept the rest.
  await expect.poll(() => drive.details.innerText()).toMatch(/MATH\.5\.1.*Bring apples.*term two/s)
  await page.getByRole('button', { name: 'Clear search' }).click()
  await expect.poll(drive.crumbs).toEqual(['My Drive'])

  // Quotes, percent sign and slash have special meanings in addresses and searches. They have to
  // be taken as plain characters, and the same search has to be there after a reload.
  await page.getByPlaceholder('Search in My Drive').fill('"Halves" 50%/')
  await page.keyboard.press('Enter')
  await page.getByText('0 results').waitFor()
  await page.reload()
  // The message puts quotes of its own around the search, hence the doubled ones at the start.
  await page.getByText('0 results for ""Halves" 50%/"').waitFor()
  await page.getByPlaceholder('Search in My Drive').fill('halves')
  await page.keyboard.press('Enter')
  await drive.select('Halves')
  await drive.details.getByRole('button', { name: 'Edit lesson' }).click()
  await page.getByRole('navigation', { name: 'Cards' }).waitFor()
  await page.goBack()
  // Going back from the builder has to return to the search with its hits, not to the folder
  // behind it.
  await page.getByText('2 results for "halves"').waitFor()
  await page.getByRole('button', { name: 'Clear search' }).last().click()
  await expect.poll(drive.crumbs).toEqual(['My Drive'])
})

scenario('a copy beside its lesson shows its cards, and one in a folder counts there', async ({ visit, school }) => {
  const page = await visit({ as: 'teacher' })
  const drive = driveOf(page)
  const { id } = (await ask(page, '/drive/createFolder', { name: 'Copies' })).data
  // Eighths goes into the folder and Ninths stays at the top of My Drive, so one copy is made
  // beside its lesson and the other away from it.
  await addLesson(page, 'Eighths', {}, id)
  await addLesson(page, 'Ninths')
  await page.goto(`${school.url}/orvanta/#!/drive/folderId=${id}`)
  const chooser = page.getByRole('form', { name: /Choose a folder/ })
  // Returns once the choice is confirmed, without waiting for the copy; callers wait for its row
  // or for the folder's new count.
  const copy = async (name: string) => {
    await drive.select(name)
    await drive.act('Make a copy')
    await chooser.getByRole('option', { name: /Copies/ }).click()
    await chooser.getByRole('button', { name: 'Add here' }).click()
  }
  await copy('Eighths')
  await drive.select('Eighths (2)')
  await drive.details.getByText(/^Card 1 of/).waitFor()
  await drive.folder('My Drive').click()
  // Eighths and its copy make 2. The copy of Ninths makes 3, and Ninths itself, moved there later,
  // makes 4.
  await drive.row('Copies').getByText('2 items').waitFor()
  await copy('Ninths')
  await drive.row('Copies').getByText('3 items').waitFor()

  // Whoever doesn't wait for the answer sees what came of it, too.
  await page.route(/\/drive\/(copy|move)$/, async (route) => {
    await page.keyboard.press('Escape')
    // The request goes on only when the chooser has gone, so nothing in it can be what brings the
    // result onto the page.
    await chooser.waitFor({ state: 'detached' })
    await route.continue()
  })
  // Ninths is still selected from the copy before. No folder is picked this time, so the new copy
  // lands beside it as Ninths (2).
  await drive.act('Make a copy')
  await page.getByRole('button', { name: 'Add here' }).click()
  await drive.row('Ninths (2)').waitFor()
  // The new copy hasn't taken over the selection, so it is the original that moves and whose row
  // has to disappear.
  await drive.act('Move')
  await chooser.getByRole('option', { name: /Copies/ }).click()
  await page.getByRole('button', { name: 'Move here' }).click()
  await drive.row('Ninths').waitFor({ state: 'detached' })
  await drive.row('Copies').getByText('4 items').waitFor()

  // Takes the first handler off, so that the next copy is held back by the new one alone.
  await page.unrouteAll()
  await page.route('**/drive/copy', async (route) => {
    await page.keyboard.press('Escape')
    await page.getByRole('link', { name: 'Classes' }).click()
    await page.getByText('Maths 5B').first().waitFor()
    await page.getByRole('link', { name: 'Drive' }).click()
    // The list has to be loaded again before the copy is let through. Otherwise it might contain
    // the copy from the start, and nothing would show that a late result still reaches it.
    await drive.row('Ninths (2)').waitFor()
    await route.continue()
  })
  await drive.select('Ninths (2)')
  await drive.act('Make a copy')
  await page.getByRole('button', { name: 'Add here' }).click()
  // A copy of a copy gets a further (2) after the whole name instead of counting up to (3).
  await drive.row('Ninths (2) (2)').waitFor()
})

scenario('a colleague joins a shared folder, edits there after the question, and is taken out', async ({ visit }) => {
  const page = await visit({ as: 'teacher', route: 'drive' })
  const drive = driveOf(page)
  await drive.folder('Shared folders').click()
  await drive.create('Shared folder')
  await page.getByRole('textbox', { name: 'Folder name' }).fill('Year team')
  await page.keyboard.press('Enter')
  await page.getByRole('combobox', { name: 'Colleagues' }).fill('mor')
  await page.getByRole('option', { name: 'Ravi Moreau' }).click()
  await page.keyboard.press('Tab')
  await page.getByRole('button', { name: 'Save' }).click()
  await expect.poll(drive.crumbs).toEqual(['Shared folders', 'Year team'])
  // The folder was made through the page, which doesn't give out its id, so it is looked up by
  // name in the list of shared folders.
  const folders: { id: string; name: string }[] = (await ask(page, '/drive/list', { sourceType: 'shared_category' }))
    .data
  const folderId = folders.find(({ name }) => name === 'Year team')!.id
  const lessonId = await addLesson(page, 'Quarters', {}, folderId)
  await addLesson(page, 'Fifths')
  await drive.folder('My Drive').click()
  // Dropping a lesson on a shared folder would open it to others, so the page asks first. After
  // Cancel the lesson has to be in My Drive still.
  await drive.row('Fifths').dragTo(drive.folder('Year team'))
  await page.getByRole('alertdialog').getByText('Everybody in Year team will be able to open').waitFor()
  await page.getByRole('alertdialog').getByRole('button', { name: 'Cancel' }).click()
  await drive.row('Fifths').waitFor()
  await drive.folder('Shared folders').click()
  await drive.select('Year team')
  // Ravi Moreau is the one; the teacher who made the folder isn't counted.
  await drive.details.getByText('Colleagues with access: 1').waitFor()

  const other = await visit({ as: 'teacher2', route: `drive/folderId=${folderId}` })
  const theirs = driveOf(other)
  await theirs.select('Quarters')
  await theirs.act('Properties')
  // Quarters was put there by someone else, so changing it in the shared folder brings up a
  // question before the form.
  await other.getByRole('alertdialog').getByRole('button', { name: 'Continue' }).click()
  await other.getByLabel('Name', { exact: true }).fill('Four quarters')
  await other.getByRole('button', { name: 'Save' }).click()
  await theirs.details.getByRole('heading', { name: 'Four quarters' }).waitFor()
  // The whole list is compared, so the old name must be gone: the lesson was renamed in place and
  // not copied.
  await expect.poll(theirs.names).toEqual(['Four quarters'])

  // Year team is still selected on the first teacher's page, so this opens its members. Clicking
  // the colleague there takes him off the list, and Save needs a second consent.
  await drive.act('Members')
  await page.getByRole('button', { name: /Ravi Moreau/ }).click()
  await page.getByRole('button', { name: 'Save' }).click()
  await page.getByRole('alertdialog').getByText('goes back to their own drive').waitFor()
  await page.getByRole('alertdialog').getByRole('button', { name: 'Save' }).click()
  await drive.details.getByText('Colleagues with access: 0').waitFor()
  // The colleague's page wasn't reloaded and still has the row. It learns of the lost access only
  // when it asks for the lesson, and then again for the folder.
  await theirs.row('Four quarters').click()
  await theirs.details.getByText('no longer shared with you').waitFor()
  await theirs.folder('Year team').click()
  await other.getByRole('alert').getByText('no longer shared with you').waitFor()
  // Asked without the page in between, to show that the server itself refuses and the page doesn't
  // merely hide the lesson.
  expect((await ask(other, '/drive/item/details', { categoryObjectId: lessonId })).status).toBe(403)
})

scenario('a protected lesson of the community is liked and copied, but never changed', async ({ visit }) => {
  const page = await visit({ as: 'teacher' })
  const drive = driveOf(page)
  await addLesson(page, 'Eighths')
  await page.getByRole('link', { name: 'Drive', exact: true }).click()
  await drive.select('Eighths')
  // Protecting comes before sharing, so the lesson is protected by the time colleagues find it in
  // the community.
  await drive.act('Protect')
  await drive.row('Eighths').getByRole('img', { name: 'Protected' }).waitFor()
  await drive.row('Eighths').getByTitle('More for Eighths').click()
  await page.getByRole('menuitem', { name: 'Share' }).waitFor()
  await page.getByRole('menuitem', { name: 'Share' }).click()
  await page.getByText('Shared with the whole school').click()
  await page.getByRole('button', { name: 'Save' }).click()
  await drive.details.getByText('Shared with the whole school').waitFor()

  const other = await visit({ as: 'teacher2', route: 'drive' })
  const theirs = driveOf(other)
  await theirs.folder('School community').click()
  await theirs.select('Eighths')
  // The label contains the count, so this step also requires that nobody has liked the lesson yet.
  await theirs.act('Like (0)')
  await theirs.details.getByRole('button', { name: 'Add to My Drive' }).click()
  await other.getByRole('button', { name: 'Add here' }).click()
  await other.getByText('"Eighths" was added to My Drive.').waitFor()

  // The like was given in another session, so the owner's page is loaded again to show it. Eighths
  // stays selected over the reload, and its menu can be opened straight from the details.
  await page.reload()
  await drive.details.getByRole('button', { name: 'More options' }).click()
  await page.getByRole('menuitem', { name: 'Like (1)' }).waitFor()
  await page.getByRole('menuitem', { name: 'Delete' }).click()
  // Deleting a shared lesson warns about the community. The colleague's copy has to outlive it,
  // and all checks below are made on that copy.
  await page.getByText('no longer find it in the community').waitFor()
  await page.getByRole('alertdialog').getByRole('button', { name: 'Delete' }).click()
  await expect.poll(drive.names).not.toContain('Eighths')

  const copy = await findRow(other, 'eighths')
  // An entry has two ids: objectId names the lesson and goes to the lesson's routes, while id
  // names the entry in the drive. The protection has to have come along with the copy, so joining
  // is refused.
  expect((await ask(other, '/lesson/joinLesson', { lessonId: copy.objectId })).status).not.toBe(200)
  const [picture] = await picturesOf(other, copy.id)
  // The original is deleted by now, so its pictures must still be served to the owner of the copy.
  expect((await other.request.get(new URL(picture!, other.url()).href)).status()).toBe(200)
  await theirs.folder('My Drive').click()
  // The community may list a lesson of the same name, so the folder has to have changed before
  // Eighths is selected.
  await expect.poll(theirs.crumbs).toEqual(['My Drive'])
  await theirs.select('Eighths')
  // A protected copy can be played but not edited: the button is missing here, while Play is used
  // right after.
  expect(await theirs.details.getByRole('button').allInnerTexts()).not.toContain('Edit lesson')
  await theirs.details.getByRole('button', { name: 'Play' }).click()
  await other.getByRole('button', { name: 'Without a class' }).click()
  await expect.poll(() => other.url()).toContain(`#!/presenter/${copy.objectId}`)
})
