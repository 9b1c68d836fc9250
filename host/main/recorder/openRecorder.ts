import { mkdtemp } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { Browser } from '../browser/Browser.ts'
import type { DevToolsSession } from '../browser/DevTools.ts'
import type { SwitchOptions } from '../browser/switches.ts'
import { removePatiently } from '../removePatiently.ts'
import type { CaptureSource, RecorderPage } from '../types.ts'

export interface RecorderOptions extends Omit<SwitchOptions, 'profile' | 'locale' | 'headless' | 'openPort'> {
  program: string
  /** Whether sound comes from a made-up microphone, for machines that have none. */
  hasMadeUpMicrophone: boolean
}

/** Under this name the page talks to main, and main to the page's recorder. */
const binding = 'tellMain'

/**
 * A page that gets the screen, or one window, without asking. The switches for it hold for every page of a browser, so
 * it has a browser and a profile of its own, which nobody sees and which go with it.
 */
export async function openRecorder(
  { program, hasMadeUpMicrophone, ...options }: RecorderOptions,
  url: string,
  source: CaptureSource | undefined,
): Promise<RecorderPage> {
  const folder = await mkdtemp(join(tmpdir(), 'orvanta-recorder-'))
  const browser = await Browser.start(program, folder, {
    ...options,
    profile: join(folder, 'profile'),
    // The sources are chosen by their English names.
    locale: 'en-US',
    headless: true,
    openPort: false,
    more: [
      '--auto-accept-camera-and-microphone-capture',
      ...(source ? [choice(source)] : hasMadeUpMicrophone ? ['--use-fake-device-for-media-stream'] : []),
    ],
  })
  const ended = browser.ended
    .then(() => removePatiently(folder))
    // A virus scanner may hold a file of the profile for longer. What was recorded doesn't need it.
    .catch((error) => console.warn('openRecorder -> end', error))
  const tooEarly = ended.then(() => {
    throw new Error('The browser that records has ended before it was ready')
  })
  tooEarly.catch(() => {})
  const { session } = await Promise.race([browser.firstPage, tooEarly])
  await Promise.race([load(session, url), tooEarly])
  return {
    ended,
    async call(method, ...args) {
      const { result, exceptionDetails } = await session.send('Runtime.evaluate', {
        expression: `recorder.${method}(...${JSON.stringify(args)})`,
        awaitPromise: true,
        returnByValue: true,
        userGesture: true,
      })
      if (exceptionDetails) throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text)
      return result.value
    },
    onTold(listener) {
      session.on('Runtime.bindingCalled', ({ payload }) => listener(JSON.parse(payload)))
    },
    async close() {
      await browser.quit()
      await ended
    },
  }
}

function choice({ kind, name, display }: CaptureSource): string {
  // "Entire screen", or "Screen 1" where there are several. The browser, too, begins with the first display.
  if (kind === 'screen') return `--auto-select-desktop-capture-source=${display ? `Screen ${display + 1}` : 'creen'}`
  return `--auto-select-window-capture-source-by-title=${name}`
}

async function load(session: DevToolsSession, url: string): Promise<void> {
  const loaded = new Promise<void>((resolve) => {
    session.on('Page.lifecycleEvent', ({ name }) => name === 'load' && resolve())
  })
  await Promise.all([
    session.send('Page.enable'),
    session.send('Runtime.enable'),
    session.send('Runtime.addBinding', { name: binding }),
    session.send('Runtime.runIfWaitingForDebugger'),
  ])
  await session.send('Page.navigate', { url })
  await session.send('Page.setLifecycleEventsEnabled', { enabled: true })
  await loaded
}
