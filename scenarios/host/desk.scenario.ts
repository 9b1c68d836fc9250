/*
 * Runs the desktop host on a real display and checks what surrounds its windows: dialogs, notices,
 * screen pictures, printing and new windows. Dialogs are windows of the host themselves, so the
 * scenarios find them by their id, press their buttons from within the page and count windows to
 * see them gone. Calls that open a dialog give a promise, which is kept aside until the dialog has
 * been handled. Clicks and colors go through the display, so a window must be painted before it is
 * clicked.
 */
import { writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { chromium } from 'playwright-core'
import { describe } from 'vitest'
import type { MainHost } from '#host/main/types.ts'
import { connectTestControls } from '#host/testing.ts'
import { expect, hostScenario, type TestEvents, type TestMessages } from '../support/hostHarness.ts'

describe('the desk around the windows', () => {
  hostScenario('dialogs ask in the look of the product', async ({ host, open, display, folder }) => {
    const desk = await open('desk', '#d0d8e0', { x: 0, y: 0, width: 1280, height: 800 })
    // Two files, of which the filter for lessons must show one.
    await writeFile(join(folder, 'plan.lesson'), '')
    await writeFile(join(folder, 'notes.txt'), '')
    // Presses a button of the open dialog by its exact text. The poll waits for `false`: a button
    // that isn't there yet gives undefined and a disabled one true, so neither is clicked too
    // early.
    const press = async (label: string) => {
      const { page } = await shownDialog(host)
      const button = `[...document.querySelectorAll('button')].find((button) => button.textContent === '${label}')`
      await expect.poll(() => page.evaluate(`${button}?.disabled`)).toBe(false)
      await page.evaluate(`${button}.click()`)
    }

    // One window left means that only the desk remains.
    const gone = () => expect.poll(() => host.windows.all().length).toBe(1)

    const closing = { title: 'Close the lesson?', message: 'Its changes aren’t saved.', buttons: ['Cancel', 'Close'] }
    const answer = host.dialogs.message(closing)
    // The middle of the desk, which is 1280 by 800, turns from the desk's color to white once the
    // dialog is painted.
    await expect.poll(async () => (await display.colors([640, 400]))[0]).toBe('#ffffff')
    await display.takePicture('dialog')
    await press('Close')
    // The answer is the button's place in `buttons`: "Close" is 1 and "Cancel" is 0.
    expect(await answer).toBe(1)
    await gone()

    // Who is typing goes on typing when a message comes by itself.
    desk.focus()
    const isTypedInto = () => desk.page.evaluate('document.hasFocus()')
    await expect.poll(isTypedInto).toBe(true)
    // Dismissing goes by the parent's id, not the dialog's. It settles the promise with -1, which
    // can't be mistaken for a button.
    const left = host.dialogs.message({ ...closing, parent: desk.id })
    await shownDialog(host)
    host.dialogs.dismiss(desk.id)
    expect(await left).toBe(-1)
    await gone()

    // With `isUnasked` the dialog appears, yet the desk keeps the keyboard.
    const told = host.dialogs.message({ ...closing, isUnasked: true })
    await shownDialog(host)
    expect(await isTypedInto()).toBe(true)
    await press('Cancel')
    expect(await told).toBe(0)
    await gone()

    const filters = [{ name: 'Lessons', extensions: ['lesson'] }]
    // No file "any" exists; the path serves to start the dialog in `folder`.
    const opened = host.dialogs.openFile({ filters, defaultPath: join(folder, 'any') })
    await press('plan.lesson')
    await display.takePicture('file dialog')
    expect(await (await shownDialog(host)).page.evaluate('document.body.innerText')).not.toContain('notes.txt')
    await press('Open')
    expect(await opened).toBe(join(folder, 'plan.lesson'))
    await gone()

    const saved = host.dialogs.saveFile({ filters, defaultPath: join(folder, 'copy') })
    await press('Save')
    // The suggested name "copy" comes back with the extension of the filter added.
    expect(await saved).toBe(join(folder, 'copy.lesson'))
    await gone()

    const chosen = host.dialogs.openFolder({ title: 'Where to?' })
    ;(await shownDialog(host)).close()
    // Closing the dialog's window without a choice gives undefined.
    expect(await chosen).toBeUndefined()
  })

  hostScenario(
    'a scenario answers dialogs and reads what lies outside the windows',
    async ({ host, open, serve, folder }) => {
      // The controls find the running host by its data folder.
      const controls = connectTestControls(join(folder, 'data'))
      // The answer has to be laid ready before the dialog is asked for. It comes back as given,
      // though this scenario creates no such file.
      await controls.answerDialog('/lessons/plan.lesson')
      expect(await host.dialogs.openFile({ filters: [] })).toBe('/lessons/plan.lesson')

      host.system.notify({ title: 'Saved', message: 'The recording is in its folder' })
      host.system.openExternal('https://example.org/help')
      host.system.openExternal('file:///etc/passwd')
      host.system.openExternal('javascript:alert(1)')
      expect(await controls.notices()).toEqual([{ title: 'Saved', message: 'The recording is in its folder' }])
      // Three addresses were handed over, but just the one with https has gone out.
      expect(await controls.opened()).toEqual(['https://example.org/help'])

      const site = await serve((_, response) => response.end())
      await controls.setOffline(true)
      // The site is up and would answer, so the failure comes from the setting alone.
      await expect(host.net.request({ url: site })).rejects.toThrow('no connection')
      const window = await open('offline', 'white')
      expect(await window.page.evaluate('navigator.onLine')).toBe(false)
      await controls.setOffline(false)
      // Polled, because an open page learns of the regained connection a little later.
      await expect.poll(() => window.page.evaluate('navigator.onLine')).toBe(true)

      await writeFile(join(folder, 'photo.png'), '')
      // Attaches Playwright to the host's own browser to put a file into an input, which a script
      // in the page can't do with a path.
      const driver = await chromium.connectOverCDP(await controls.browserAddress())
      const page = driver
        .contexts()[0]!
        .pages()
        .find((found) => found.url().endsWith('offline.html'))!
      await page.setContent('<input type="file">')
      const session = await page.context().newCDPSession(page)
      // The input is fetched as a remote object, because the next command names its target by
      // `objectId`.
      const { result } = await session.send('Runtime.evaluate', { expression: `document.querySelector('input')` })
      await session.send('DOM.setFileInputFiles', { files: [join(folder, 'photo.png')], objectId: result.objectId })
      // The page's `File` doesn't reveal where it lies on the disk; the host's bridge must tell
      // it.
      const path = await page.evaluate(`host.pathOfFile(document.querySelector('input').files[0])`)
      expect(path).toBe(join(folder, 'photo.png'))
      await driver.close()
    },
  )

  hostScenario('pictures of the screen, of a part of it and of single windows', async ({ host, open, display }) => {
    await open('yellow', '#e0c020', { x: 40, y: 30, width: 200, height: 100 })
    // The window has to be painted before pictures are taken of it.
    await expect.poll(() => display.colors([50, 50])).toEqual(['#e0c020'])
    const windows = await host.capture.windows({ width: 64, height: 64 })
    const yellow = windows.find(({ name }) => name === 'yellow')!
    // The given size is a box to fit into: 200 by 100 shrinks to 64 by 32 and keeps its
    // proportions.
    expect(sizeOf(yellow.thumbnail)).toEqual([64, 32])
    expect(sizeOf(await host.capture.frame(yellow.id))).toEqual([200, 100])
    const corner = await host.capture.frame('screen', { x: 1270, y: 10, width: 50, height: 20 })
    // The part reaches from 1270 to 1320, but the screen ends at 1280, so 10 of the 50 pixels
    // remain.
    expect(sizeOf(corner)).toEqual([10, 20])
  })

  hostScenario(
    'a page prints to PDF, and main decides on the windows that it asks for',
    async ({ host, open, serve, display, folder }) => {
      const served: string[] = []
      const site = await serve((request, response) => {
        // Browsers ask for the icon by themselves, which would disturb the list of served pages.
        if (request.url !== '/favicon.ico') served.push(request.url!)
        response.setHeader('content-type', 'text/html').end(`<title>${request.url}</title>`)
      })
      const window = await open('opener', 'white', { x: 100, y: 100, alwaysOnTop: true })
      expect(Buffer.from(await window.page.toPdf()).toString('latin1', 0, 5)).toBe('%PDF-')

      const asked: string[] = []
      // Notes each request without the site's address, so that "/welcome" can be compared as it
      // stands. Allowing isn't the last word: the host still decides whether a window may show the
      // address.
      window.page.onNewWindow((url) => {
        asked.push(url.replace(site, ''))
        return url.endsWith('/unwanted') || url.endsWith('/scripted') ? 'deny' : 'allow'
      })
      // The link fills the whole window, so a click at any point of it hits. `void` keeps the
      // assignment's value from being handed back.
      await window.page.evaluate(
        `void (document.body.innerHTML = '<a target="_blank" style="position: fixed; inset: 0; background: #20a0a0">')`,
      )
      await expect.poll(() => display.colors([150, 150])).toEqual(['#20a0a0'])
      // It would run on the shell's own empty page, which may read files.
      const script = 'javascript:void(0)'
      await window.page.evaluate(
        `void (document.querySelector('a').onclick = () => void open('${script}', '_blank', 'noopener'))`,
      )
      // The window begins at 100, 100, so this point of the display lies inside it.
      display.click(150, 150)
      await expect.poll(() => asked).toContain(script)
      await window.page.evaluate(`void (document.querySelector('a').onclick = null)`)
      const mail = 'mailto:ann@example.org'
      // A lesson may link to files that it has brought. The first would be a page that can read all others.
      const files = ['file:///tmp/lesson/exercise.html', pathToFileURL(join(folder, 'plan.png')).href]
      await writeFile(join(folder, 'plan.png'), '')
      // `new URL` completes the paths with the site and leaves whole addresses as they are.
      // Waiting for each one before the next click keeps `asked` in order.
      for (const address of ['/unwanted', mail, ...files, '/welcome']) {
        await window.page.evaluate(`void (document.querySelector('a').href = '${new URL(address, site)}')`)
        display.click(150, 150)
        await expect.poll(() => asked).toContain(address)
      }
      // No window could show it.
      expect(await connectTestControls(join(folder, 'data')).opened()).toContain(mail)
      // Windows that a script opens are decided on too.
      await window.page.evaluate(
        `void (document.querySelector('a').onclick = (event) => (event.preventDefault(), open('${site}/scripted')))`,
      )
      display.click(150, 150)
      await expect.poll(() => asked).toContain('/scripted')
      const popUps = () => host.windows.all().filter(({ id }) => id.startsWith('pop-up'))
      // Of the allowed addresses two get a window: the picture from the scenario's folder and the
      // welcome page. The script, the mail address and the file from elsewhere get none.
      await expect.poll(() => popUps().map(({ page }) => page.url())).toEqual([files[1], `${site}/welcome`])
      // Exact equality also shows that the handler was asked once for each click.
      expect(asked).toEqual([script, '/unwanted', mail, ...files, '/welcome', '/scripted'])
      // The ban on scripts holds for main's own call too, not just for pages.
      await expect(host.windows.open('script', script, { kind: 'online' })).rejects.toThrow('No window may show')
      // An address may serve only once, and one that is denied not at all.
      await expect.poll(() => served).toEqual(['/welcome'])
    },
  )

  hostScenario(
    'a frame from elsewhere opens windows like the page around it, but no files',
    async ({ host, serve, display }) => {
      const color = { '/file': '#a02020', '/link': '#20a020', '/script': '#2020a0' }
      const style = (path: keyof typeof color) => `style="display: block; height: 40px; background: ${color[path]}"`
      // Three strips of 40 pixels each, one for each way to open a window, colored so that the
      // display shows when they are there.
      const frame = `<body style="margin: 0">
        <a ${style('/file')} href="file:///etc/hostname" target="_blank"></a>
        <a ${style('/link')} href="/link" target="_blank"></a>
        <div ${style('/script')} onclick="open('/script', '', 'popup')"></div>`
      const site = await serve(({ url }, response) => {
        const page = `<body style="margin: 0"><iframe src="${site.replace('127.0.0.1', 'localhost')}/frame" style="border: 0">`
        response.setHeader('content-type', 'text/html').end(url === '/' ? page : url === '/frame' ? frame : url)
      })
      const bounds = { x: 900, y: 400, width: 300, height: 200 }
      const window = await host.windows.open('framing', `${site}/`, { kind: 'online', alwaysOnTop: true, ...bounds })
      const asked: string[] = []
      window.page.onNewWindow((url) => {
        asked.push(new URL(url).pathname)
        return 'deny'
      })
      // The strips begin at 400, 440 and 480, so these points lie in their middles, in the order
      // of `color`.
      await expect.poll(() => display.colors([950, 420], [950, 460], [950, 500])).toEqual(Object.values(color))
      for (const y of [420, 460]) display.click(950, y)
      // The file's strip was clicked first, yet the link is the first to be asked about: the click
      // on the file didn't reach the handler.
      await expect.poll(() => asked).toEqual(['/link'])
      display.click(950, 500)
      await expect.poll(() => asked).toEqual(['/link', '/script'])
    },
  )
})

/**
 * Waits until a dialog exists and then until it is visible, since its window may be there before
 * it shows. It takes the first match, so callers have one dialog open at a time.
 */
async function shownDialog(host: MainHost<TestMessages, TestEvents>) {
  const find = () => host.windows.all().find(({ id }) => id.startsWith('dialog'))
  await expect.poll(find).toBeDefined()
  const dialog = find()!
  await expect.poll(() => dialog.isVisible()).toBe(true)
  return dialog
}

/** Width and height as a PNG's header tells them. */
function sizeOf(dataUrl: string): [width: number, height: number] {
  const png = Buffer.from(dataUrl.split(',')[1]!, 'base64')
  // The signature takes 8 bytes, the first chunk's length and type 4 each; width and height follow
  // at 16 and 20.
  return [png.readUInt32BE(16), png.readUInt32BE(20)]
}
