/*
 * Takes a student and a teacher from the empty registration form to a working account, with the
 * refusals on the way. The student needs a class code and ends up signed in and in the class,
 * while the teacher solves a captcha and can't sign in before opening the link in her mail.
 * `newcomer` supplies the fields both forms share and `fillIn` writes them by their labels. After
 * a refusal `focusOn` holds the story until the focus has moved, and only then may typing go on.
 */
import type { Page } from 'playwright-core'
import type { ServerOptions } from '#tenant-server/src/server.ts'
import { expect, findBarriers, scenario, takePicture } from '../support/harness.ts'
import { press } from '../support/marketplace.ts'

/**
 * Both roles may register on the server of this file.
 */
const story = scenario.extend(
  'moreOptions',
  { scope: 'file' },
  (): ServerOptions => ({ registration: ['teacher', 'student'] }),
)

/**
 * The password the newcomers choose, separate from the one the harness exports for existing
 * accounts.
 */
const PASSWORD = 'pebble123'

/**
 * The keys are the labels as shown on the page, filled in the order of the object. Without
 * `exact`, 'Password' would also match 'Confirm Password'.
 */
async function fillIn(page: Page, fields: Record<string, string>) {
  for (const [label, text] of Object.entries(fields)) await page.getByLabel(label, { exact: true }).fill(text)
}

/** A refusal leads there, and would take along what is typed elsewhere meanwhile. */
const focusOn = (page: Page, label: string) =>
  page.getByLabel(label, { exact: true }).and(page.locator(':focus')).waitFor()

const newcomer = (name: string) => ({
  'First Name': name,
  'Last Name': 'Berg',
  Password: PASSWORD,
  'Confirm Password': PASSWORD,
})

story('a student signs up with a class code and is in the class', async ({ visit, school }) => {
  const page = await visit({ route: 'register', screen: 'phone' })
  await page.getByRole('button', { name: /^Teacher/ }).waitFor()
  await takePicture(page, 'accounts/roles')
  await page.getByRole('button', { name: /^Student/ }).click()
  await press(page, 'Sign up')
  // One note for each of the six text fields that are filled in next.
  await expect.poll(() => page.getByText('This field is required.').count()).toBe(6)

  await fillIn(page, { 'Create User Name': 'teacher', 'Class Code': 'zzzz9', ...newcomer('Ole') })
  await page.getByText('The User Name you entered already exists.').waitFor()
  // Typed as 'zzzz9', the code is turned into capitals by the field itself.
  expect(await page.getByLabel('Class Code').inputValue()).toBe('ZZZZ9')
  await page.getByRole('checkbox').check()
  const password = page.getByLabel('Password', { exact: true })
  // `fill` sets the text in one go, whereas `pressSequentially` sends a key press for each
  // character, as a person would.
  await password.fill('')
  await password.pressSequentially('blue-tiger-42-jumps')
  await press(page, 'Sign up')
  await page.getByText("your password doesn't meet the minimum requirements").waitFor()
  // The user name is still the taken 'teacher', and the focus goes there although the message is
  // about the password.
  await focusOn(page, 'Create User Name')
  // The confirmation still holds 'pebble123', so 'another123' brings up the next refusal. Putting
  // the first password back then leaves the class code as the last thing wrong.
  await fillIn(page, { 'Create User Name': 'ole', Password: 'another123' })
  await press(page, 'Sign up')
  await page.getByText("Your passwords don't match.").waitFor()
  await focusOn(page, 'Confirm Password')
  await fillIn(page, { Password: PASSWORD })
  await press(page, 'Sign up')
  await page.locator('#classCode-note', { hasText: 'either invalid or not open' }).waitFor()
  // None of the refused tries may have left an account behind.
  expect(school.db.one("SELECT 1 FROM account WHERE login = 'ole'")).toBeUndefined()
  await takePicture(page, 'accounts/student form')
  expect(await findBarriers(page)).toEqual([])

  await fillIn(page, { 'Class Code': 'math5' })
  await press(page, 'Sign up')
  await page.getByRole('heading', { name: 'Congratulations!' }).waitFor()
  // He never fills in a sign-in form: the registration itself signs him in, for which up to 30
  // seconds are allowed.
  await page.getByRole('button', { name: 'Ole Berg' }).waitFor({ timeout: 30_000 })
  await page.goto(`${school.url}/orvanta/#!/register-success-student`)
  await press(page, 'Go to my class')
  // Being in the document is enough, even if the small screen doesn't show it.
  await page.getByText('Maths 5B').first().waitFor({ state: 'attached' })
})

story(
  'a teacher signs up with the captcha, and signs in after the link of her mail',
  async ({ visit, school, mails }) => {
    const page = await visit({ route: 'login' })
    await page.locator('main').getByRole('link', { name: 'Sign up' }).click()
    await fillIn(page, { ...newcomer('Ida'), 'Email Address': 'ida@school.example', 'Create User Name': 'ida' })
    await page.getByRole('checkbox', { name: /I have read/ }).check()
    await press(page, 'Sign up')
    await page.getByText('Please solve the CAPTCHA').waitFor()
    await takePicture(page, 'accounts/teacher form')
    expect(await findBarriers(page)).toEqual([])
    // The answer can't be read from the picture, so it comes from the database. There is no
    // condition in the query, so it counts on this form's captcha being the one found. Lower case
    // shows that capitals don't matter.
    const { answer } = school.db.one<{ answer: string }>('SELECT answer FROM captcha')!
    await fillIn(page, { 'Retype the characters from the picture:': answer.toLowerCase() })
    await press(page, 'Validate')
    await page.getByText('The characters are right.').waitFor()
    await press(page, 'Sign up')
    await page.getByText('open the link in the email').waitFor()

    const later = await visit({ route: 'login' })
    const signIn = async (on: Page) => {
      await fillIn(on, { 'User name': 'ida', Password: PASSWORD })
      await press(on, 'Sign in')
    }
    // Name and password are right, yet the sign-in is refused until the link has been opened.
    await signIn(later)
    await later.getByText('Please open the link in the email').waitFor()
    const link = /http\S+/.exec(mails[0]!.text)![0]
    await later.goto(link)
    await later.getByText('Your account is active.').waitFor()
    await takePicture(later, 'accounts/activated')

    // A colleague is still signed in there.
    const shared = await visit({ as: 'teacher' })
    await shared.goto(link)
    await shared.getByText('User is already active').waitFor()
    await press(shared, 'Sign in')
    // The link was used before and changes nothing now, but its page still leads to the form,
    // where Ida takes over from the colleague.
    await signIn(shared)
    await shared.getByRole('button', { name: 'Ida Berg' }).waitFor()
  },
)
