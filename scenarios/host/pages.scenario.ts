/*
 * Opens pages of several kinds and checks how they talk with main and with each other, how they
 * survive crashes and endless work, and what foreign pages can reach. Main's side is called
 * directly, the page's side runs as source text through `page.evaluate`, and results that cross
 * between processes are mostly polled for, since they arrive later. Pages opened with `open`
 * collect what they are told in `heard`. Promises for a load, a closing or a dialog are made
 * before the act that brings it about.
 */
import { writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { describe } from 'vitest'
import type { Page } from '#host/main/windows/Page.ts'
import { bundleScript } from '../support/bundleScript.ts'
import { expect, hostScenario } from '../support/hostHarness.ts'
import { loaded } from '../support/loaded.ts'

/** Nobody is left to answer. */
function crash(page: unknown): void {
  ;(page as Page).session.send('Page.crash').catch(() => {})
}

describe('pages', () => {
  hostScenario('two pages and main share messages, events, values and windows', async ({ host, open }) => {
    const heardByMain: string[] = []
    // Main listens before any page is open, so nothing sent by the pages can come too early.
    host.messages.on('greeting', (sender, text) => heardByMain.push(`${sender.windowId} ${text}`))
    host.windows.events.on('bell', (times) => heardByMain.push(`bell ${times}`))
    const one = await open('one', 'white')
    const two = await open('two', 'white')

    // Four ways out of one page: a message to main, one straight to another window, an event for
    // everybody and a value that all can read.
    await one.page.evaluate(`
      host.send('greeting', 'hello main')
      host.sendTo('two', 'greeting', 'hello two')
      host.windows.events.emit('bell', 3)
      host.windows.shared.set('color', 'green')`)
    two.page.send('greeting', 'from main')
    // The three come by different ways, so their order is left open.
    await expect
      .poll(() => two.page.evaluate('heard'))
      .toEqual(expect.arrayContaining(['message hello two', 'event 3', 'message from main']))
    // Main's list is compared as a whole, which also shows that `hello two` went past main's own
    // `greeting` handler.
    expect(heardByMain).toEqual(['one hello main', 'bell 3'])
    expect(await two.page.evaluate('host.windows.shared.get("color")')).toBe('green')

    // Its own change shows on a page at once, before main has heard of it.
    const seen = `(() => { const two = host.windows.get('two'); two.setBounds({ x: 70 }); two.hide(); return [two.getBounds().x, two.isVisible()] })()`
    // Both values are read in the same evaluation that changes them, so no answer from main can
    // have come in between.
    expect(await one.page.evaluate(seen)).toEqual([70, false])
    await expect.poll(() => two.getBounds().x).toBe(70)

    host.app.setFlag('forceQuit', true)
    await expect.poll(() => one.page.evaluate('host.flags.forceQuit')).toBe(true)
    // A reload wipes what the page had learnt. It must get the flag and the other window's hidden
    // state again from outside.
    await Promise.all([loaded(one.page), one.page.reload()])
    expect(await one.page.evaluate('[host.flags.forceQuit, host.windows.get("two").isVisible()]')).toEqual([
      true,
      false,
    ])
  })

  hostScenario('a page that crashes comes back, and one that crashes again at once is closed', async ({ open }) => {
    const { page: other } = await open('other', 'white')
    // The mark lives only in this page's memory. A crash or a reload would lose it, so finding it
    // at the end proves that the page was left alone.
    await other.evaluate('void (window.isUntouched = true)')
    // In a process of its own, so that no other page crashes with it.
    const window = await open('fragile', 'white', { kind: 'offline' })
    const { page } = window
    // The wait begins before the crash, so that the page's return can't slip by.
    const back = loaded(page)
    crash(page)
    await back
    page.send('greeting', 'welcome back')
    // The list holds just this message because the page that came back started with an empty one.
    await expect.poll(() => page.evaluate('heard')).toEqual(['message welcome back'])
    const closed = new Promise<void>((resolve) => window.onClosed(resolve))
    // The second crash follows soon after the first, and this time the window has to close where
    // the first one brought a reload.
    crash(page)
    await closed
    expect(await other.evaluate('window.isUntouched')).toBe(true)
  })

  hostScenario('a page that draws a picture without end is closed all the same', async ({ open }) => {
    const window = await open('endless', 'white', { kind: 'offline' })
    // The browser asks a page that guards its unloading, and waits for the answer.
    window.onClose(() => true)
    // Every group uses the one below it ten times: `g1` holds 10 circles, `g2` 100, and `g8`
    // 100,000,000. A short text thus keeps the page drawing for longer than the scenario lasts.
    const groups = Array.from({ length: 8 }, (_, level) => {
      return `<g id="g${level + 1}">${`<use href="#g${level}"/>`.repeat(10)}</g>`
    })
    const drawing = `<svg xmlns="http://www.w3.org/2000/svg"><circle id="g0" r="9"/>${groups.join('')}</svg>`
    const address = `data:image/svg+xml,${encodeURIComponent(drawing)}`
    // Nobody awaits this, as the page may never answer. The catch takes the rejection that can
    // follow once the window is gone.
    window.page.evaluate(`document.body.innerHTML = '<img src="${address}">'`).catch(() => {})
    // Gives true if the page answers within a second, else false. Polling for false makes sure
    // that the page is really stuck before the window is closed.
    const answers = () =>
      Promise.race([window.page.evaluate('true'), new Promise((resolve) => setTimeout(resolve, 1000, false))])
    await expect.poll(answers, { timeout: 30_000 }).toBe(false)
    const closed = new Promise<void>((resolve) => window.onClosed(resolve))
    // The interruption comes before the closing, because a page that is still drawing can't answer
    // the question whether it may be left.
    window.page.interrupt()
    window.close()
    await closed
  })

  hostScenario(
    'a page that crashes before its first document has come shows it all the same',
    async ({ host, open }) => {
      // This page only lends its address, so that a window can be opened by `host.windows.open`
      // without the help of `open`.
      const { page: first } = await open('first', 'white')
      const { page } = await host.windows.open('early', first.url(), { kind: 'offline' })
      // There is no wait for `loaded` between opening and crashing, so the crash can strike before
      // the document is there.
      crash(page)
      // The message is sent while the page is down and must be kept until there is a document that
      // hears it.
      page.send('greeting', 'welcome')
      await expect.poll(() => page.evaluate('heard')).toEqual(['message welcome'])
    },
  )

  hostScenario('a page’s worker runs without anybody else’s help', async ({ open }) => {
    const { page } = await open('busy', 'white')
    // The worker's code comes from a blob, so no server or file is involved. After ten seconds the
    // promise gives `stuck`, which makes a failure readable instead of endless.
    const answer = `new Promise((resolve) => {
      const worker = new Worker(URL.createObjectURL(new Blob(['postMessage("at work")'])))
      worker.onmessage = ({ data }) => resolve(data)
      setTimeout(resolve, 10000, 'stuck')
    })`
    expect(await page.evaluate(answer)).toBe('at work')
  })

  hostScenario(
    'a service answers the kinds of pages that it is for, and tells why it failed',
    async ({ host, open }) => {
      // The list names the kinds of pages that may ask. The function gets the caller, so
      // `windowId` comes from the host and not from anything the page says.
      host.services.provide('files', ['shell'], ({ windowId }) => ({
        async read(name: string) {
          if (name === 'secret') throw new Error('This file is locked')
          return `${name} for ${windowId}`
        },
      }))
      const ours = await open('ours', 'white')
      const lesson = await open('lesson', 'white', { kind: 'offline' })
      // An error is turned into its message, so that answers and refusals can both be compared as
      // text.
      const ask = (name: string) => `host.service('files').read('${name}').catch((error) => error.message)`
      expect(await ours.page.evaluate(ask('plan'))).toBe('plan for ours')
      expect(await ours.page.evaluate(ask('secret'))).toBe('This file is locked')
      // Every object inherits a `constructor`. Calling it must fail like any unknown method, so a
      // service may not look names up along the prototype chain.
      expect(await ours.page.evaluate(`host.service('files').constructor().catch((error) => error.message)`)).toMatch(
        'has no',
      )
      expect(await lesson.page.evaluate(ask('plan'))).toBe('This page has no service "files"')
    },
  )

  hostScenario(
    'a foreign page finds no way to main, neither in a frame nor in place of ours',
    async ({ open, serve }) => {
      const site = await serve((_, response) =>
        response.setHeader('content-type', 'text/html').end('<title>foreign</title>'),
      )
      // `getOwnPropertyNames` also lists properties that are not enumerable, which a plain loop
      // over the window would miss.
      const traces = `Object.getOwnPropertyNames(window).filter((name) => /host[0-9a-f]{8}|desktopHost/.test(name))`
      const window = await open('victim', 'white')
      // One trace is expected on a page of ours. This shows that the search finds something at
      // all, without which the empty lists below would prove nothing.
      expect(await window.page.evaluate(traces)).toEqual(['desktopHostPort'])
      // The first frame has an origin of its own, the second shares that of the page. Each runs
      // the search in itself and posts the result. Both listeners hear both messages, so
      // `event.source` tells whose answer it is.
      const inFrames = await window.page.evaluate(`Promise.all(
        ['allow-scripts', 'allow-scripts allow-same-origin'].map((sandbox) => new Promise((resolve) => {
          const frame = document.createElement('iframe')
          addEventListener('message', (event) => event.source === frame.contentWindow && resolve(event.data))
          frame.sandbox = sandbox
          frame.srcdoc = "<script>parent.postMessage(" + ${JSON.stringify(traces)} + ", '*')</" + "script>"
          document.body.append(frame)
        })))`)
      expect(inFrames).toEqual([[], []])

      await Promise.all([loaded(window.page), window.page.evaluate(`void (location.href = '${site}/')`)])
      // The title proves that the foreign page has taken the window's place. Anything after it
      // would be a trace that stayed behind.
      expect(await window.page.evaluate(`[document.title, ...${traces}]`)).toEqual(['foreign'])
    },
  )

  hostScenario(
    'a window that a foreign page opens while main waits for its own stays that page’s',
    async ({ host, open, serve, display }) => {
      const site = await serve((request, response) => {
        // A pop-up needs a user's click, which `display` gives later. The window is kept in the
        // global `opened`, so that the scenario can read its text afterwards.
        const asks = `addEventListener('click', () => (opened = open('/theirs', '', 'popup,left=700,width=200,height=200')))`
        const body = request.url === '/theirs' ? 'theirs' : `<body bgcolor="#40a060"><script>${asks}</script>`
        response.setHeader('content-type', 'text/html').end(body)
      })
      // Placed far from the foreign window, so that it doesn't lie under the click at 100, 100.
      const busy = await open('busy opener', 'white', { x: 1000, y: 600, width: 100, height: 100 })
      const foreign = await host.windows.open('foreign', site, { kind: 'online', x: 0, y: 0, width: 200, height: 200 })
      await expect.poll(() => display.colors([100, 100])).toEqual(['#40a060'])

      // Main's own window comes by way of a page of ours, which lets the foreign one be first.
      const freed = busy.page.evaluate('{ const end = Date.now() + 1000; while (Date.now() < end); }')
      // Not awaited yet: the click has to fall while main is still waiting for this window.
      const ours = open('ours too', '#a04060', { x: 300, y: 300, width: 300, height: 200 })
      display.click(100, 100)
      await Promise.all([freed, ours])
      await expect.poll(() => foreign.page.evaluate('opened.document.body.innerText')).toBe('theirs')
      // The window spans 300 to 600 across and 300 to 500 down, so these points lie just inside
      // two opposite corners. `theirs` begins at 700 and can't cover them.
      await expect.poll(() => display.colors([310, 310], [590, 490])).toEqual(['#a04060', '#a04060'])
    },
  )

  hostScenario(
    "a bridge script stands before a site's own scripts, which see only what it shows",
    async ({ host, folder, serve }) => {
      // Runs while the site's page is being read and writes down what it sees. The title is
      // `function` alone only if `greet` was already there and no trace of the host was.
      const script = `<script>
        const traces = Object.getOwnPropertyNames(window).filter((name) => /host[0-9a-f]{8}|desktopHost/.test(name))
        document.title = [typeof greet, ...traces]
      </script>`
      const site = await serve((_, response) => response.setHeader('content-type', 'text/html').end(script))
      const bridge = join(folder, 'bridge.js')
      await writeFile(bridge, await bundleScript('hostBridge.ts'))
      const heard: string[] = []
      host.messages.on('greeting', (sender, text) => heard.push(`${sender.kind} ${text}`), ['online'])
      // Registered without a list of kinds, so its text must not turn up for the `online` page.
      host.messages.on('greeting', () => heard.push('not meant for sites'))
      const window = await host.windows.open('site', `${site}/`, { kind: 'online', bridge, bridgeOrigins: [site] })
      await loaded(window.page)
      expect(await window.page.evaluate('document.title')).toBe('function')
      await window.page.evaluate('greet("from the site")')
      await expect.poll(() => heard).toEqual(['online from the site'])

      // A site can reach into the bridge's own words. What it makes of them changes nothing for the other pages.
      host.windows.shared.set('tenant', 'https://school.example')
      const forged = { type: 'share', key: 'tenant', value: 'https://thief.example', write: 1 }
      // For the length of one `greet`, anything the bridge turns into text with the page's
      // `JSON.stringify` becomes the forged message. The function is then put back and `again` is
      // sent as a marker.
      const forge = `{
        const { stringify } = JSON
        JSON.stringify = () => ${JSON.stringify(JSON.stringify(forged))}
        greet('')
        JSON.stringify = stringify
        greet('again')
      }`
      await window.page.evaluate(forge)
      // The marker was sent after the forged message, so its arrival is the moment to look at
      // `tenant`. The first `greet` leaves no entry.
      await expect.poll(() => heard).toEqual(['online from the site', 'online again'])
      expect(host.windows.shared.get('tenant')).toBe('https://school.example')

      // The page of a running session shares values, but not this one.
      const session = await host.windows.open('session', `${site}/`, { kind: 'session', bridge, bridgeOrigins: [site] })
      await loaded(session.page)
      await session.page.evaluate(forge)
      // Only the count matters here: the marker from this second page adds one entry to the two
      // before.
      await expect.poll(() => heard.length).toBe(3)
      expect(host.windows.shared.get('tenant')).toBe('https://school.example')
    },
  )

  hostScenario('main decides whether a window closes and whether a page may leave', async ({ open, host, display }) => {
    // The host would end with its last window.
    await open('lasting', 'white', { hidden: true })
    const window = await open('kept', '#102030', { x: 0, y: 0, width: 300, height: 200, frame: true })
    const asked: string[] = []
    let mayClose = false
    // `push` returns the new length, which is above 0, so the expression notes the question and
    // then gives `mayClose` as the answer.
    window.onClose(() => asked.push('close') > 0 && mayClose)
    await expect.poll(() => display.colors([100, 100])).toEqual(['#102030'])
    // The last button of the window manager's title bar.
    const pressClose = () => display.click(290, 9)
    pressClose()
    await expect.poll(() => asked).toEqual(['close'])
    // The refused window must still be the same object, not a new one under the old name.
    expect(host.windows.get('kept')).toBe(window)
    mayClose = true
    // While the browser is still taking back the first attempt, it doesn't hear another one.
    const isKept = () => {
      pressClose()
      return host.windows.get('kept') !== undefined
    }
    await expect.poll(isKept, { interval: 500 }).toBe(false)

    const guarded = await open('guarded', 'white')
    let decision: 'allow' | 'cancel' = 'cancel'
    // `decision` is read at each question, so changing the variable later changes the answer
    // without a new handler.
    guarded.page.onUnload(() => {
      asked.push('unload')
      return decision
    })
    await guarded.page.evaluate(`void addEventListener('beforeunload', (event) => event.preventDefault())`)
    guarded.close()
    await expect.poll(() => asked).toContain('unload')
    // A page that still answers with its title has survived the refused closing.
    expect(await guarded.page.evaluate('document.title')).toBe('guarded')
    decision = 'allow'
    guarded.close()
    await expect.poll(() => host.windows.get('guarded') === undefined).toBe(true)

    // Of a page on which main has no say, the browser asks its user.
    const form = await open('form', '#203040', { x: 0, y: 0, width: 300, height: 200, frame: true })
    await form.page.evaluate(`void addEventListener('beforeunload', (event) => event.preventDefault())`)
    await expect.poll(() => display.colors([100, 100])).toEqual(['#203040'])
    const { session } = form.page as unknown as Page
    // The listener is in place before the click. The answer has to wait for the dialog, as there
    // is nothing to accept before it opens.
    const question = new Promise((resolve) => session.on('Page.javascriptDialogOpening', resolve))
    pressClose()
    await question
    // For a question about leaving, accepting means to leave, so the window may close.
    await session.send('Page.handleJavaScriptDialog', { accept: true })
    await expect.poll(() => host.windows.get('form')).toBeUndefined()
  })
})
