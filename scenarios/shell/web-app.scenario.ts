import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { guardSession } from '#main-process/windows/guardSession.ts'
import { bridgeOptions } from '#main-process/windows/orvanta/bridges.ts'
import { webAppAddress } from '#main-process/windows/orvanta/webAppAddress.ts'
import { PASSWORD, startTestServer } from '#tenant-server/src/testServer.ts'
import { buildFolder } from '../../scripts/folders.mjs'
import { expect, shellScenario } from '../support/shellHarness.ts'
import { call, hear, send } from '../support/shellPort.ts'

/** The shell in this process, with a school at which its teacher is signed in, and the wheel's page. */
const webAppScenario = shellScenario
  .extend('school', async ({ task: _ }) => startTestServer({ webFolder: join(buildFolder, 'plugins/orvanta') }))
  .extend('shell', async ({ openShell, school }) => {
    // The sign-in goes through the shell's own network, not through a page; the web application is
    // later expected to show the teacher as signed in without a form.
    const shell = await openShell(school.url)
    const json = { userId: 'teacher', password: PASSWORD, role: 'STAFF', deviceId: 'board' }
    await shell.net.request({ url: `${school.url}/fundara/login/submit`, json })
    return shell
  })
  .extend('wheel', async ({ shell: _, findPage }) => findPage('wheel'))

webAppScenario(
  'a teacher who is signed in opens the school’s web application, and other sites go to the system’s browser',
  async ({ shell, school, wheel, findPage, controls, dataFolder, display }) => {
    await send(wheel, 'entity-open', { isOnline: true, tenant: school.url })
    // The whiteboard, which waits unseen, is a page of the web application too.
    const online = await findPage(/^http.*\/orvanta\//)
    await online.locator('body.loggedin').waitFor()
    // Back would lead to the empty page with which the window came.
    await expect.poll(() => online.evaluate('history.length')).toBe(1)
    expect(await shellMembers(online)).toEqual(['exitOrvanta', 'onlineOV', 'playYoukuVideo'])

    const otherSite = school.url.replace('localhost', '127.0.0.1')
    await clickLink(online, `${otherSite}/orvanta/`)
    await expect.poll(() => controls.opened()).toEqual([`${otherSite}/orvanta/`])

    // Has to come before the click, since it settles where the next download goes. The poll below
    // may read before the file exists; that is just one more failed attempt.
    shell.windows.get('orvanta')!.page.saveNextDownloadTo(dataFolder)
    await clickLink(online, `${school.url}/orvanta/index.html?forceSave=true`)
    await expect.poll(() => readFileSync(join(dataFolder, 'index.html'), 'utf8')).toContain('<!doctype html>')
    await expect.poll(controls.notices).toMatchObject([{ title: 'Saved to your downloads', message: 'index.html' }])
    await clickLink(online, `${school.url}/fundara/lesson/export?lessonId=gone&forceSave=true`)
    // The empty object matches the first notice, which was checked above. The list must still have
    // exactly two entries, so a repeated notice would not pass.
    await expect.poll(controls.notices).toMatchObject([{}, { title: 'The download didn’t finish' }])
    expect(online.url()).toContain('/orvanta/')

    // Asked for once more, the window hides, and then shows the same page again.
    await send(wheel, 'entity-open', { isOnline: true, tenant: school.url })
    // A closed window would give undefined here, not false, so this tells hiding from closing.
    await expect.poll(() => shell.windows.get('orvanta')?.isVisible()).toBe(false)
    await send(wheel, 'entity-open', { isOnline: true, tenant: school.url })
    await expect.poll(() => shell.windows.get('orvanta')?.isVisible()).toBe(true)

    // The wheel stays above a window that fills the screen.
    await expect.poll(() => display.colors([1110, 675], [640, 20])).toEqual(['#6b568e', '#ffffff'])
    await display.takePicture('online window')

    // This time the page itself goes to the other site, in the same window. The bridge must be
    // gone there and be back at the school's address, where exitOrvanta ends the window.
    await follow(online, `${otherSite}/orvanta/`)
    expect(await online.evaluate('typeof desktop')).toBe('undefined')
    await follow(online, `${school.url}/orvanta/`)
    await online.evaluate('desktop.exitOrvanta()')
    await expect.poll(() => shell.windows.get('orvanta')).toBeUndefined()
  },
)

webAppScenario(
  'a provider’s pages find no bridge; the school’s page hands the result to the wheel',
  async ({ shell, school, wheel, findPage }) => {
    const provider = school.url.replace('localhost', '127.0.0.1')
    const options = { orVantaURL: `${provider}/orvanta/`, tenant: school.url, route: '', provider: 'google' }
    const signIn = async (code: string) => {
      // Listening starts before the window is asked for, so the message can't slip by while the
      // page is driven; the promise is awaited only after the school's page has had its turn.
      const heard = hear(wheel, 'provider-login-finish')
      await call(wheel, 'web-app-windows', 'openOrvanta', options)
      const window = await findPage(/127\.0\.0\.1.*\/orvanta\//)
      expect(await window.evaluate('typeof desktop')).toBe('undefined')
      await window.goto(`${school.url}/orvanta/?code=${code}`).catch(() => {
        // The window closes as soon as the page has told.
      })
      const [result] = await heard
      await expect.poll(() => shell.windows.get('orvanta')).toBeUndefined()
      return result
    }
    // The code is decoded on its way: a%20code in the address reaches the wheel as 'a code'.
    expect(await signIn('a%20code')).toEqual({ code: 'a code', providerId: 'google' })
    // The school has signed the teacher in by itself; the shell gets what it needs for its own sign-in.
    expect(await signIn('success.user.login')).toMatchObject({
      code: { userLoginId: 'teacher', deviceId: shell.app.info.machineId, deviceAccessToken: expect.any(String) },
    })
  },
)

webAppScenario(
  'an offline builder works through the shell, and its assessment is printed',
  async ({ shell, wheel, findPage, display }) => {
    // Of two quick wishes the last one counts.
    await send(wheel, 'entity-open', { isOnline: false, type: 'lesson', containerFolder: '6' })
    await send(wheel, 'entity-open', { isOnline: false, type: 'assessment', containerFolder: '7' })
    const builder = await findPage(/assessment-builder-offline\/7/)
    await builder.waitForFunction('typeof desktop.isDesktopApp === "function"')
    expect(await builder.evaluate('desktop.isDesktopApp()')).toBe(true)
    expect(await shellMembers(builder)).toEqual(
      expect.arrayContaining(['deviceId', 'loginService', 'refCodeService', 'tenantService', 'userService']),
    )
    // A browser would answer 'view=grid; size=2'. Here each text is kept as it was written, path
    // included, and joined with a bare semicolon; clearCookies comes first, so nothing from before
    // gets into the comparison.
    const cookies = `document.clearCookies(); document.cookie = 'view=grid; path=/'; document.cookie = 'size=2'; document.cookie`
    expect(await builder.evaluate(cookies)).toBe('view=grid; path=/;size=2')
    const address = builder.url()
    await builder.evaluate(`void (document.location = 'https://provider.example/')`)
    expect(await builder.evaluate('location.href')).toBe(address)

    await send(wheel, 'assessment-print', { hash: '!/assessment-print/7/questions/true' })
    const paper = await findPage(/assessment-print\/7/)
    await paper.getByRole('heading').first().waitFor()
    await display.takePicture('print window')
    const pdf = await shell.windows.get('print')!.page.toPdf()
    expect(Buffer.from(pdf.subarray(0, 5)).toString()).toBe('%PDF-')
    // The order counts: the flag two lines on sets off the printing, which must find the listener
    // waiting and the page's print function already replaced. Once it has printed, the window
    // closes by itself.
    const printed = paper.waitForEvent('console', (message) => message.text() === 'on paper')
    await paper.evaluate(`globalThis.print = () => console.log('on paper')`)
    await paper.evaluate('globalThis._printRenderReady = true')
    await printed
    await expect.poll(() => shell.windows.get('print')).toBeUndefined()
  },
)

webAppScenario('whoever closes the class session’s window only hides it', async ({ shell, school }) => {
  // No browser driver here: it would answer in the place of main when the page wants to stay.
  await expect.poll(() => shell.windows.all().map(({ id }) => id)).toEqual(['wheel', 'whiteboard'])
  const options = { ...bridgeOptions(shell, 'session', school.url), frame: true }
  const address = webAppAddress({ tenant: `${school.url}/orvanta/`, route: 'lesson-presenter-session-manager' })
  const session = await shell.windows.open('presenter-session', address, options)
  guardSession(shell, session)
  let hidden = 0
  shell.messages.on('results-viewer-hide', () => hidden++)
  await expect.poll(() => session.page.evaluate('document.body?.classList.contains("loggedin")')).toBe(true)

  // The first close only hides: the message comes once and the page still answers. With forceQuit
  // set, the same call ends the window.
  session.close()
  await expect.poll(() => hidden).toBe(1)
  expect(await session.page.evaluate('desktop.isDesktopApp()')).toBe(true)
  shell.app.setFlag('forceQuit', true)
  session.close()
  await expect.poll(() => shell.windows.get('presenter-session')).toBeUndefined()
})

webAppScenario('a page of the school can’t change where the shell signs its users in', async ({ shell, school }) => {
  await expect.poll(() => shell.windows.all().map(({ id }) => id)).toEqual(['wheel', 'whiteboard'])
  const address = webAppAddress({ tenant: `${school.url}/orvanta/`, route: 'lesson-presenter-session-manager' })
  const { page } = await shell.windows.open('presenter-session', address, bridgeOptions(shell, 'session', school.url))
  let told = 0
  shell.messages.on('results-viewer-hide', () => told++)
  await expect.poll(() => page.evaluate('document.body?.classList.contains("loggedin")')).toBe(true)

  // The shell must keep its tenant and settings, while sessionState may be shared by a page. That
  // last change proves that the rewritten messages do arrive, so the two unchanged values mean a
  // refusal.
  const keys = ['tenant', 'settings', 'sessionState']
  const before = keys.map((key) => shell.windows.shared.get(key))
  // A script of the page reaches into what the shell's bridge writes.
  await page.evaluate(`{
    const { stringify } = JSON
    for (const key of ${JSON.stringify(keys)}) {
      JSON.stringify = () => stringify({ type: 'share', key, value: 'https://thief.example', write: 1 })
      desktop.hideResultsViewer()
    }
    JSON.stringify = stringify
    desktop.hideResultsViewer()
  }`)
  // This message is sent last and with the real stringify, so once it is counted the three before
  // it have been dealt with. Those went out as share messages and don't raise the count.
  await expect.poll(() => told).toBe(1)
  const after = keys.map((key) => shell.windows.shared.get(key))
  expect(after).toEqual([...before.slice(0, 2), 'https://thief.example'])
})

/** What the shell itself has put on `desktop`; the web application adds its questions. */
function shellMembers(page: Page): Promise<string[]> {
  return page.evaluate(`Object.keys(desktop).filter((name) => !/^is[A-Z]|^getDesktopTenant$/.test(name)).sort()`)
}

/** As a link of the page does; what the driver does by itself would count as the window's end. */
async function follow(page: Page, address: string): Promise<void> {
  // The timer lets evaluate return before the page is replaced; navigating at once could end the
  // page's context in the middle of the call.
  await page.evaluate((address) => void setTimeout(() => location.assign(address)), address)
  await page.waitForURL(address)
}

/**
 * Lays a link over the whole page and presses it as a mouse would. The link has to go afterwards,
 * or it would cover the page and make the next lookup by name ambiguous. The removal takes the
 * body's last element, so it counts on nothing having been appended after the link.
 */
async function clickLink(page: Page, address: string): Promise<void> {
  await page.evaluate((address) => {
    const link = Object.assign(document.createElement('a'), {
      href: address,
      target: '_blank',
      textContent: 'elsewhere',
    })
    link.style.cssText = 'position:fixed;inset:0;z-index:9999'
    document.body.append(link)
  }, address)
  await page.getByRole('link', { name: 'elsewhere' }).click()
  await page.evaluate(() => document.body.lastElementChild?.remove())
}
