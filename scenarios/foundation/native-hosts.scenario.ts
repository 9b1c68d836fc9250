/*
 * Puts a hosted page in a frame of a container page and checks that it reaches the device through
 * the page around it. `openContainer` builds both and gives the outer page a made-up device that
 * notes its calls in the outer `native.heard`; the guest has a list of its own. The bridge's
 * server is started outside before its client inside, and the requests follow. A second frame
 * tries the same without being the guest.
 */
import type { Page } from 'playwright-core'
import { loadModule } from '../support/bundleScript.ts'
import { expect, scenario } from '../support/harness.ts'
import type { NativePage } from '../support/nativePage.ts'

declare const native: NativePage

/** The page of a mobile container, with the web application's page in a frame, both from the device itself. */
async function openContainer(page: Page) {
  // Every address of this host is answered here, so no server is needed. All three pages share one
  // origin, and only their window tells the guest from the stranger.
  await page.route('http://localhost/**', (route) => {
    const isOuter = route.request().url().endsWith('/container')
    const frames = '<iframe name="guest" src="/guest"></iframe><iframe name="stranger" src="/stranger"></iframe>'
    return route.fulfill({ contentType: 'text/html', body: `<!doctype html><body>${isOuter ? frames : ''}</body>` })
  })
  await page.goto('http://localhost/container')
  await loadModule(page, 'nativePage.ts')
  const [guest, stranger] = [page.frame('guest')!, page.frame('stranger')!]
  // The guest gets the very script that the outer page has loaded. The stranger gets none and has
  // to write its request by hand.
  const url = await page.locator('script[src*="/scenario/"]').evaluate((script) => (script as HTMLScriptElement).src)
  await guest.addScriptTag({ type: 'module', url })
  for (const frame of [page, guest]) await frame.waitForFunction(() => 'native' in window)

  await page.evaluate(() => {
    const { HostBridge, LzmaWorkerClient, heard } = native
    const lzma = LzmaWorkerClient.getInstance()
    // Gives back a function that notes the name when it is called and returns nothing.
    const note = (name: string) => () => void heard.push(name)
    Object.assign(window, {
      orvantaContainer: {
        camera: {
          getPicture: async ({ source, allowEdit }: { source: string; allowEdit: boolean }) => {
            // Fails without any reason, for the request at the end of the scenario.
            if (source === 'library') throw undefined
            return `picture${allowEdit ? ', edited' : ''}`
          },
        },
        device: { platform: 'Android', model: 'T1', version: '14', uuid: 'device-7' },
        email: { open: ({ subject }: { subject: string }) => heard.push(subject) },
        lzma: {
          compress: (...args: Parameters<typeof lzma.compress>) => {
            // Only packing is noted, so the list tells how many pieces were packed outside the
            // guest.
            heard.push('compress')
            lzma.compress(...args)
          },
          decompress: lzma.decompress,
        },
        sleep: { keepAwake: note('keepAwake'), allowSleepAgain: note('allowSleepAgain') },
        splash: { hide: note('hide') },
      },
    })
    // Started for the guest's frame alone, once the device is in place.
    HostBridge.startServer(document.querySelector<HTMLIFrameElement>('[name=guest]')!)
  })
  return { guest, stranger }
}

scenario('a hosted page uses the device of the page around it', async ({ visit }) => {
  const page = await visit()
  const { guest, stranger } = await openContainer(page)
  const heardOutside = () => page.evaluate(() => native.heard)

  await guest.evaluate(() => {
    const { AppEventBus, HostBridge, NativeServices, heard } = native
    HostBridge.startClient()
    NativeServices.lzma.init()
    NativeServices.network.init()
    NativeServices.events.onDeviceReady(() => heard.push('ready'))
    AppEventBus.bind('offlineEvent', () => heard.push('offline'))
  })
  const answers = await guest.evaluate(async () => {
    const { camera, device } = native.NativeServices
    // Three requests are under way together, and each answer has to find its own. The `true`
    // reaches the camera as `allowEdit`, hence ', edited'.
    const [picture, id, { os, machineType }] = await Promise.all([camera.takePicture(true), device.id(), device.type()])
    return [picture, id, os, machineType]
  })
  expect(answers).toEqual(['picture, edited', 'device-7', 'Android', 'tablet'])

  // 21 characters 4,000 times make 84,000, which is packed in two pieces: 'compress' is noted
  // twice.
  const text = 'Halves & quarters 🦉 '.repeat(4000)
  const unpacked = (text: string) =>
    native.Compression.compress(text).then((pieces) => native.Compression.uncompress(pieces))
  expect(await guest.evaluate(unpacked, text)).toBe(text)
  expect(await heardOutside()).toEqual(['compress', 'compress'])

  await guest.evaluate(() => {
    const { email, sleep, splash } = native.NativeServices
    void email.open({ to: ['ada@school.example'], subject: 'Fractions', body: '' })
    void sleep.keepAwake()
    void splash.hide()
  })
  // The calls weren't awaited, so the list is polled. It also keeps their order.
  await expect.poll(heardOutside).toEqual(['compress', 'compress', 'Fractions', 'keepAwake', 'hide'])

  await page.evaluate(() => {
    native.NativeServices.network.init()
    document.dispatchEvent(new Event('offline'))
  })
  // Sorted, because the order in which the two arrive doesn't matter.
  await expect.poll(() => guest.evaluate(() => native.heard.toSorted())).toEqual(['offline', 'ready'])

  // Neither another window's requests nor names that the services don't have themselves reach anything.
  await stranger.evaluate(() => {
    // Formed like a request to hide the splash screen; if it were served, 'hide' would be noted a
    // second time.
    const request = { ID: 1, type: 'splash', call: 'hide', args: [] }
    parent.postMessage(JSON.stringify(request), 'http://localhost')
  })
  const unanswered = await guest.evaluate(() => {
    const { HostBridge, NativeServices } = native
    // The first two ask for names that objects merely inherit. The third reaches the camera, which
    // fails without a reason.
    const asked = [
      HostBridge.request('constructor', 'keys', [{}]),
      HostBridge.request('camera', 'hasOwnProperty', ['takePicture']),
      NativeServices.camera.usePictureFromLibrary(),
    ]
    const later = new Promise((resolve) => setTimeout(resolve, 500, 'nothing'))
    // Whatever settles first wins, so 'nothing' after half a second means that none of the three
    // was answered or refused.
    return Promise.race([...asked, later])
  })
  // Still the five calls from before: neither the stranger nor the inherited names have added one.
  expect([unanswered, (await heardOutside()).length]).toEqual(['nothing', 5])
})
