/*
 * Walks through the ways of signing in: with a school's user name and password, through a
 * provider, and on a site that asks for HTTP credentials. story adds to the shell scenarios a
 * school server, a guarded site and look, which pictures a page at rest and fails when something
 * on it is cut. The shells run in the test's process, so the mocked key store outlasts the end of
 * one shell and serves the next. Results are read from the wheel's status light, from window
 * titles and from the files in the data folder.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { createServer } from 'node:http'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { vi } from 'vitest'
import { startStandInProvider } from '#tenant-server/src/resources/signInProviders/standInProvider.ts'
import { PASSWORD, startTestServer } from '#tenant-server/src/testServer.ts'
import { buildFolder } from '../../scripts/folders.mjs'
import { atRest } from '../support/atRest.ts'
import { listen } from '../support/listen.ts'
import { end, expect, openPanel, pressLast, pressLastKey, shellScenario } from '../support/shellHarness.ts'
import { call } from '../support/shellPort.ts'
import { standInForGoogle } from '../support/standInGoogle.ts'

/** The system's key store of a user who is logged on. */
const keys = vi.hoisted(() => new Map<string, string>())
// Vitest moves this call above the imports, and keys can be used in it because vi.hoisted is moved
// along. Whatever entry is created, there is one slot, empty until a password is set.
vi.mock('@napi-rs/keyring', () => ({
  AsyncEntry: class {
    getPassword = async () => keys.get('key')
    setPassword = async (password: string) => void keys.set('key', password)
  },
}))

const story = shellScenario
  .extend('school', async ({ task: _ }, { onCleanup }) => {
    const provider = await startStandInProvider()
    onCleanup(provider.close)
    return startTestServer({ webFolder: join(buildFolder, 'plugins/orvanta'), signInProviders: [provider.settings] })
  })
  /** A site whose pages are for i.marin alone. */
  .extend('site', async ({ task: _ }, { onCleanup }) => {
    const server = createServer((request, response) => {
      // Cuts off the six characters of the word Basic and its space, and decodes the rest to
      // name:password. A request without the header gives an empty text and so gets 401 with the
      // page titled out.
      const credentials = Buffer.from(request.headers.authorization?.slice(6) ?? '', 'base64').toString()
      response.setHeader('content-type', 'text/html')
      if (credentials === 'i.marin:geometry7b') response.end('<title>in</title><h1>Staff room</h1>')
      else response.writeHead(401, { 'www-authenticate': 'Basic realm="Staff room"' }).end('<title>out</title>')
    })
    onCleanup(() => void server.close())
    return `http://127.0.0.1:${await listen(server)}`
  })
  /** Keeps a picture of the display when the page has come to rest, and finds nothing on it that is cut. */
  .extend('look', ({ display }) => async (page: Page, name: string) => {
    await atRest(page)
    // Measured ahead of the picture but judged after it, so that a failure still leaves a picture
    // to look at.
    const cut = await page.evaluate(async () => {
      // A callback runs before its frame is drawn; the second one therefore comes after a whole
      // frame.
      await new Promise((drawn) => requestAnimationFrame(() => requestAnimationFrame(drawn)))
      // Content 212 wide in a box of 200 is cut. Height counts just inside the connection window;
      // elsewhere content may be taller than its box.
      const isCut = (element: Element) =>
        element.scrollWidth > element.clientWidth ||
        (element.matches('.connection-window *') && element.scrollHeight > element.clientHeight)
      return Array.from(document.querySelectorAll('.panel-body, .ov-modal-wrapper, h1, button'))
        .filter(isCut)
        .map(({ outerHTML }) => outerHTML)
    })
    await display.takePicture(name)
    expect(cut).toEqual([])
  })

const light = (wheel: Page) => wheel.locator('.login-status').getAttribute('class')

story(
  'a newcomer takes the suggested school, signs in for a poll, and is remembered at the next start',
  async ({ school, openShell, findPage, look }) => {
    const shell = await openShell(school.url)
    const wheel = await findPage('wheel')
    await openPanel(wheel, 'Poll')
    await wheel.getByText('Sign in to send a poll').waitFor()
    await look(wheel, 'sign-in reason')
    await wheel.getByRole('button', { name: 'Sign in' }).click()
    const address = wheel.getByLabel('Your school’s address')
    await expect.poll(() => address.inputValue()).toBe(school.url)
    await look(wheel, 'sign-in school')
    await wheel.getByRole('button', { name: 'Save' }).click()

    await wheel.getByRole('button', { name: 'Sign in' }).click()
    await wheel.getByText('Enter your user name.').waitFor()
    await wheel.getByLabel('User name').fill('teacher')
    await wheel.getByRole('textbox', { name: 'Password' }).fill('wrong')
    await wheel.getByRole('button', { name: 'Sign in' }).click()
    await wheel.getByText('The user name or password is wrong').waitFor()
    await look(wheel, 'sign-in wrong password')
    expect(await light(wheel)).toContain('offline')
    await wheel.getByRole('textbox', { name: 'Password' }).fill(PASSWORD)
    await wheel.getByLabel('Keep me signed in').check()
    await wheel.getByRole('button', { name: 'Sign in' }).click()
    await wheel.getByText('Choose a class to start').waitFor()
    await expect.poll(() => light(wheel)).toContain('no-students')

    // Nobody signs in after this point, so the second shell can get its light just from what the
    // first one kept.
    await end(shell)
    await openShell(school.url)
    const again = await findPage('wheel')
    await expect.poll(() => light(again)).toContain('no-students')
  },
)

story(
  'a page that wants an HTTP sign-in: the pop-up tells who asks, a cancel ends it, and the password is kept nowhere',
  async ({ openShell, school, site, findPage, look, dataFolder, display }) => {
    const shell = await openShell(school.url)
    const wheel = await findPage('wheel')
    const visit = () =>
      call(wheel, 'web-app-windows', 'openOrvanta', { orVantaURL: `${site}/`, route: '', reload: true })
    const title = () => shell.windows.get('orvanta')?.page.evaluate('document.title')

    await visit()
    let popup = await findPopup(wheel)
    await popup.getByText(site).waitFor()
    await popup.getByText('Staff room').waitFor()
    await look(popup, 'http sign-in')
    // The window stays hidden as long as the question is open, and is shown once the cancel has
    // let the site's refusal through.
    expect(shell.windows.get('orvanta')?.isVisible()).toBe(false)
    await pressLast(popup.getByRole('button', { name: 'Cancel' }))
    await expect.poll(title).toBe('out')
    await expect.poll(() => shell.windows.get('login')).toBeUndefined()
    await expect.poll(() => shell.windows.get('orvanta')?.isVisible()).toBe(true)

    await visit()
    // The first password is wrong by its last letter: the site answers 401 again and a pop-up has
    // to be found once more. The second one is right, and the title becomes in.
    for (const password of ['geometry7c', 'geometry7b']) {
      popup = await findPopup(wheel)
      await popup.getByLabel('Remember me').check()
      await popup.getByLabel('User name').fill('i.marin')
      await popup.getByRole('textbox', { name: 'Password' }).fill(password)
      await pressLastKey(popup, 'Enter')
    }
    await expect.poll(title).toBe('in')
    // The wheel's own requests go on with the same answer.
    expect((await shell.net.request({ url: `${site}/` })).status).toBe(200)
    await display.takePicture('http sign-in done')
    // The shell ends first, so that the files are searched as it leaves them. Finding the user
    // name shows that the search works; without that, finding no password would prove little.
    await end(shell)
    expect(filesWith('i.marin', dataFolder)).not.toEqual([])
    expect(filesWith('geometry7b', dataFolder)).toEqual([])
  },
)

story(
  'a teacher who comes from a provider for the first time accepts the terms, and is known from then on',
  async ({ school, openShell, findPage, look }) => {
    const shell = await openShell(school.url)
    const wheel = await findPage('wheel')
    await openPanel(wheel, 'Class')
    await wheel.getByRole('button', { name: 'Sign in' }).click()
    await wheel.getByRole('button', { name: 'Save' }).click()
    await wheel.getByRole('button', { name: 'Google' }).waitFor()
    await look(wheel, 'sign-in providers')
    // All windows hear of it, which fails while the splash is closing.
    await standInForGoogle(wheel.context())
    await wheel.getByRole('button', { name: 'Google' }).click()
    const provider = await findPage(/accounts\.google/)
    await look(provider, 'sign-in at provider')
    await provider.getByRole('link', { name: 'Continue as Noor' }).click()
    await wheel.getByText('Almost done').waitFor()
    await expect.poll(() => shell.windows.get('orvanta')).toBeUndefined()
    const signUp = wheel.locator('.register').getByRole('button', { name: 'Sign up' })
    // To read the terms isn't to accept them.
    await wheel.getByRole('button', { name: 'terms of service' }).click()
    expect(await signUp.isDisabled()).toBe(true)
    // By default the middle of the text would be pressed, and the button that opens the terms may
    // lie there; the corner stays clear of it.
    await wheel.getByText('I accept the').click({ position: { x: 4, y: 4 } })
    await look(wheel, 'sign-in terms')
    await signUp.click()
    await wheel.getByText('Session without a class').waitFor()
    await expect.poll(() => light(wheel)).toContain('no-students')
  },
)

// Labels differ by language, so this scenario finds its way by classes, roles, field names and
// positions.
for (const locale of ['de-DE', 'ar-EG']) {
  story(
    `changed terms are accepted, and nothing is cut, in ${locale}`,
    async ({ school, site, openShell, findPage, look }) => {
      school.db.run("UPDATE account SET terms_accepted_at = NULL WHERE login = 'teacher'")
      await openShell(school.url, locale)
      const wheel = await findPage('wheel')
      // A locator is looked up at each use, so this one serves for whichever main button stands
      // last at that step.
      const goOn = wheel.locator('.wheel > .rcsstg .button-primary').last()
      await wheel.locator('.lines-button').click()
      await wheel.getByRole('menuitem').nth(7).click()
      await goOn.waitFor()
      await look(wheel, `sign-in reason ${locale}`)
      await goOn.click()
      await expect.poll(() => wheel.locator('input[dir=ltr]').inputValue()).toBe(school.url)
      await look(wheel, `sign-in school ${locale}`)
      await goOn.click()
      await wheel.locator('[name=password]').waitFor()
      // Sending the empty form brings up the help texts, so the checks that follow see the form
      // with its messages.
      await goOn.click()
      await wheel.locator('.help-block').first().waitFor()
      await look(wheel, `sign-in form ${locale}`)
      // The providers stand last.
      const hidden = await wheel.locator('.panel-body').evaluate((body) => body.scrollHeight - body.clientHeight)
      // look leaves the height of the panel unchecked, so it's measured here: with the messages
      // shown, nothing may need scrolling.
      expect(hidden).toBe(0)
      await wheel.locator('[name=username]').fill('teacher')
      await wheel.locator('[name=password]').fill(PASSWORD)
      await goOn.click()
      await wheel.getByRole('alertdialog').getByRole('checkbox').check()
      await look(wheel, `sign-in changed terms ${locale}`)

      // The pop-up comes up while the terms are still open, and dismissing it with Escape has to
      // leave them ready for the last press.
      await call(wheel, 'web-app-windows', 'openOrvanta', { orVantaURL: `${site}/`, route: '' })
      const popup = await findPopup(wheel)
      await popup.locator('[name=username]').waitFor()
      await look(popup, `http sign-in ${locale}`)
      await pressLastKey(popup, 'Escape')

      await goOn.click()
      await expect.poll(() => light(wheel)).toContain('no-students')
    },
  )
}

/** A browser driver that comes anew would wait for the page that waits for its sign-in. */
function findPopup(wheel: Page): Promise<Page> {
  // waitFor repeats the search as long as it throws, for up to 15 seconds; returning undefined
  // would end the wait at once.
  return vi.waitFor(() => {
    const popup = wheel
      .context()
      .pages()
      .find((page) => page.url().includes('/samlLogin.html'))
    if (!popup) throw new Error('There is no pop-up')
    return popup
  }, 15_000)
}

function filesWith(text: string, folder: string): string[] {
  return readdirSync(folder, { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile())
    .map((entry) => join(entry.parentPath, entry.name))
    .filter((path) => {
      const content = readFileSync(path)
      // Browser storage may hold text with two bytes per character. The seven characters of
      // i.marin are then 14 bytes with zeros in between, which the UTF-8 search misses.
      return content.includes(text) || content.includes(text, 0, 'utf16le')
    })
}
