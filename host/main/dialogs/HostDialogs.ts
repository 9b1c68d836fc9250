/*
 * Asks the user questions and shows notices in small windows, and turns what happens there into
 * promises. Questions go through `ask`, notices straight to `show`, which enters them in a map
 * under the window's id and opens the page. The page reaches back through the 'dialog' service,
 * which finds its question by that id and passes on the answer. Closing the window settles the
 * promise too, with undefined. File dialogs share the last folder used, so that a later one can
 * begin there.
 */
import { homedir } from 'node:os'
import { basename, dirname, resolve } from 'node:path'
import type { DialogQuestion, DialogService, DialogTexts, FileQuestion } from '../../dialogQuestions.ts'
import { Turns } from '../../Turns.ts'
import type { Display, FileFilter, Rect } from '../../types.ts'
import { centredOver, displayOf } from '../../windowRules.ts'
import { userFolder } from '../appInfo.ts'
import type { Services } from '../Services.ts'
import type { Dialogs, MessageOptions } from '../types.ts'
import type { Windows } from '../windows/Windows.ts'
import { besideWindow } from './besideWindow.ts'
import { describeNewFile, makeFolder } from './fileNames.ts'
import { nearestFolder, readFolder, usualPlaces, withExtension } from './folders.ts'

/**
 * A number is a message's button, a string a path; undefined means that the window was closed
 * without an answer.
 */
type Answer = number | string | undefined

interface OpenDialog {
  question: DialogQuestion
  parent?: string
  answer(value: Answer): void
}

export interface HostDialogsOptions {
  windows: Windows
  services: Services
  /** The address of the page that shows every dialog. */
  page: string
  /**
   * A function, so that each dialog takes the texts as they are when it is asked.
   */
  texts: () => DialogTexts
  /** The user has chosen a file or folder. */
  fileGiven(path: string): void
  /** An answer that a scenario has given beforehand. */
  preparedAnswer(): { value: Answer } | undefined
}

const NOTICE_MS = 6000

const sizes = {
  message: { width: 520, height: 220 },
  notice: { width: 340, height: 100 },
  file: { width: 760, height: 560 },
}

/** Dialogs as small windows with a page of our own. */
export class HostDialogs implements Dialogs {
  private readonly options: HostDialogsOptions
  /**
   * By window id. An entry lives from just before its window opens until that window has closed.
   */
  private readonly open = new Map<string, OpenDialog>()
  private readonly notices = new Turns()
  private count = 0
  /** Where the user found or left a file last. */
  private lastFolder = documents()

  constructor(options: HostDialogsOptions) {
    this.options = options
    options.services.provide<DialogService>('dialog', ['shell'], ({ windowId }) => this.service(windowId))
  }

  /**
   * Gives -1 when the window is closed without an answer. The parent is taken out because it
   * matters to the window, not to the page's question.
   */
  async message(options: MessageOptions): Promise<number> {
    const { parent, ...texts } = options
    const answer = await this.ask({ type: 'message', ...texts, closeText: this.options.texts().close }, parent)
    return typeof answer === 'number' ? answer : -1
  }

  async error(title: string, message: string): Promise<void> {
    await this.message({ title, message, buttons: [this.options.texts().ok] })
  }

  /** For a few seconds beside the window that floats over the desktop, which the system's own notice would cover. */
  notify({ title, message }: { title: string; message: string }): void {
    const { windows } = this.options
    const id = `notice-${++this.count}`
    const { workArea } = this.display()
    const place = besideWindow(sizes.notice, this.floating() ?? workArea, workArea)
    // The clock starts when the notice's turn comes, not when it is asked for, so waiting costs it
    // no time on screen. The timer doesn't keep the process alive. The promise from `show` settles
    // once the notice has closed.
    const show = () => {
      setTimeout(() => windows.get(id)?.close(), NOTICE_MS).unref()
      return this.show(id, { type: 'notice', title, message }, place)
    }
    this.notices.take(show).catch((error) => console.error('HostDialogs -> notify', error))
  }

  openFile(options: { parent?: string; filters: FileFilter[]; defaultPath?: string }): Promise<string | undefined> {
    return this.askPath('openFile', this.options.texts().open, options)
  }

  async saveFile(options: {
    parent?: string
    filters: FileFilter[]
    defaultPath: string
  }): Promise<string | undefined> {
    const path = await this.askPath('saveFile', this.options.texts().save, options)
    // A cancelled dialog stays undefined and gets no extension.
    return path && withExtension(path, options.filters)
  }

  openFolder(options: { parent?: string; title: string }): Promise<string | undefined> {
    return this.askPath('openFolder', options.title, { ...options, filters: [] })
  }

  dismiss(parent: string): void {
    // Closing is enough: the listener set in `show` removes the entry and settles the waiting
    // promise with undefined.
    for (const [id, dialog] of this.open) if (dialog.parent === parent) this.options.windows.get(id)?.close()
  }

  forgetFolder(): void {
    this.lastFolder = documents()
  }

  private async askPath(
    type: FileQuestion['type'],
    title: string,
    { parent, filters, defaultPath = '' }: { parent?: string; filters: FileFilter[]; defaultPath?: string },
  ): Promise<string | undefined> {
    const texts = this.options.texts()
    // A relative default path counts from the home folder: "Maths/Angles.ovl" starts in Maths
    // there, and a bare "Angles.ovl" in the home folder itself. The last folder is used only
    // without a default path.
    const start = defaultPath ? resolve(homedir(), dirname(defaultPath)) : this.lastFolder
    const [folder, places] = await Promise.all([nearestFolder(start), usualPlaces(texts)])
    const question: FileQuestion = {
      type,
      title,
      folder,
      fileName: type === 'saveFile' ? basename(defaultPath) : '',
      filters,
      places,
      texts,
    }
    const answer = await this.ask(question, parent)
    // Without a path nothing is reported, and the last folder stays as it was.
    if (typeof answer !== 'string') return undefined
    this.options.fileGiven(answer)
    // A chosen folder is remembered itself, a file by the folder that it lies in.
    this.lastFolder = type === 'openFolder' ? answer : dirname(answer)
    return answer
  }

  private async ask(question: DialogQuestion, parent: string | undefined): Promise<Answer> {
    const { windows, preparedAnswer } = this.options
    const prepared = preparedAnswer()
    // The value comes wrapped in an object, so that a prepared undefined, which stands for a
    // cancelled dialog, still differs from no prepared answer. No window opens then.
    if (prepared) return prepared.value
    const size = question.type === 'message' ? sizes.message : sizes.file
    const over = parent === undefined ? undefined : windows.get(parent)
    // A hidden parent gives no place, just like a missing one.
    const place = over?.isVisible() ? over.getBounds() : undefined
    const bounds = centredOver(size, place, windows.screen, this.display())
    return this.show(`dialog-${++this.count}`, question, bounds, parent)
  }

  /** Where the window stands that floats over the desktop, if a display shows one. */
  private floating(): Rect | undefined {
    const { windows } = this.options
    const floating = windows.all().filter((window) => window.isAlwaysOnTop())
    return floating.map((window) => window.getBounds()).find((place) => displayOf(place, windows.screen.displays()))
  }

  /**
   * The display with the floating window comes first, since the user is likely to look there;
   * otherwise it is the primary one.
   */
  private display(): Display {
    const { screen } = this.options.windows
    const floating = this.floating()
    return floating ? screen.displayOf(floating) : screen.primary()
  }

  private show(id: string, question: DialogQuestion, bounds: Rect, parent?: string): Promise<Answer> {
    const { windows, page } = this.options
    const isNotice = question.type === 'notice'
    // Notices and messages that nobody asked for must not take the keyboard from the program in
    // which the user is typing.
    const takesKeys = !isNotice && !(question.type === 'message' && question.isUnasked)
    return new Promise((resolve, reject) => {
      // Entered before the window opens, because its page may ask for the question at once and
      // `service` throws when there is none.
      this.open.set(id, { question, parent, answer: resolve })
      const look = { kind: 'shell', title: question.title, alwaysOnTop: true, hidden: true } as const
      windows.open(id, page, { ...look, ...bounds, focusable: takesKeys, skipTaskbar: isNotice }).then((window) => {
        // After an answer this runs as well, but a promise settles only once, so the answer stands
        // and undefined counts only for a plain close.
        window.onClosed(() => {
          this.open.delete(id)
          resolve(undefined)
        })
      }, reject)
    })
  }

  /**
   * The entry is looked up by the id of the calling window, so a page gets its own question and
   * can answer no other.
   */
  private service(id: string): DialogService {
    const dialog = this.open.get(id)
    if (!dialog) throw new Error('This window asks nothing')
    const { question, answer } = dialog
    return {
      question: () => question,
      list: (folder) => {
        // Only file questions have filters, so their presence tells these from messages and
        // notices, also for the type checker.
        if (!('filters' in question)) throw new Error('This dialog shows no files')
        return readFolder(folder, question.filters, question.type === 'openFolder')
      },
      describe: (folder, name) =>
        describeNewFile(folder, name, 'filters' in question ? question.filters : [], this.options.texts()),
      makeFolder: (parent, name) => makeFolder(parent, name, this.options.texts()),
      answer: (value) => {
        // The answer must come before the close, whose listener would otherwise settle the promise
        // with undefined.
        answer(value)
        this.options.windows.get(id)?.close()
      },
    }
  }
}

function documents(): string {
  return userFolder('DOCUMENTS') ?? homedir()
}
