import { copyFile, mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { seedDemoSchool } from '#tenant-server/src/seed/demoSchool.ts'
import { type RunningServer, type ServerOptions, start } from '#tenant-server/src/server.ts'
import { buildFolder } from '../../scripts/folders.mjs'
import { SCHOOL_HOST } from './launchBrowser.ts'

/** Of everybody in the demo school. */
export const PASSWORD = 'marble42'

/** For so long the school keeps the place of who has lost the connection; a busy machine needs seconds for a reload. */
export const LEAVE_TIME = 12_000

/** The demo school of a story: its server can be stopped and started again on the same data, and its clock set. */
export class StorySchool {
  server!: RunningServer
  private isRunning = false
  private clockOffset = 0
  private keptOffset = 0
  private readonly folder: string
  private readonly options: ServerOptions

  private constructor(folder: string, options: ServerOptions) {
    this.folder = folder
    this.options = options
  }

  static async open(options: ServerOptions): Promise<StorySchool> {
    const school = new StorySchool(await mkdtemp(join(tmpdir(), 'orvanta-story-')), options)
    await school.start()
    await seedDemoSchool({ ...school.server, password: PASSWORD, passwordCost: 4 })
    return school
  }

  get url(): string {
    return this.server.url
  }

  /** As other devices reach it. */
  get remoteUrl(): string {
    return this.url.replace('localhost', SCHOOL_HOST)
  }

  get db(): RunningServer['db'] {
    return this.server.db
  }

  get files(): RunningServer['files'] {
    return this.server.files
  }

  readonly now = (): number => Date.now() + this.clockOffset

  /** The clock runs on from there. Sign-ins end when it jumps by more than their idle time. */
  setClock(time: number | Date): void {
    this.clockOffset = Number(time) - Date.now()
  }

  /** After a stop, at the same address. */
  async start(): Promise<void> {
    this.server = await start({
      file: this.path('school.sqlite'),
      port: this.server && Number(new URL(this.url).port),
      webFolder: join(buildFolder, 'plugins/orvanta'),
      now: this.now,
      passwordCost: 4,
      developmentControls: true,
      leaveTime: LEAVE_TIME,
      ...this.options,
    })
    this.isRunning = true
  }

  async stop(): Promise<void> {
    if (!this.isRunning) return
    this.isRunning = false
    await this.server.close()
  }

  async restart(): Promise<void> {
    await this.stop()
    await this.start()
  }

  /** Keeps data and clock for `bringBack`: before each story, and by whoever has added what all stories of a file share. */
  async keep(): Promise<void> {
    await rm(this.path('kept.sqlite'), { force: true })
    this.db.run('VACUUM INTO ?', this.path('kept.sqlite'))
    this.keptOffset = this.clockOffset
  }

  async bringBack(): Promise<void> {
    await this.stop()
    for (const end of ['-wal', '-shm']) await rm(this.path(`school.sqlite${end}`), { force: true })
    await copyFile(this.path('kept.sqlite'), this.path('school.sqlite'))
    this.clockOffset = this.keptOffset
    await this.start()
  }

  async close(): Promise<void> {
    await this.stop()
    // A job that the end has broken off may still be writing.
    await rm(this.folder, { recursive: true, force: true, maxRetries: 10 })
  }

  private path(name: string): string {
    return join(this.folder, name)
  }
}
