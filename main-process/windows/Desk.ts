import os from 'node:os'
import { join } from 'node:path'
import { FileSystemUtils } from '#common/files/FileSystemUtils.ts'
import { logService } from '#common/LogService.ts'
import type { Messages } from '#common/shell/messages.ts'
import { restUrl } from '#common/shell/restUrl.ts'
import { WINDOW_ID } from '#common/shell/windowId.ts'
import { OWN_PAGES } from '#host/main/ownPages.ts'
import type { HostWindow } from '#host/main/types.ts'
import { Turns } from '#host/Turns.ts'
import type { ShellUser } from '#renderer-process/services/userService.ts'
import type { Recorder } from '../services/recorder/Recorder.ts'
import type { Shell } from '../shell.ts'
import { writeWork } from './openWork.ts'

/** What the wheel tells of sign-ins, and asks before them. */
export interface DeskService {
  /**
   * Gives the desk to whoever has signed in at the wheel or, `isOnPage`, in the web application's own window. False when
   * the teacher before stays with what she has typed there, or has signed in to save it.
   */
  handOver(userId: string, isOnPage?: boolean): Promise<boolean>
  /** Before a sign-out. False when the teacher stays with what she has typed. */
  leave(): Promise<boolean>
  /** The school has ended the sign-in by itself. */
  pause(): void
  /** Who has signed in last, unless she has signed out. While the desk changes hands it waits for the outcome. */
  getTeacher(): Promise<string | undefined>
  /** Whose things the shell shows and keeps now. */
  getOwner(): string | undefined
  /** For half a day nobody has come in by the sign-in that the wheel keeps: whoever comes now may be a colleague. */
  isLeftBehind(): boolean
}

/** Something that the shell remembers. What was made while nobody was signed in has no owner, and is everybody's. */
export interface Owned {
  owner?: string
  /** Somebody else has thrown it away: only its owner is still offered it. */
  isRefused?: boolean
}

/** No class session lasts longer without its teacher. In seconds. */
const LONGEST_ABSENCE = 12 * 60 * 60

/** What outlasts the shell. */
interface Kept {
  /** All who have ever signed in on this computer. */
  teachers: string[]
  /** Who has done so last, unless she has signed out. */
  last?: string
}

/**
 * Knows whose desk it is: who is signed in, and whose work the windows hold. This is the one way from a teacher to the
 * next: it asks about what was typed at the school, has the rest kept for its teacher, and closes it. Whose sign-in has
 * only ended finds all of it again, as long as nobody else comes.
 */
export class Desk implements DeskService {
  /** Whoever opens the web application says how its windows are left: all, or those that are meant. */
  closeWebApp = async (_isMeant?: (window: object) => boolean): Promise<boolean> => true
  /** What films the screen, whoever sits before it. */
  recorder: Pick<Recorder, 'work' | 'release'> | undefined
  private readonly shell: Pick<Shell, 'app' | 'dialogs' | 'net' | 'windows'>
  private readonly turns = new Turns()
  /** Who has signed in last. */
  private teacher: string | undefined
  private isSignedIn = false
  /** The wheel can still sign in who was the last, once the school answers. */
  private hasKeptSignIn = false
  /** When it was last used, by a clock that nobody sets and that goes on while the computer sleeps. */
  private usedAt = 0
  /**
   * Whose work lies in a window, or is being recorded, since her sign-in has ended. What was begun after that is
   * whoever's signs in next.
   */
  private readonly left = new WeakMap<object, string>()

  private kept: Kept

  constructor(shell: Pick<Shell, 'app' | 'dialogs' | 'net' | 'windows'>) {
    this.shell = shell
    this.kept = this.readKept()
  }

  /**
   * Who is signed in. Without a sign-in, as where there is no network, it is still whose sign-in is kept here; and a
   * computer that nobody else has ever signed in to is its only teacher's, until she signs out.
   */
  getOwner(): string | undefined {
    return this.present ?? (this.kept.teachers.length === 1 ? this.kept.last : undefined)
  }

  isLeftBehind(): boolean {
    return os.uptime() - this.usedAt > LONGEST_ABSENCE
  }

  private get present(): string | undefined {
    if (this.isSignedIn) return this.teacher
    return this.hasKeptSignIn ? this.kept.last : undefined
  }

  /** Who made what this window holds. */
  getHolder(windowId: string): string | undefined {
    const window = this.shell.windows.get(windowId)
    return (window && this.left.get(window)) ?? this.getOwner()
  }

  /** Whether it may be shown. */
  readonly isOwn = ({ owner }: Owned): boolean => owner === undefined || owner === this.getOwner()

  /** While nobody is signed in, it may be anybody who asks for the work that a crash has left. */
  readonly isOthers = ({ owner, isRefused }: Owned): boolean =>
    (this.getOwner() !== undefined || isRefused === true) && !this.isOwn({ owner })

  handOver(next: string, isOnPage = false): Promise<boolean> {
    return this.turns.take(async () => {
      if (next !== this.teacher) {
        this.leaveWork()
        // Nothing of the next one's screen may come into it, also when the first one stays after all.
        if (this.holdsOthers(this.recorder?.work, next)) await this.recorder?.release()
        this.pause()
        if (isOnPage) this.release(WINDOW_ID.ORVANTA)
        const isOthers = (window: object) => this.holdsOthers(window, next)
        if (this.webWindows.some(isOthers) && !((await this.closeWebApp(isOthers)) && (await this.hasSignedIn(next))))
          return false
        await this.closeBuilderOfOthers(next)
        this.clear(next)
      }
      this.teacher = next
      this.isSignedIn = true
      this.keep({ teachers: [...new Set([...this.kept.teachers, next])], last: next })
      return true
    })
  }

  leave(): Promise<boolean> {
    return this.turns.take(async () => {
      if (!(await this.closeWebApp())) return false
      await this.recorder?.release()
      this.pause()
      // The wheel has asked about what was open in it before.
      await this.closeBuilderOfOthers()
      this.clear()
      this.teacher = undefined
      this.keep({ teachers: this.kept.teachers })
      return true
    })
  }

  pause(): void {
    this.leaveWork()
    this.isSignedIn = false
  }

  /** The wheel tells whether it has a sign-in that the school may still accept. */
  noteKeptSignIn(isKept: boolean): void {
    if (!isKept && !this.isSignedIn) this.leaveWork()
    this.hasKeptSignIn = isKept
    this.usedAt = os.uptime()
  }

  getTeacher(): Promise<string | undefined> {
    return this.turns.take(async () => this.teacher)
  }

  /** The window is empty. */
  release(id: string): void {
    const window = this.shell.windows.get(id)
    if (window) this.left.delete(window)
  }

  private leaveWork(): void {
    const { present } = this
    if (!present) return
    const ids = [WINDOW_ID.WHITEBOARD, WINDOW_ID.BUILDER]
    for (const work of [...this.webWindows, ...ids.map((id) => this.shell.windows.get(id)), this.recorder?.work])
      if (work) this.left.set(work, present)
  }

  /** The web application's own, and those that it has opened beside it. */
  private get webWindows(): HostWindow<Messages>[] {
    return this.shell.windows.all().filter(({ page }) => page.kind === 'online')
  }

  /** A colleague can't answer for her changes: they stay in her working copy, which she is offered as after a crash. */
  private async closeBuilderOfOthers(next?: string): Promise<void> {
    const builder = this.shell.windows.get(WINDOW_ID.BUILDER)
    if (!this.holdsOthers(builder, next)) return
    // She may have left it with a question.
    this.shell.dialogs.dismiss(builder.id)
    await writeWork(builder)
    builder.close()
  }

  /** The first one may have signed in on her page, which ends the next one's sign-in. */
  private async hasSignedIn(userId: string): Promise<boolean> {
    const { tenant } = this.shell.windows.shared.get('user') as ShellUser
    const { body } = await this.shell.net.request({ method: 'POST', url: restUrl(tenant, 'login/user') })
    return (body as { data?: Partial<ShellUser> } | null)?.data?.id === userId
  }

  private holdsOthers<Work extends object>(work: Work | undefined, next?: string): work is Work {
    const holder = work && this.left.get(work)
    return holder !== undefined && holder !== next
  }

  /** Has the wheel put away what isn't the next one's; without one, everything. */
  private clear(next?: string): void {
    const { windows } = this.shell
    const whiteboard = windows.get(WINDOW_ID.WHITEBOARD)
    const isCleared = next === undefined ? whiteboard : this.holdsOthers(whiteboard, next)
    const ids = isCleared ? [WINDOW_ID.WHITEBOARD] : []
    windows.get('wheel')?.page.send('desk-clearing', this.teacher === undefined ? ids : [...ids, WINDOW_ID.SESSION])
    if (this.teacher !== undefined) this.shell.dialogs.forgetFolder()
  }

  private get file(): string {
    return join(this.shell.app.info.paths.userData, 'desk.json')
  }

  private readKept(): Kept {
    try {
      const { teachers, last } = JSON.parse(FileSystemUtils.readFileSync(this.file, 'utf8')) as Partial<Kept>
      return { teachers: Array.isArray(teachers) ? teachers : [], last }
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code !== 'ENOENT') logService.warn('Desk -> readKept', error)
      return { teachers: [] }
    }
  }

  private keep(kept: Kept): void {
    if (JSON.stringify(kept) === JSON.stringify(this.kept)) return
    this.kept = kept
    FileSystemUtils.writeJSONFile(this.file, kept).catch((error) => logService.error('Desk -> keep', error))
  }
}

export function registerDesk({ messages, services }: Pick<Shell, 'messages' | 'services'>, desk: Desk): void {
  services.provide<DeskService>('desk', ['shell'], () => desk)
  messages.on('whiteboard-exit', () => desk.release(WINDOW_ID.WHITEBOARD), OWN_PAGES)
  messages.on('sign-in-kept', (_, isKept) => desk.noteKeptSignIn(isKept), ['shell'])
}
