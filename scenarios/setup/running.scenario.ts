import type { Page } from 'playwright-core'
import { startStandInProvider } from '#tenant-server/src/resources/signInProviders/standInProvider.ts'
import type { ServerOptions } from '#tenant-server/src/server.ts'
import { driveOf } from '../support/drivePage.ts'
import { expect, findBarriers, SCREENS, scenario, takePicture } from '../support/harness.ts'
import { acceptTerms, setupOf } from '../support/setupPage.ts'
import { standInForGoogle } from '../support/standInGoogle.ts'

const story = scenario.extend(
  'moreOptions',
  { scope: 'file' },
  async ({ mails: _ }, { onCleanup }): Promise<ServerOptions> => {
    const { settings, close } = await startStandInProvider()
    onCleanup(close)
    return { providerAddresses: { tokenUrl: settings.tokenUrl, profileUrl: settings.profileUrl } }
  },
)

async function look(page: Page, name: string): Promise<void> {
  await takePicture(page, `setup/${name}`)
  expect(await findBarriers(page)).toEqual([])
}

async function upload(page: Page, name: string, content: string): Promise<void> {
  // The chooser is awaited before the click that opens it, because the event could be over by the
  // time a later wait began.
  const [chooser] = await Promise.all([page.waitForEvent('filechooser'), setupOf(page).button('Choose file').click()])
  await chooser.setFiles({ name, mimeType: 'text/csv', buffer: Buffer.from(content) })
}

story('students come from a spreadsheet, and the failed rows are found', async ({ visit }) => {
  const page = await visit({ as: 'admin', route: 'setup' })
  const { open, create, button, field, heading, row, details } = setupOf(page)
  await open('Students')
  await row('Amara Novak').waitFor()
  await create('Import students')
  const [template] = await Promise.all([page.waitForEvent('download'), button('Download template').click()])
  expect(template.suggestedFilename()).toBe('template.csv')
  await create('Import students')
  await look(page, 'import')
  // Rows 0 to 15 get passwords of six or seven characters, such as "short0" and "short15", and are
  // meant to fail. Rows 16 to 45 get eight, such as "tulips16". That makes the 16 failed and 30
  // added of the notice. Semicolons and the ë in the name test the reading of the file as well.
  const rows = Array.from(
    { length: 46 },
    (_, index) => `Zoë;Aalto ${index};zoe${index};${index < 16 ? `short${index}` : `tulips${index}`}`,
  )
  // Birthday stands only in the header, and the rows have no value for it. The import asks about
  // this unknown column before it goes on.
  await upload(page, 'year-6.csv', `First Name;Last Name;User Name;Password;Birthday\n${rows.join('\n')}`)
  await page.getByRole('alertdialog').getByText('Birthday').waitFor()
  await look(page, 'unknown columns')
  await button('Import without them').click()
  await page.locator('.ov-notice').getByText('30 added, 0 changed, 0 unchanged, 16 failed').waitFor()
  // Row 16 is the first with a password that is long enough.
  await row('Zoë Aalto 16').waitFor()
  await look(page, 'imported')

  await button('Show the results').click()
  await heading('year-6.csv')
  const errors = details.locator('tbody tr')
  // The list begins with 15 of the 16 errors, and the last one is added only when the panel is
  // scrolled to its end.
  await expect.poll(() => errors.count()).toBe(15)
  await look(page, 'job')
  await details.locator('.panel-body').evaluate((body) => body.scrollTo(0, body.scrollHeight))
  await expect.poll(() => errors.count()).toBe(16)

  const status = page.getByRole('button', { name: 'Status' })
  await status.click()
  await page.getByRole('option', { name: 'Failed' }).click()
  // An import with some failed rows isn't itself a failed one, so this status finds nothing.
  await heading('Import results (0)')
  await page.getByRole('textbox', { name: 'Search' }).fill('grade')
  await page.keyboard.press('Enter')
  await heading('grade-5.csv')
  // Searching for words from the box has put the status back to All; with Failed still set, the
  // older import wouldn't have been found.
  expect(await status.innerText()).toBe('All')
  await button('Filter').click()
  // Empty words bring back the usual list, in which this scenario's own import is the only one.
  await field('Words').fill('')
  await look(page, 'filter')
  await page.getByRole('form').getByRole('button', { name: 'Search', exact: true }).click()
  await heading('year-6.csv')
  await heading('Import results (1)')
})

story(
  'an import asks by name before it renames anybody, and tells what the accounts were before',
  async ({ visit }) => {
    const page = await visit({ as: 'admin', route: 'setup', screen: 'laptop' })
    const { open, create, button, heading, tick, details } = setupOf(page)
    await open('Students')
    // The logins come from the place in the list, not from the name. A second list of the same
    // length therefore meets the same accounts: row 1 is first "Ida,Klein1,pupil1,tulips123" and
    // then "Otto,Klein1,pupil1," with an empty password.
    const importNames = async (password: string, names: string[]) => {
      await create('Import students')
      const rows = names.map((name, index) => [...name.split(' '), `pupil${index}`, password].join())
      await upload(page, 'list.csv', ['First Name,Last Name,User Name,Password', ...rows].join('\n'))
    }
    const lastNames = Array.from({ length: 30 }, (_, index) => `Klein${index}`)
    await importNames(
      'tulips123',
      lastNames.map((name) => `Ida ${name}`),
    )
    // Thirty people with one password are worth a question, though the import is allowed.
    await heading('Import with the same password for several people?')
    await look(page, 'same password')
    await button('Import').click()
    await page.locator('.ov-notice').getByText('30 added').waitFor()
    await importNames(
      '',
      lastNames.map((name) => `Otto ${name}`),
    )
    await heading('Have these people changed their names?')
    await look(page, 'other people')
    // Thirty names make a long list, yet the question and its button must both end within the
    // window, without scrolling.
    for (const shown of [page.getByRole('heading', { name: 'Have these' }), button('Import')])
      expect(await shown.evaluate((element) => element.getBoundingClientRect().bottom <= innerHeight)).toBe(true)
    // Only this one of the thirty renames is agreed to, so the result is 1 changed and 29 failed.
    await tick('Ida Klein1 would become Otto Klein1 pupil1')
    await button('Import').click()
    await page.locator('.ov-notice').getByText('0 added, 1 changed, 0 unchanged, 29 failed').waitFor()
    await button('Show the results').first().click()
    await details.getByText('Changed accounts').scrollIntoViewIfNeeded()
    await look(page, 'changed accounts')
  },
)

story(
  'a role opens the rosters to a teacher, until it is withheld; inactive, she is signed out',
  async ({ visit, tolerate }) => {
    // Somebody who is signed in loses her access below, and refusals of this kind are then
    // expected.
    tolerate(/refused: event bus/)
    const page = await visit({ as: 'admin', route: 'setup' })
    const { open, create, button, field, heading, row, tick, choose, details } = setupOf(page)
    await create('New staff member')
    await button('Cancel').click()
    // An open form goes when the address leads elsewhere, and leaves the page free.
    await create('New staff member')
    // Only the part after the # changes, so the page isn't loaded anew and the open form has to go
    // by itself. If it stayed, it would cover the row clicked next.
    await page.evaluate(() => location.assign('#!/setup/tree-s=rosterView'))
    await row('Maths 5B').click()
    await page.getByRole('button', { name: 'Options for Roles' }).click()
    await page.getByRole('menuitem', { name: 'New role' }).click()
    await field('Name').fill('Teacher')
    await tick('See every roster')
    await button('Save').click()
    // The refused form stays open with its tick, so a new name is all it needs before it is saved
    // again.
    await page.getByText('There is a role with this name already.').waitFor()
    await field('Name').fill('Year head')
    await look(page, 'role form')
    await button('Save').click()
    await heading('Roles (4)')
    await details.getByText('Nobody has this role yet.').waitFor()

    // Wraps a change in opening and saving the form of whoever is selected. It waits until the
    // form is gone, so that another page visited afterwards meets the saved state.
    const edit = async (change: () => Promise<void>) => {
      await button('Edit').click()
      await change()
      await button('Save').click()
      await page.getByRole('form').waitFor({ state: 'detached' })
    }
    await open('Staff')
    await row('Ravi Moreau').click()
    await edit(async () => {
      await choose('Roles', 'Year head')
      await look(page, 'user form')
    })
    await details.getByText('Teacher, Year head', { exact: true }).waitFor()
    await look(page, 'staff')

    const phone = await visit({ as: 'teacher2', route: 'setup', screen: 'phone' })
    // The role is enough to open the setup page to this teacher and show her the roster.
    await setupOf(phone).row('Maths 5B').waitFor()
    await look(phone, 'phone rosters')
    await setupOf(phone).row('Maths 5B').click()
    await setupOf(phone).details.getByText('student1').waitFor()
    await look(phone, 'phone roster')
    await phone.goBack()
    await setupOf(phone).row('Maths 5B').waitFor()
    // The phone is turned on its side, a class is opened, and the phone is turned back. The
    // upright screen has room for only the details, so the list hides, and going back must still
    // lead to it.
    await phone.setViewportSize({ width: 844, height: 390 })
    await setupOf(phone).row('Maths 5B').click()
    await setupOf(phone).details.getByText('student1').waitFor()
    await phone.setViewportSize(SCREENS.phone)
    await setupOf(phone).row('Maths 5B').waitFor({ state: 'hidden' })
    await phone.goBack()
    await setupOf(phone).row('Maths 5B').waitFor()
    // Only the rosters may be offered, as the role permits nothing else here. Hidden entries are
    // counted too, because a narrow screen may not show the tree.
    expect(await phone.getByRole('treeitem', { includeHidden: true }).allTextContents()).toEqual(['Rosters'])

    // The role stays as it is, but a withheld permission outweighs it. After the reload nothing is
    // left for her to set up.
    await edit(() => choose('Withheld permissions', 'See every roster'))
    await phone.reload()
    await phone.getByText('Nothing to set up').waitFor()

    await edit(async () => {
      await tick('Active')
      // Somebody has to take over the team's folder when its owner becomes inactive, so the form
      // offers a choice for it.
      await page.getByRole('button', { name: /Mathematics team/ }).waitFor()
      await look(page, 'who takes over')
    })
    await page.locator('.ov-tag', { hasText: 'Inactive' }).waitFor()
    // The page moves on without a reload, and learns only from the server that its session has
    // ended.
    await phone.evaluate(() => location.assign('#!/drive'))
    await phone.getByText('Your session has expired').waitFor()

    await row('Maya Lindqvist').click()
    await button('Edit').click()
    await button('Reset password').click()
    const reset = page.getByRole('form', { name: 'Reset password' })
    // The first password is refused and leaves the form open, so the second can be tried in the
    // same one. Both fields are filled again each time.
    for (const [password, outcome] of [
      ['marble42', 'This password was used before.'],
      ['pebble17', 'The new password is set.'],
    ] as const) {
      for (const label of ['New password', 'Repeat the password']) await reset.getByLabel(label).fill(password)
      await reset.getByRole('button', { name: 'Save' }).click()
      await page.getByText(outcome).waitFor()
    }
    await page.keyboard.press('Escape')
    await button('Delete').click()
    const question = page.getByRole('alertdialog')
    // The deletion asks who gets the folder, and the button carries the folder's name until
    // somebody is chosen.
    await question.getByRole('button', { name: /Mathematics team/ }).click()
    await look(page, 'who takes over a folder')
    await page.getByRole('option', { name: 'Noor Albright' }).click()
    await question.getByRole('button', { name: 'Delete' }).click()
    await page.getByText('Maya Lindqvist (teacher) was deleted.').waitFor()
    // Signs in as the person chosen and opens the members of the folder. That she can save there
    // shows that she really took it over, not just that she sees it.
    const heir = await visit({ as: 'publisher', route: 'drive' })
    await driveOf(heir).folder('Shared folders').click()
    await driveOf(heir).select('Mathematics team')
    await driveOf(heir).act('Members')
    await heir.getByRole('button', { name: 'Save' }).waitFor()
  },
)

story('a class whose teacher has left gets another one, who finds it among her own', async ({ visit }) => {
  const page = await visit({ as: 'admin', route: 'setup', screen: 'laptop' })
  const { open, button, row, choose, details } = setupOf(page)
  await open('Rosters')
  await row('Reading Club').click()
  await choose('Add a teacher', 'Noor Albright')
  await look(page, 'another teacher')
  await button('Add').click()
  // The list shows the new teacher by login, which is also the account that looks for the class
  // next.
  await details.getByText('publisher', { exact: true }).waitFor()
  const colleague = await visit({ as: 'publisher', route: 'class' })
  await colleague.getByRole('treeitem', { name: 'Reading Club' }).waitFor()
})

story('Google is set up, and an imported teacher signs in there', async ({ visit }) => {
  const page = await visit({ as: 'admin', route: 'setup' })
  const { open, create, button, field, tick, row } = setupOf(page)
  await create('Import staff')
  // There is no password column: the Y says that this person signs in elsewhere. The name Nura
  // differs on purpose from the provider's Noor, so the two can be told apart at the end.
  await upload(page, 'staff.csv', 'First Name,User Name,Email,External Authentication\nNura,nura,noor@school.example,Y')
  await page.locator('.ov-notice').getByRole('button', { name: 'Close' }).click()

  await open('Sign-in providers')
  await page.getByText('No providers').waitFor()
  // Called twice: once to set Google up, and once to find that it can't be added again.
  const addGoogle = async () => {
    await button('Add provider').click()
    await page.getByRole('button', { name: /Please choose an option/ }).click()
    await page.getByRole('option', { name: 'Google', exact: true }).click()
  }
  await addGoogle()
  await field('Client ID').fill('school')
  await button('Save').click()
  await page.getByText('Please enter the client secret.').waitFor()
  await field('Client secret').fill('school-secret')
  await tick('Offer on the sign-in page')
  await button('Save').click()
  await button('Update').waitFor()
  // The saved secret isn't shown again, so the field is empty although one has been set.
  expect(await field('Client secret').inputValue()).toBe('')
  // A change that isn't saved is undone by Reset, which brings back the stored value.
  await field('Client ID').fill('mistyped')
  await button('Reset').click()
  expect(await field('Client ID').inputValue()).toBe('school')
  await look(page, 'provider')
  await addGoogle()
  await page.getByText('Google is set up already.').waitFor()
  expect(await button('Save').isDisabled()).toBe(true)
  // Leaving the unsaved second provider for another row asks first, and Yes throws the new entry
  // away.
  await row('Google').click()
  await page.getByRole('alertdialog').getByRole('button', { name: 'Yes' }).click()
  await row('New provider').waitFor({ state: 'detached' })

  const teacher = await visit({ route: 'login' })
  await standInForGoogle(teacher.context())
  const [popup] = await Promise.all([
    teacher.waitForEvent('popup'),
    teacher.getByRole('button', { name: 'Sign in with Google' }).click(),
  ])
  await popup.getByRole('link', { name: 'Continue as Noor' }).click()
  await acceptTerms(teacher)
  // The name from the import appears, not the provider's, so the sign-in has found the existing
  // account.
  await teacher.getByRole('button', { name: 'Nura' }).waitFor()
})

story('bands are made, a standard is deselected, and a flagged product revoked', async ({ visit }) => {
  const page = await visit({ as: 'admin', route: 'setup' })
  const { open, button, field, heading, details } = setupOf(page)
  await open('Performance bands')
  await button('Copy').click()
  await field('Title').fill('Four levels')
  // The copy has three bands, so the one added is the fourth. It has no label yet, and saving is
  // refused until it gets one.
  await button('Add band').click()
  await button('Save').click()
  await page.getByText('Every band needs a label.').waitFor()
  await field('Label of band 4').fill('Beginning')
  // Where band 3 begins, band 4 ends, so the lowest band then reads 0 to 39.5 %. It also shows
  // that half points are kept.
  await field('From, band 3').fill('39.5')
  await look(page, 'band form')
  await button('Save').click()
  await heading('Performance bands (2)')
  await details.getByText('0 to 39.5 %').waitFor()
  await look(page, 'bands')

  await open('Standards')
  const count = page.getByText('Selected Standards').first()
  // The text ends in a pair such as "30/30", and the part after the slash is the total. All
  // standards are selected at first, so unticking one must give 29/30.
  const total = Number((await count.innerText()).split('/')[1])
  await details.locator('.ov-check').first().click()
  await button('Save').click()
  await page.getByText(`Selected Standards ${total - 1}/${total}`).waitFor()
  await look(page, 'standards')

  await open('Marketplace')
  await heading('Flagged products (1)')
  await look(page, 'flagged')
  await button('Revoke').click()
  await page.getByRole('alertdialog').getByRole('button', { name: 'Revoke' }).click()
  await heading('Flagged products (0)')
  // The revoked product leaves the flagged ones and is listed here with the reviewer's name.
  await open('Reviewed products')
  await page.getByText('Reviewed by Tomas Okafor').waitFor()

  // The new bands must also be on offer in the reports, where they are put to use.
  await page.evaluate(() => location.assign('#!/reports'))
  await page.getByRole('heading', { name: 'Performance', exact: true }).click()
  await page.getByRole('combobox', { name: 'Class' }).fill('MATH5')
  await page.getByRole('option', { name: 'Maths 5B' }).click()
  await button('Done').click()
  await page.getByRole('button', { name: 'Performance bands' }).click()
  await page.getByRole('option', { name: 'Four levels' }).waitFor()
})
