/*
 * Follows two people through the profile editor: a teacher who goes from section to section, and a
 * publisher who changes her banner, logo and text. What they save is then read from a second page,
 * since the editor alone would also show what was never stored. The steps build on each other, as
 * later checks rely on names, subjects and texts entered before.
 */
import type { Page } from 'playwright-core'
import { expect, findBarriers, PASSWORD, scenario, takePicture } from '../support/harness.ts'
import { press } from '../support/marketplace.ts'

const panel = (page: Page, title: string) => page.getByRole('region', { name: title, exact: true })
const answer = (page: Page, name: string) =>
  page.getByRole('alertdialog').getByRole('button', { name, exact: true }).click()

/**
 * The submit button goes disabled once nothing is left to save. Waiting for that keeps a following
 * reload from overtaking the request.
 */
async function save(page: Page) {
  await press(page, 'Save')
  await page.locator('.ov-account-editor__actions [type=submit]:disabled').waitFor()
}

scenario('a teacher keeps her profile, her schools and her password', async ({ visit }) => {
  // Both visits are the same teacher: one edits, the other shows the public page and later tells
  // whether her other session still holds.
  const [page, other] = [
    await visit({ as: 'teacher', route: 'edit-profile' }),
    await visit({ as: 'teacher', route: 'public-profile' }),
  ]
  await other.getByText('I teach the fifth grade').waitFor()
  await takePicture(other, 'accounts/teacher page')
  await page.getByLabel('First name').fill('Mia')
  // Left empty on purpose: the public page must then drop the heading too, which is checked after
  // its reload.
  await page.getByLabel('About me').fill('')
  await press(page, 'Change your picture')
  await page.getByRole('dialog').getByRole('listitem').first().click()
  await takePicture(page, 'accounts/picture dialog')
  await page.getByRole('dialog').getByRole('button', { name: 'Save' }).click()
  await page.locator('.user-avatar [style*="avatars/cat"]').waitFor()
  await takePicture(page, 'accounts/my information')
  expect(await findBarriers(page)).toEqual([])
  // Leaving with unsaved changes brings a question. Cancel stays in the section, so the next press
  // asks again, and Save there keeps the changes and moves on.
  await page.getByRole('link', { name: 'Home', exact: true }).click()
  await answer(page, 'Cancel')
  await press(page, 'School and classroom')
  await answer(page, 'Save')
  // The new first name on this button shows that the answer Save did store the form.
  await page.getByRole('button', { name: 'Mia Lindqvist' }).waitFor()

  await page.getByRole('combobox', { name: /following subjects/ }).fill('Musi')
  await page.getByRole('option', { name: 'Music' }).click()
  await page.keyboard.press('Escape')
  await page.getByRole('textbox', { name: 'City' }).fill('Maplewood')
  await takePicture(page, 'accounts/school and classroom')
  expect(await findBarriers(page)).toEqual([])
  await press(page, 'Schools')
  await answer(page, 'Save')
  await page.getByLabel('Find a school').fill('stillwater')
  await press(page, 'Add')
  await press(page, "My school isn't listed")
  await page.getByLabel('School name').fill('Hill School')
  await takePicture(page, 'accounts/schools')
  await save(page)
  await page.reload()
  // The list may fill only after the reload, hence the poll. The order matters as well: Hill
  // School was added last and stands in the middle.
  await expect
    .poll(() => panel(page, 'Schools').locator('li b').allTextContents())
    .toEqual(['Demo School', 'Hill School', 'Riverside Middle School'])
  await other.reload()
  // Waiting for the new subject first makes sure that the page has its content; on a page still
  // loading, the count of zero below would prove nothing.
  await other.getByText('Music').waitFor()
  expect(await other.getByText('About me').count()).toBe(0)

  await press(page, 'Password')
  await page.getByLabel('Current password').fill('wrong123')
  for (const label of ['New password', 'New password again'])
    await page.getByLabel(label, { exact: true }).fill('pebble123')
  await press(page, 'Save')
  await page.getByText('The current password is wrong.').waitFor()
  // Only the current password is filled in again; the two new ones are still there after the
  // refusal.
  await page.getByLabel('Current password').fill(PASSWORD)
  await save(page)
  await page.getByRole('button', { name: 'Change it again' }).waitFor()
  // The other visit never signed out, so its 401 shows that the new password has ended her session
  // there.
  expect((await other.request.post(new URL('/fundara/login/user', other.url()).href)).status()).toBe(401)
})

scenario('a publisher dresses her page, which a visitor sees without her address', async ({ visit, school }) => {
  const page = await visit({ as: 'publisher', route: 'edit-profile/section={"main":2,"sub":0}' })
  const bannerOf = (shown: Page) => shown.locator('.ov-profile-banner').getAttribute('style')
  // Uses old, which is declared further down, so it must not be called before that line has run.
  const upload = async () => {
    const buffer = Buffer.from(
      '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 4 1"><path fill="plum" d="M0 0h4v1H0z"/></svg>',
    )
    await page.locator('input[type=file]').setInputFiles({ name: 'banner.svg', mimeType: 'image/svg+xml', buffer })
    // Works for the second upload too, because Cancel has brought the old banner back by then.
    await expect.poll(() => bannerOf(page)).not.toBe(old)
  }
  const old = await bannerOf(page)
  await page.getByText('We are four former teachers').waitFor()
  // Nothing is changed yet, so there is nothing to save.
  expect(await page.getByRole('button', { name: 'Save', exact: true }).isDisabled()).toBe(true)
  await takePicture(page, 'accounts/company')
  expect(await findBarriers(page)).toEqual([])
  await upload()
  await press(page, 'Cancel')
  expect(await bannerOf(page)).toBe(old)

  await upload()
  // An address with another scheme must be turned down with a message; the https one that replaces
  // it is saved further down.
  await page.getByLabel('Website').fill('javascript:alert(1)')
  await press(page, 'Save')
  await page.getByText('begins with https://').waitFor()
  await page.getByLabel('Website').fill('https://albright.example')
  await press(page, 'Change your logo')
  await press(page, 'Remove picture')
  // The dialog has to be gone before the click on the text beneath it.
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  await page.getByText('We are four former teachers').click()
  // The click puts the cursor somewhere in the text; this moves it to the end, so the greeting is
  // added there.
  await page.keyboard.press('Control+End')
  await page.keyboard.type(' Welcome!')
  await save(page)

  const { id } = school.db.one<{ id: string }>("SELECT id FROM account WHERE login = 'publisher'")!
  const visitor = await visit({ route: `public-profile/profile=${id}`, screen: 'phone' })
  // The number in brackets must begin with 1 to 9, so a heading that counts 0 items fails.
  await visitor.getByRole('heading', { name: /Published by Albright Learning \([1-9]/ }).waitFor()
  expect(await bannerOf(visitor)).toBe(await bannerOf(page))
  // The pattern spans the whole text: the greeting must be in it, and no @ before or after, so an
  // email address anywhere in main fails.
  expect(await visitor.locator('main').textContent()).toMatch(/^[^@]*Welcome![^@]*$/)
  // With the picture removed, the logo carries no style attribute at all.
  expect(await visitor.locator('.publisher-logo').getAttribute('style')).toBeNull()
  await takePicture(visitor, 'accounts/publisher page')
  expect(await findBarriers(visitor)).toEqual([])
})
