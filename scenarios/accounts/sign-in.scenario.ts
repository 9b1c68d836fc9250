import type { Page } from 'playwright-core'
import { startStandInProvider } from '#tenant-server/src/resources/signInProviders/standInProvider.ts'
import { expect, findBarriers, PASSWORD, scenario, takePicture } from '../support/harness.ts'
import { acceptTerms } from '../support/setupPage.ts'
import { standInForGoogle } from '../support/standInGoogle.ts'

/**
 * With file scope the provider starts once and is closed after the last story. Naming `complaints`
 * has that fixture set up first, though its value isn't used. `close` is handed over without its
 * object, so it has to work without `this`.
 */
const story = scenario.extend('signInProviders', { scope: 'file' }, async ({ complaints: _ }, { onCleanup }) => {
  const provider = await startStandInProvider()
  onCleanup(provider.close)
  return [provider.settings]
})

/**
 * Names match by substring unless `exact` is set: "Sign in" would also find "Sign in with Google",
 * and Playwright refuses to click when two elements match.
 */
async function fillIn(page: Page, name: string, password: string) {
  await page.getByLabel('User name').fill(name)
  await page.getByLabel('Password', { exact: true }).fill(password)
  await page.getByRole('button', { name: 'Sign in', exact: true }).click()
}

/**
 * Looks for the person's full name and not the login, so 'teacher' is found as 'Maya Lindqvist'.
 * Waiting for it proves that the sign-in went through.
 */
const userMenu = (page: Page, name: string) => page.getByRole('button', { name })

story('a teacher signs in from the header, and hears when logging out fails', async ({ visit, tolerate }) => {
  tolerate(/INTERNET_DISCONNECTED/)
  const page = await visit({ route: '' })
  await page.getByRole('link', { name: 'Sign in' }).click()
  await fillIn(page, 'teacher', PASSWORD)
  await userMenu(page, 'Maya Lindqvist').waitFor()
  // Changing the hash moves within the running page without loading it again. Somebody already
  // signed in is expected to end up at Home instead of the form.
  await page.evaluate(() => {
    location.hash = '#!/login'
  })
  await page.locator('[aria-current=page]', { hasText: 'Home' }).waitFor()
  await userMenu(page, 'Maya Lindqvist').click()
  expect(await page.locator('.user-profile li').allTextContents()).toContain('Edit profile')
  await takePicture(page, 'user menu laptop')
  // The network is cut only for the first try. The message has to be seen before it comes back, or
  // the request might still succeed.
  await page.context().setOffline(true)
  await page.getByRole('button', { name: 'Log out' }).click()
  await page.getByText('You are still signed in').waitFor()
  await page.context().setOffline(false)
  await page.getByRole('button', { name: 'Log out' }).click()
  await page.getByRole('link', { name: 'Sign in' }).waitFor()
})

story('a name is remembered only when asked, whether or not the password was right', async ({ visit }) => {
  const page = await visit({ route: 'login' })
  const account = page.getByLabel('User name')
  // The round without the tick goes first, while nothing is remembered yet. The second ticks the
  // box and expects 'teacher' after the reload.
  for (const remembered of ['', 'teacher']) {
    if (remembered) await page.getByText('Remember me').click()
    await fillIn(page, 'teacher', 'wrong-one')
    // The refusal has to be in before the reload, which could otherwise break off the request that
    // is being tested.
    await page.getByRole('alert').waitFor()
    await page.reload()
    await account.waitFor()
    await expect.poll(() => account.inputValue()).toBe(remembered)
    // Whoever comes to sign in types at once.
    const next = remembered ? page.getByLabel('Password', { exact: true }) : account
    // Compares the elements inside the page, and polls because the focus may arrive after the
    // field does. An empty name leaves it on the name, a remembered one on the password.
    await expect.poll(() => next.evaluate((field) => field === document.activeElement)).toBe(true)
  }
})

story(
  'a student has an entrance and a menu of their own, and is asked about a begun comment before the sign-out',
  async ({ visit }) => {
    const page = await visit({ route: 'login' })
    await fillIn(page, 'student1', PASSWORD)
    // The password is right here. It is the entrance that is wrong for a student.
    await page.getByRole('alert').getByText('Please use the student sign-in').waitFor()
    await page.getByRole('button', { name: 'Student', exact: true }).click()
    await page.getByRole('heading', { name: 'Student sign-in' }).waitFor()
    // Nothing is typed again: the name and password have to survive the change of entrance.
    await page.getByRole('button', { name: 'Sign in', exact: true }).click()
    await page.locator('[aria-current=page]', { hasText: 'Classes' }).waitFor()
    await userMenu(page, 'Amara Novak').click()
    // The entry that only displays the user is left out, and `toEqual` allows no further entries
    // beside these two.
    expect(await page.locator('.user-profile li:not(.user-profile-display)').allTextContents()).toEqual([
      'Edit profile',
      'Log out',
    ])

    await page.getByRole('textbox', { name: 'Add a comment…' }).first().fill('Is it')
    const questions: string[] = []
    // Playwright dismisses browser dialogs by itself unless somebody listens, so one would pass
    // unnoticed. The list has to stay empty, because the question is to come from the page's own
    // alertdialog and not from the browser as well.
    page.on('dialog', (dialog) => {
      questions.push(dialog.type())
      return dialog.accept()
    })
    await userMenu(page, 'Amara Novak').click()
    await page.getByRole('button', { name: 'Log out' }).click()
    await page.getByRole('alertdialog').getByRole('button', { name: 'Yes' }).click()
    await page.getByRole('link', { name: 'Sign in' }).waitFor()
    expect(questions).toEqual([])
  },
)

story('a wrong password says so; more of them take longer, and in the end have to wait', async ({ visit, school }) => {
  const page = await visit({ route: 'login' })
  // `page.request` shares its cookies with the page, so the server sees these posts as coming from
  // the same browser.
  const send = (path: string, data = {}) => page.request.post(`${school.url}/fundara/login/${path}`, { data })
  // Only where somebody has signed in before do wrong tries count for this browser alone.
  await send('submit', { userId: 'admin', password: PASSWORD })
  await send('logout')
  // Sent empty, the form complains once for each of its two fields. `count()` doesn't wait, so
  // both notes have to be there right after the click.
  await page.getByRole('button', { name: 'Sign in', exact: true }).click()
  expect(await page.getByText('Please fill in this field.').count()).toBe(2)
  const alert = page.getByRole('alert')
  const times: number[] = []
  for (let tries = 0; tries < 6; tries++) {
    // Listening starts before the click, as a quick answer would otherwise be missed.
    const answer = page.waitForResponse(/login\/submit/)
    await fillIn(page, 'admin', `wrong-one${tries}`)
    const request = (await answer).request()
    // The timing is read only once the response has finished. `responseStart` counts the
    // milliseconds from the start of the request to the first byte, which is where a delay by the
    // server shows.
    await request.response().then((response) => response?.finished())
    times.push(request.timing().responseStart)
    await alert.getByText('The user name or password is wrong').waitFor()
  }
  // Answers of 90 ms at first and 1600 ms at the sixth try would pass. A delay from the very first
  // try fails the first check, and no growing delay fails the second.
  expect(Math.min(...times)).toBeLessThan(1000)
  expect(times.at(-1)).toBeGreaterThan(1000)

  const data = { userId: 'admin', password: 'wrong-one' }
  // Sent side by side, the twenty tries don't add up their delays. All are answered before the
  // right password is tried, which then has to be refused too.
  await Promise.all(Array.from({ length: 20 }, () => send('submit', data)))
  await fillIn(page, 'admin', PASSWORD)
  await alert.getByText('Too many wrong passwords').waitFor()
})

story(
  'whoever has forgotten the password gets a new one by mail, and the old one is dead',
  async ({ visit, school, mails }) => {
    const page = await visit({ route: 'login' })
    await page.getByRole('button', { name: 'Forgot password?' }).click()
    const dialog = page.getByRole('dialog')
    // This domain has no dot, so the form refuses it before the full address is tried.
    await dialog.getByLabel('Email address').fill('student2@demo-school')
    await dialog.getByRole('button', { name: 'Send link' }).click()
    await dialog.getByText('Please enter a full email address.').waitFor()
    await dialog.getByLabel('Email address').fill('student2@demo-school.example')
    await dialog.getByRole('button', { name: 'Send link' }).click()
    await page.getByRole('dialog', { name: 'Check your email' }).getByRole('button', { name: 'Close' }).last().click()

    // Takes everything from "http" up to the next blank in the newest mail. This comes after the
    // dialog about the mail, and the story fails here if no mail has been sent.
    const link = /http\S+/.exec(mails.at(-1)!.text)![0]
    await page.goto(link)
    await page.getByLabel('New password', { exact: true }).fill('granite77')
    await page.getByLabel('New password again').fill('granite78')
    await page.getByRole('button', { name: 'Save password' }).click()
    await page.getByText('The two passwords are not the same.').waitFor()
    await takePicture(page, 'reset password')
    await page.getByLabel('New password again').fill('granite77')
    await page.getByRole('button', { name: 'Save password' }).click()
    // The cross, which leads on like the button below.
    await page.getByRole('dialog', { name: 'Password saved' }).getByRole('button', { name: 'Close' }).first().click()

    await page.getByRole('button', { name: 'Student', exact: true }).click()
    // The old password is tried first and has to fail, so that the success of the new one means a
    // replacement and not an addition.
    await fillIn(page, 'student2', PASSWORD)
    await page.getByRole('alert').getByText('The user name or password is wrong').waitFor()
    await fillIn(page, 'student2', 'granite77')
    await userMenu(page, 'Ben Castillo').waitFor()

    // The link has done its work once and must not open the form again. A fresh request then
    // brings a second mail, and `at(-1)` picks its link instead of the used one.
    await page.goto(link)
    await page.getByText('This link has been used or is too old').waitFor()
    await page.request.post(`${school.url}/fundara/password/reset/send`, {
      data: { email: 'student2@demo-school.example' },
    })
    await page.goto(/http\S+/.exec(mails.at(-1)!.text)![0])
    await page.getByLabel('New password', { exact: true }).waitFor()
  },
)

story('somebody new signs in at a provider, accepts the terms and is known the next time', async ({ visit }) => {
  const page = await visit({ route: 'login' })
  // Set on the context and not on the page, so that it also covers the popup, and before the first
  // click that opens one.
  await standInForGoogle(page.context())
  const signInThere = async () => {
    const opened = page.waitForEvent('popup')
    await page.getByRole('button', { name: 'Sign in with Google' }).click()
    const popup = await opened
    await popup.getByRole('link', { name: 'Continue as Noor' }).click()
    // The popup may be gone by the time the click returns, and waiting for a close that has
    // already happened would fail. Nothing is awaited between the check and the wait, so the event
    // can't slip through.
    if (!popup.isClosed()) await popup.waitForEvent('close')
  }
  await signInThere()
  const dialog = page.getByRole('dialog', { name: 'Create your Orvanta account' })
  await dialog.getByRole('button', { name: 'Create account' }).click()
  await dialog.getByText('Please check this box to proceed.').waitFor()
  await takePicture(page, 'first provider sign-in')
  // A click normally lands in the middle of an element, where a link within the sentence could
  // catch it. The corner keeps to the beginning of the label.
  await dialog.getByText('I have read and agree').click({ position: { x: 4, y: 4 } })
  await dialog.getByRole('button', { name: 'Create account' }).click()
  await userMenu(page, 'Noor Haddad').click()
  await page.getByRole('button', { name: 'Log out' }).click()

  await page.getByRole('link', { name: 'Sign in' }).click()
  // No dialog is answered this time: the menu has to appear straight away, since the account
  // exists.
  await signInThere()
  await userMenu(page, 'Noor Haddad').waitFor()
})

story('a teacher chooses, frames and removes a picture', async ({ visit }) => {
  const page = await visit({ as: 'teacher', route: '' })
  const menu = userMenu(page, 'Maya Lindqvist')
  // The start of the data URL tells which picture is shown: JPEG after saving, SVG after removing.
  const picture = () => menu.locator('.avatar').evaluate((element) => getComputedStyle(element).backgroundImage)
  await menu.click()
  await page.getByRole('button', { name: 'Change your picture' }).click()
  const dialog = page.getByRole('dialog', { name: 'Your picture' })
  const choose = (buffer: Buffer) =>
    dialog.locator('input[type=file]').setInputFiles({ name: 'me.png', mimeType: 'image/png', buffer })
  // Name and type claim a PNG while the bytes are plain text, so the refusal has to come from the
  // content.
  await choose(Buffer.from('no picture'))
  await dialog.getByText("This file can't be shown as a picture").waitFor()
  expect(await dialog.getByRole('button', { name: 'Save' }).isDisabled()).toBe(true)
  // A screenshot is a real PNG that is at hand without a file of its own.
  await choose(await page.screenshot())
  await dialog.getByRole('slider').fill('1.5')
  await takePicture(page, 'avatar editor')
  await dialog.getByRole('button', { name: 'Save' }).click()
  await expect.poll(picture).toContain('data:image/jpeg')
  await page.reload()
  await expect.poll(picture).toContain('data:image/')

  await menu.click()
  await page.getByRole('button', { name: 'Change your picture' }).click()
  await dialog.getByRole('button', { name: 'Remove picture' }).click()
  await expect.poll(picture).toContain('data:image/svg')
})

story('changed terms are accepted before anything else', async ({ visit, school }) => {
  // Without a date of acceptance the account counts as one that still has to agree. This has to be
  // done before the sign-in.
  school.db.run("UPDATE account SET terms_accepted_at = NULL WHERE login = 'student3'")
  const page = await visit({ route: 'login/role=student' })
  await fillIn(page, 'student3', PASSWORD)
  await acceptTerms(page)
  await userMenu(page, 'Chloe Tanaka').waitFor()
})

story('the presentation add-in keeps a token of its device, also after changed terms', async ({ visit, school }) => {
  school.db.run("UPDATE account SET terms_accepted_at = NULL WHERE login = 'teacher'")
  const page = await visit()
  // The script runs before the page's own at every load from here on, so the host is there when
  // the application looks for it. Its settings live in the session storage because the object
  // itself is made anew each time.
  await page.addInitScript(() => {
    const host = {
      getLoginSettings: () =>
        sessionStorage.getItem('kept') ?? JSON.stringify({ deviceId: 'slides-1', deviceName: 'Slides' }),
      setLoginSettings: (settings: string) => sessionStorage.setItem('kept', settings),
    }
    Object.assign(window, { orVantaAppQuery: host })
  })
  // A new query forces a real load, which the script above needs, while a new hash alone would
  // not. An address 'x/#!/home' becomes 'x/?slides#!/login'.
  await page.goto(`${page.url().split('#')[0]}?slides#!/login`)
  await fillIn(page, 'teacher', PASSWORD)
  await acceptTerms(page)
  // Until something is kept this gives an empty object, so the poll tries again instead of failing
  // on null.
  const kept = () => page.evaluate(() => JSON.parse(sessionStorage.getItem('kept') ?? '{}'))
  await expect.poll(kept).toMatchObject({
    isLoggedIn: true,
    deviceId: 'slides-1',
    deviceAccessToken: expect.any(String),
  })
})

story.for([
  ['phone', 'en'],
  ['tablet', 'en'],
  ['laptop', 'en'],
  ['phone', 'ar'],
  ['laptop', 'ar'],
] as const)('the pages for visitors on a %s in %s', async ([screen, lang], { visit, school }) => {
  const page = await visit({ screen })
  for (const route of ['login', 'forgot-password', 'reset-password/nobody/nothing']) {
    await page.goto(`${school.url}/orvanta/?lang=${lang}#!/${route}`)
    await page.locator('.ov-account-form h1').waitFor()
    // Only the first part of the route goes into the name: 'reset-password/nobody/nothing' becomes
    // 'reset-password phone en'.
    await takePicture(page, `${route.split('/')[0]} ${screen} ${lang}`)
    expect(await findBarriers(page)).toEqual([])
    // Anything above zero means that the page scrolls sideways: content 400 wide in a window of
    // 390 gives 10 and fails.
    const beyond = await page.evaluate(() => document.documentElement.scrollWidth - innerWidth)
    expect(beyond).toBeLessThanOrEqual(0)
  }
})
