/*
 * Starts the web application under good and bad conditions and checks what people see until it
 * stands. The scenarios intercept requests: they hold them back with a promise that is resolved
 * later, abort them, or answer them with an error. Interception has to be in place before the
 * navigation that it is meant for, so many scenarios go to `about:blank` or reload after the first
 * visit. Where the page must recover by itself, the scenario doesn't navigate again but waits for
 * the masthead or the message.
 */
import type { Page } from 'playwright-core'
import { expect, findBarriers, scenario, takePicture } from '../support/harness.ts'

/** Has the page ask for its user by itself, as it does without the school's own document. */
const leaveOutAnswers = (page: Page) =>
  page.route(/\/orvanta\/(\?|$)/, async (route) => {
    // The pattern fits the document with or without a query, but not the files below it, which
    // load as usual.
    const response = await route.fetch()
    // Without the flags `g` and `s` this takes out the first such script, and only if it stands on
    // one line.
    const body = (await response.text()).replace(/<script type="application\/json".*?<\/script>/, '')
    // Handing over `response` keeps its status and headers; just the body is replaced.
    await route.fulfill({ response, body })
  })

scenario(
  'a visitor reads the loading screen and then the page in the language asked for',
  async ({ visit, school }) => {
    const page = await visit()
    await leaveOutAnswers(page)
    for (const { lang, direction, home } of [
      { lang: 'de', direction: 'ltr', home: 'Startseite' },
      { lang: 'ar', direction: 'rtl', home: 'الرئيسية' },
    ]) {
      // The loading screen stands for as long as the page doesn't know its user.
      let release = () => {}
      // The answer about the user waits for this promise. With `times: 1` a single request is
      // held, and later ones pass untouched.
      const seen = new Promise<void>((resolve) => {
        release = resolve
      })
      await page.route('**/login/user*', (route) => seen.then(() => route.continue()), { times: 1 })
      // `commit` returns once the document begins to arrive, so that the loading screen can be
      // read while the rest is on its way.
      await page.goto(`${school.url}/orvanta/?lang=${lang}`, { waitUntil: 'commit' })
      await expect.poll(() => page.locator('.loading-message').textContent()).toBe('Please wait. Loading Orvanta...')
      await takePicture(page, `loading ${lang}`)
      release()
      await page.getByRole('navigation').getByText(home).waitFor()
      await takePicture(page, `boot ${lang}`)
      const root = page.locator('html')
      // Attribute and computed style are compared together: for "ar" the result must be "ar" and
      // "rtl".
      expect([
        await root.getAttribute('lang'),
        await page.evaluate(() => getComputedStyle(document.body).direction),
      ]).toEqual([lang, direction])
    }
  },
)

scenario('each address leads somewhere, and an unknown one home', async ({ visit }) => {
  const page = await visit({ as: 'teacher', route: 'drive' })
  await page.locator('[aria-current=page]', { hasText: 'Drive' }).waitFor()
  // Changing the hash moves within the loaded page, so this tests the router and not a fresh
  // start.
  await page.evaluate(() => {
    location.hash = '#!/no/such/page'
  })
  await page.locator('[aria-current=page]', { hasText: 'Home' }).waitFor()
  expect(new URL(page.url()).hash).toBe('#!/')
  // One step back must reach the drive. If the unknown address had stayed in the history, going
  // back would land on it and lead home again.
  await page.goBack()
  await page.locator('[aria-current=page]', { hasText: 'Drive' }).waitFor()
})

scenario('a visitor who presses a tool for teachers reads what to do', async ({ visit }) => {
  const page = await visit()
  await page.getByRole('link', { name: 'Create Lesson' }).click()
  await page.getByRole('alert').getByText('Please sign in').waitFor()
  await takePicture(page, 'sign in first')
  // The press has told the visitor to sign in without leaving the home page.
  expect(new URL(page.url()).hash).toBe('#!/')
})

scenario('an escaped address loads at most twice', async ({ visit, school }) => {
  for (const [hash, loads] of [
    ['#!/login%2Fnext', 2],
    ['#!/login/a%20b', 1],
    ['#!/login/caf%C3%A9', 1],
    ['#!/login%2Fnodecode', 1],
    ['#!/login/100%25', 1],
  ] as const) {
    const page = await visit()
    // From the application's own address a new hash would merely move within the page. Leaving it
    // first makes the next `goto` a real load.
    await page.goto('about:blank')
    let count = 0
    // The listener comes after the blank page, so the count begins with the load under test.
    page.on('load', () => count++)
    await page.goto(`${school.url}/orvanta/${hash}`)
    await page.locator('#root .ov-masthead').waitFor()
    await expect.poll(() => count, { message: hash }).toBe(loads)
    // The poll ends as soon as the number is reached. Half a second more gives a surplus reload
    // time to show up in the second check, which carries the hash to name the failing row.
    await page.waitForTimeout(500)
    expect([hash, count]).toEqual([hash, loads])
  }
})

scenario('a back-end that fails for good leaves a page that stands still', async ({ visit, tolerate }) => {
  // The harness puts "school: " before whatever the server writes, so this pattern lets all of the
  // server's complaints pass.
  tolerate(/status of 500|answered 500|GATEWAY_TIMEOUT|school: /)
  const page = await visit({ as: 'teacher' })
  // The visit has signed in and loaded by now; from here on the page gets status 500 for each
  // request to the back-end.
  await page.route('**/fundara/**', (route) => route.fulfill({ status: 500, body: '{}' }))
  await leaveOutAnswers(page)
  // Counts the reload below and whatever reloads the page starts on its own.
  let loads = 0
  page.on('load', () => loads++)
  await page.evaluate(() => {
    location.hash = '#!/drive'
    location.reload()
  })
  await page.locator('#root .ov-masthead').waitFor()
  await page.getByRole('alert').getByText('The server could not answer').waitFor()
  // A page that kept reloading would go on doing so during this pause and exceed the limit of two.
  await page.waitForTimeout(1500)
  expect(loads).toBeLessThanOrEqual(2)
  expect(await page.locator('body.loggedout').count()).toBe(1)
})

scenario(
  'a piece of the application that can’t be had is told, and comes by itself once it can',
  async ({ visit, tolerate }) => {
    tolerate(/ERR_FAILED|Failed to fetch|AppLoader|Bundle/)
    const page = await visit()
    await page.locator('#root .ov-masthead').waitFor()
    await page.route('**/assets/boot-*.js', (route) => route.abort())
    await page.reload()
    await page.getByRole('alert').getByText('Check your connection').waitFor()
    await takePicture(page, 'load failure')
    // Nothing here reloads the page: once the file can be had again, the application must fetch it
    // unasked.
    await page.unroute('**/assets/boot-*.js')
    await page.locator('#root .ov-masthead').waitFor()
  },
)

scenario('a page whose first script is lost on its way comes by itself', async ({ visit, school, tolerate }) => {
  tolerate(/ERR_FAILED/)
  const page = await visit()
  await page.goto('about:blank')
  // Only the first request for the script is lost, so a second attempt by the page succeeds.
  await page.route('**/assets/index-*.js', (route) => route.abort(), { times: 1 })
  await page.goto(`${school.url}/orvanta/`)
  await page.locator('#root .ov-masthead').waitFor()
})

scenario(
  'a student types the code before the application is there, which goes on with it',
  async ({ visit, school, tolerate }) => {
    tolerate(/ERR_FAILED|AppLoader/)
    const page = await visit({ screen: 'phone' })
    // A locator looks the field up anew at each use, so it finds the one drawn before the
    // application as well as the one after.
    const field = page.getByRole('textbox', { name: 'Class code' })
    const open = async () => {
      await page.goto('about:blank')
      await page.goto(`${school.url}/student`, { waitUntil: 'commit' })
    }
    // Runs `type` while the scripts are held back, then lets them go and waits for the
    // application's heading. The route is removed at the end so that the next call starts with a
    // hold of its own.
    const whileCodeIsAway = async (type: () => Promise<void>) => {
      let release = () => {}
      const released = new Promise<void>((resolve) => {
        release = resolve
      })
      await page.route('**/assets/*.js', (route) => released.then(() => route.continue()))
      await open()
      await type()
      release()
      await page.locator('#root h1').waitFor()
      await page.unroute('**/assets/*.js')
    }

    // The caret ends up between "t" and "5". An "h" typed after the application has taken over
    // must give "math5"; a lost caret could give "mat5h", a lost focus "mat5".
    await whileCodeIsAway(async () => {
      await field.pressSequentially('mat5')
      await page.keyboard.press('ArrowLeft')
      expect(await findBarriers(page)).toEqual([])
    })
    await page.keyboard.type('h')
    // The count makes sure that the application's field has replaced the early one and doesn't
    // stand beside it.
    expect([await field.inputValue(), await field.count()]).toEqual(['math5', 1])

    // Enter is pressed before any script could handle it. The error message shows that the
    // application has caught up on it.
    await whileCodeIsAway(async () => {
      await field.fill('nowhere')
      await page.keyboard.press('Enter')
    })
    await page.locator('.help-block.error').waitFor()

    // The page loads once more when a part of it was lost on its way.
    for (const piece of ['index', 'boot']) {
      let lose = () => {}
      const sent = new Promise<void>((resolve) => {
        lose = resolve
      })
      // The piece is lost after the typing, and once only, so the code has to outlive the load
      // that follows.
      await page.route(`**/assets/${piece}-*.js`, (route) => sent.then(() => route.abort()), { times: 1 })
      await open()
      await field.fill('nowhere')
      await page.keyboard.press('Enter')
      lose()
      await page.locator('.help-block.error').waitFor()
      expect(await field.inputValue()).toBe('nowhere')
    }
  },
)

scenario('on a phone the pages stand in a menu that slides in', async ({ visit, school }) => {
  const page = await visit({ as: 'teacher', screen: 'phone' })
  for (const [lang, drive] of Object.entries({ en: 'Drive', ar: 'المخزن' })) {
    await page.goto(`${school.url}/orvanta/?lang=${lang}`)
    await page.locator('.navicon').click()
    const menu = page.getByRole('dialog')
    await menu.getByRole('link', { name: drive }).waitFor()
    await takePicture(page, `phone menu ${lang}`)
    expect(await findBarriers(page)).toEqual([])
    // Going back must close the menu and not leave the page, so that it can be opened again right
    // after.
    await page.goBack()
    await menu.waitFor({ state: 'hidden' })
    await page.locator('.navicon').click()
    await menu.getByRole('link', { name: drive }).click()
    await expect.poll(() => menu.isVisible()).toBe(false)
    expect(page.url()).toContain('#!/drive')
  }
})

scenario('the header offers help for the page', async ({ visit }) => {
  const page = await visit({ as: 'teacher' })
  await page.getByRole('button', { name: 'Help' }).click()
  await page.getByText('Where do I find Orvanta on my desktop?').click()
  // The answer has to be unfolded before the picture and the search for barriers, which would
  // otherwise miss it.
  await page.getByText('small round wheel').waitFor()
  await takePicture(page, 'help')
  expect(await findBarriers(page)).toEqual([])
})
