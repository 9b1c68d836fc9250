/*
 * Runs the demo school on a SQLite file in a temporary folder, which outlives the single server.
 * `restart` replaces `server` with another one on the same file and port, so callers should ask
 * for `server` and `db` anew after it.
 */
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { findUser } from '#tenant-server/src/auth/users.ts'
import type { Actor } from '#tenant-server/src/resources/drive/core/Entry.ts'
import { seedDemoSchool } from '#tenant-server/src/seed/demoSchool.ts'
import { type RunningServer, start } from '#tenant-server/src/server.ts'
import { PASSWORD } from '../support/startServer.ts'

/** The demo school on a server that may go down at any moment, and comes back at the same address. */
export class School {
  server: RunningServer
  private readonly folder: string

  private constructor(server: RunningServer, folder: string) {
    // Private, because opening is asynchronous: `open` starts and seeds the server first.
    this.server = server
    this.folder = folder
  }

  static async open(): Promise<School> {
    const folder = await mkdtemp(join(tmpdir(), 'orvanta-together-'))
    const server = await start({ file: join(folder, 'school.sqlite'), passwordCost: 4 })
    await seedDemoSchool({ ...server, password: PASSWORD, passwordCost: 4 })
    return new School(server, folder)
  }

  get db() {
    return this.server.db
  }

  idOf(login: string): string {
    return this.db.one<{ id: string }>('SELECT id FROM account WHERE login = ?', login)!.id
  }

  as(login: string): Actor {
    // Made afresh for each call, with the present time and the database of the present server.
    return { db: this.db, now: Date.now(), user: findUser(this.db, this.idOf(login))!, newId: generateHouseId }
  }

  async restart(): Promise<void> {
    // Read before closing, so that the next server can take the same port and the devices' address
    // stays valid.
    const port = Number(new URL(this.server.url).port)
    await this.server.close()
    this.server = await start({ file: join(this.folder, 'school.sqlite'), passwordCost: 4, port })
  }

  async close(): Promise<void> {
    // Closed first, since the server holds the file in the folder.
    await this.server.close()
    await rm(this.folder, { recursive: true, force: true })
  }
}
