import { randomUUID } from 'node:crypto'
import { copyFile, mkdir } from 'node:fs/promises'
import { homedir } from 'node:os'
import { basename, dirname, join } from 'node:path'
import type { Protocol } from 'devtools-protocol'
import { Turns } from '../../Turns.ts'
import { userFolder } from '../appInfo.ts'
import type { DevToolsSession } from '../browser/DevTools.ts'
import { freePath } from '../freePath.ts'
import { type BrowserNet, SILENCE } from '../net/BrowserNet.ts'
import { removePatiently } from '../removePatiently.ts'
import { renamePatiently } from '../renamePatiently.ts'
import { safeName } from '../safeName.ts'
import type { Page } from './Page.ts'

interface Download {
  page: Page | undefined
  fileName: string
  place: Place
  silence?: NodeJS.Timeout
}

/** Tells the path of a file, once it has arrived. */
type Place = (fileName: string) => string | Promise<string>

/** Files that pages download. They arrive in a folder of our own and move to their place when they are whole. */
export class Downloads {
  private readonly arrivals: string
  private readonly net: BrowserNet
  private readonly pageOfFrame: (frameId: string) => Page | undefined
  private readonly running = new Map<string, Download>()
  /** Of two files of one name, each gets its own. */
  private readonly moves = new Turns()

  constructor(arrivals: string, net: BrowserNet, pageOfFrame: (frameId: string) => Page | undefined) {
    this.arrivals = arrivals
    this.net = net
    this.pageOfFrame = pageOfFrame
  }

  /** What the last quit has cut off arrives no more. Nothing may be running yet. */
  async prepare(): Promise<void> {
    await removePatiently(this.arrivals)
    await mkdir(this.arrivals, { recursive: true })
  }

  watch(browser: DevToolsSession): void {
    browser.on('Browser.downloadWillBegin', (event) => {
      this.begin(event)
      this.awaitMore(browser, event.guid)
    })
    browser.on('Browser.downloadProgress', ({ guid, state }) => {
      if (state === 'inProgress') this.awaitMore(browser, guid)
      else this.end(guid, state).catch((error) => console.error('Downloads -> end', error))
    })
    browser.tell('Browser.setDownloadBehavior', {
      behavior: 'allowAndName',
      downloadPath: this.arrivals,
      eventsEnabled: true,
    })
  }

  /** For what the browser itself would rather show than keep. */
  async fetch(page: Page, url: string): Promise<void> {
    const place = takePlace(page)
    let fileName = ''
    const arriving = this.net.download(url, (suggested) => {
      fileName = safeName(suggested)
      return join(this.arrivals, randomUUID())
    })
    await this.deliver(page, arriving, () => place(fileName))
  }

  private begin({ frameId, guid, suggestedFilename }: Protocol.Browser.DownloadWillBeginEvent): void {
    const page = this.pageOfFrame(frameId)?.takeDownload()
    this.running.set(guid, { page, fileName: safeName(suggestedFilename), place: takePlace(page) })
  }

  /** The browser itself would wait for minutes for what the network has swallowed. */
  private awaitMore(browser: DevToolsSession, guid: string): void {
    const download = this.running.get(guid)
    if (!download) return
    clearTimeout(download.silence)
    download.silence = setTimeout(() => browser.tell('Browser.cancelDownload', { guid }), SILENCE).unref()
  }

  private async end(guid: string, state: 'completed' | 'canceled'): Promise<void> {
    const download = this.running.get(guid)
    this.running.delete(guid)
    const arrived = join(this.arrivals, guid)
    if (!download || state === 'canceled') await removePatiently(arrived)
    if (!download) return
    const { page, fileName, place, silence } = download
    clearTimeout(silence)
    if (state === 'canceled') page?.downloaded({ fileName, path: await place(fileName), state })
    else await this.deliver(page, Promise.resolve(arrived), () => place(fileName))
  }

  /** Takes what has arrived to its place. The page hears how it ended, also when there is no room or the way has broken off. */
  private async deliver(
    page: Page | undefined,
    arriving: Promise<string>,
    place: () => ReturnType<Place>,
  ): Promise<void> {
    let path = ''
    try {
      const arrived = await arriving
      await this.moves.take(async () => {
        path = await place()
        await move(arrived, path)
      })
      page?.downloaded({ fileName: basename(path), path, state: 'completed' })
    } catch (error) {
      page?.downloaded({ fileName: basename(path), path, state: 'canceled' })
      throw error
    }
  }
}

/** In the folder that was set for the page's next download, else among the user's downloads. */
function takePlace(page: Page | undefined): Place {
  const downloadFolder = page?.downloadFolder
  if (page) page.downloadFolder = undefined
  return (name) => (downloadFolder === undefined ? freePath(downloadsFolder(), name) : join(downloadFolder, name))
}

function downloadsFolder(): string {
  return userFolder('DOWNLOAD') ?? join(homedir(), 'Downloads')
}

async function move(from: string, to: string): Promise<void> {
  try {
    await mkdir(dirname(to), { recursive: true })
    await renamePatiently(from, to)
  } catch (error) {
    // The goal may lie on another disk.
    if ((error as NodeJS.ErrnoException).code === 'EXDEV') await copyFile(from, to)
    else throw error
  } finally {
    await removePatiently(from)
  }
}
