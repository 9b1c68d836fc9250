/*
 * Joins the pages to screen capture and to the store of saved captures. One `CaptureStore` serves
 * the filmstrip and the recorder, so both work on the same entries. Pages send pictures as
 * messages and get their answers as messages, while the `capture` and `filmstrip` services offer
 * direct calls to shell pages. Messages can come from any page, so their handlers check the
 * sender's kind themselves.
 */
import { logService } from '#common/LogService.ts'
import { i18n } from '#common/shell/i18n.ts'
import { insertImage } from '#common/shell/insertImage.ts'
import { WINDOW_ID } from '#common/shell/windowId.ts'
import { isWindowOnTop, wheelDisplay } from '#common/shell/windowUtils.ts'
import { cropPng } from '#host/main/capture/pictures.ts'
import type { CaptureSource } from '#host/main/types.ts'
import { toPixels } from '#host/pixels.ts'
import type { Rect, Size } from '#host/types.ts'
import type { Shell } from '../../shell.ts'
import type { Desk } from '../../windows/Desk.ts'
import { NotificationService } from '../NotificationService.ts'
import { serveRecorder } from '../recorder/serveRecorder.ts'
import { CaptureStore } from './CaptureStore.ts'
import { type CaptureWindows, openCaptureWindow } from './captureWindows.ts'
import { serveCardPictures } from './cardPictures.ts'

const source = 'main-process/services/captures'
const prefix = 'data:image/png;base64,'

/** Still pictures for the shell's pages. */
export interface CaptureService extends CaptureWindows {
  /** The display on which the wheel stands, or a part of the desktop, as PNG data URL. */
  screen(area?: Rect): Promise<string>
  windows(thumbnail: Size): Promise<CaptureSource[]>
  frame(sourceId: string): Promise<string>
}

/** What pages may do with the saved captures. They know them by file name. */
export interface FilmstripService {
  remove(filename: string): Promise<void>
  /** Shows it in the user's own program. */
  open(filename: string): Promise<void>
  openFolder(): Promise<void>
  /** Puts a picture on the current card of the lesson on top. */
  insertInLesson(filename: string): Promise<void>
}

export function registerCaptures(shell: Shell, desk: Desk): void {
  const store = new CaptureStore(shell.app.info, desk)
  serveFilmstrip(shell, store)
  desk.recorder = serveRecorder(shell, store)
  serveCardPictures(shell, store.folder)
  const { capture, services, windows } = shell
  // Without an area the bounds of the whole display are taken. The same function supplies the
  // still picture behind the capture windows.
  const screen = (area?: Rect) => {
    const display = wheelDisplay(windows)
    return capture.frame('screen', toPixels(area ?? display.bounds, display))
  }
  // Made once, so that all callers share the backgrounds; only the window id differs for each
  // caller, and `background()` looks up the picture by it.
  const captureWindows = openCaptureWindow(shell, screen)
  services.provide<CaptureService>('capture', ['shell'], ({ windowId }) => ({
    screen,
    windows: (thumbnail) => capture.windows(thumbnail),
    frame: (sourceId) => capture.frame(sourceId),
    ...captureWindows(windowId),
  }))
}

function serveFilmstrip(shell: Shell, store: CaptureStore): void {
  const { messages, services, system, windows } = shell
  const notifications = new NotificationService(shell)

  // A failed write is logged and notified here instead of being thrown, so a crop still reaches
  // its page when it couldn't be stored.
  async function save(picture: Buffer): Promise<void> {
    try {
      await store.savePicture(picture)
      windows.get('wheel')?.page.send('capture-stored')
    } catch (error) {
      logService.error(`${source} -> save`, error)
      notifications.notify(i18n.notifications.captureNotSaved)
    }
  }

  messages.on('capture-store', (sender, dataUrl) => {
    if (sender.kind === 'shell' && dataUrl.startsWith(prefix)) void save(readDataUrl(dataUrl))
  })
  messages.on('capture-crop', async (sender, dataUrl, { left, top, width, height }) => {
    if (sender.kind !== 'shell') return
    // Stays empty when cutting fails; the page is answered either way.
    let picture = ''
    try {
      // The picture has more pixels than the screen has places where these are small.
      const { scaleFactor: scale } = wheelDisplay(windows)
      // At a scale factor of 1.5, a left of 30 and a width of 20 become 45 and 30 pixels.
      const area = { x: left * scale, y: top * scale, width: width * scale, height: height * scale }
      const cropped = await cropPng(readDataUrl(dataUrl), area)
      // Set before saving, since the answer doesn't depend on the file.
      picture = prefix + cropped.toString('base64')
      await save(cropped)
    } catch (error) {
      logService.error(`${source} -> capture-crop`, error)
    }
    sender.send('capture-cropped', picture)
  })
  messages.on('filmstrip-request', async (sender, limit, type) => {
    if (sender.kind !== 'shell') return
    // Null has to become undefined for the store's default limit to apply: `slice(0, null)` would
    // give an empty list.
    const entries = await store.list(limit ?? undefined, type ?? undefined).catch((error) => {
      logService.error(`${source} -> filmstrip-request`, error)
      return []
    })
    sender.send('filmstrip', entries)
  })
  services.provide<FilmstripService>('filmstrip', ['shell'], () => ({
    remove: (filename) => store.remove(filename),
    // Names go through `pathOf`, which refuses whatever isn't in the store's folder listing, so a
    // page can't have another file opened.
    open: async (filename) => system.openFile(await store.pathOf(filename)),
    openFolder: async () => system.openFolder(await store.ensureFolder()),
    insertInLesson: async (filename) => {
      const filePath = await store.pathOf(filename)
      // The builder is asked first and wins if both windows count as on top.
      const lesson = [WINDOW_ID.BUILDER, WINDOW_ID.WHITEBOARD].find((id) => isWindowOnTop(id, windows))
      if (!lesson) throw new Error('No lesson is open that could take the picture')
      insertImage(lesson, filePath, windows)
    },
  }))
}

/**
 * Drops as many characters as the prefix has, 22, and decodes the rest. The prefix itself isn't
 * compared here.
 */
function readDataUrl(dataUrl: string): Buffer {
  return Buffer.from(dataUrl.slice(prefix.length), 'base64')
}
