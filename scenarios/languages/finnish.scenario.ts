/*
 * Checks the translated pages from the outside. The first scenario provokes a wrong password, a
 * forgotten one, an oversized file and a forbidden class, and expects Finnish wording each time.
 * The second watches the network to see which wordings a page loads for a requested language.
 */
import { driveOf } from '../support/drivePage.ts'
import { expect, PASSWORD, scenario, takePicture } from '../support/harness.ts'
import { wordsIn } from '../support/wordsIn.ts'

scenario(
  'what goes wrong is told in Finnish, and so is the mail for a new password',
  async ({ visit, school, mails }) => {
    const fi = await wordsIn('fi')
    const address = (route: string) => `${school.url}/orvanta/?lang=fi#!/${route}`
    const page = await visit({ address: address('login') })
    const press = (name: string) => page.getByRole('button', { name: fi(name), exact: true }).click()
    const signIn = async (password: string) => {
      await page.getByLabel(fi('User name')).fill('teacher')
      await page.getByLabel(fi('Password'), { exact: true }).fill(password)
      await press('Sign in')
    }
    await signIn('wrong-one')
    await page.getByRole('alert').getByText(fi('The user name or password is wrong. Please try again.')).waitFor()
    await takePicture(page, 'languages/fi wrong password')

    await press('Forgot password?')
    await page.getByRole('dialog').getByLabel(fi('Email address')).fill('teacher@demo-school.example')
    await press('Send link')
    await page.getByRole('dialog', { name: fi('Check your email') }).waitFor()
    // Read once without polling, so the mail must have been handed over by the time the dialog
    // shows.
    expect(mails).toMatchObject([{ subject: fi('Choose a new Orvanta password') }])
    await page.keyboard.press('Escape')

    await signIn(PASSWORD)
    await page.getByRole('button', { name: 'Maya Lindqvist' }).waitFor()
    await page.goto(address('drive'))
    await driveOf(page).folder('Science').waitFor()
    // The file is made inside the page because a drop event needs a real DataTransfer there. Its
    // 101 MB lie just above the 100 that the message names.
    const film = await page.evaluateHandle(() => {
      const transfer = new DataTransfer()
      transfer.items.add(new File([new Uint8Array(101 * 1024 * 1024)], 'Film.mp4'))
      return transfer
    })
    await page.getByRole('listbox', { name: fi('Resources') }).dispatchEvent('drop', { dataTransfer: film })
    const tooLarge =
      'This file is larger than {0} MB. Save it in a smaller size, or add a link to the place where it is.'
    await page.getByText(fi(tooLarge, 100)).waitFor()

    // With the class link removed, the teacher stays signed in but no longer belongs to the class.
    // The id is fetched first, as both the deletion and the address need it.
    const { id } = school.db.one<{ id: string }>("SELECT id FROM class WHERE code = 'SCNC5'")!
    school.db.run(
      "DELETE FROM class_teacher WHERE class_id = ? AND account_id IN (SELECT id FROM account WHERE login = 'teacher')",
      id,
    )
    await page.goto(address(`class/tree-s=${id}`))
    await page.getByText(fi('You may not do this, or what it needs has been deleted.')).waitFor()
    await takePicture(page, 'languages/fi foreign class')
  },
)

// Pairs the language in the address with the wordings that should arrive: pt-BR falls back to pt,
// and the unknown xx loads none and shows the English texts.
scenario.for([
  ['fi', 'fi'],
  ['pt-BR', 'pt'],
  ['xx', undefined],
])(
  'a page that is asked for in %s fetches the wordings of %s alone, beside its code',
  async ([asked, locale], { visit, school }) => {
    // Starting from an empty page lets the listener be in place before the first request goes out.
    const page = await visit({ address: 'about:blank' })
    const fetched: string[] = []
    page.on('request', (request) => {
      // The code behind a name has eight letters, and may begin as a country's.
      const code = /\/assets\/([a-z]{2}(?:-[A-Z]{2})?)-[\w-]{8}\.js$/.exec(request.url())?.[1]
      if (code) fetched.push(code)
    })
    if (locale) {
      // A page that asked for its texts only once its code runs would wait for one trip more.
      const texts = page.waitForRequest((request) => request.url().includes(`/assets/${locale}-`))
      await page.route(/\/assets\/index-[^/]+\.js$/, async (route) => {
        // The main script is held until the wordings have been requested. If only that script
        // asked for them, neither could go on and the scenario would fail.
        await texts
        await route.continue()
      })
    }
    await page.goto(`${school.url}/orvanta/?lang=${asked}#!/login`)
    const signIn = locale ? (await wordsIn(locale))('Sign in') : 'Sign in'
    await page.getByRole('button', { name: signIn, exact: true }).waitFor()
    // The exact list also rules out a second language and a repeated fetch.
    expect(fetched).toEqual(locale ? [locale] : [])
  },
)
