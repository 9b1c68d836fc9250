/*
 * Builds a database with only the first account scripts, fills it with accounts that hold single
 * permissions, and then starts the current server on that file. Starting runs the remaining
 * migrations, and the user records show which role each account was given.
 */
import { join } from 'node:path'
import Database from 'better-sqlite3'
import { expect, onTestFinished, test } from 'vitest'
import { DEFAULT_PERMISSIONS } from '../../auth/defaultPermissions.ts'
import { start } from '../../server.ts'
import { migrate } from '../../store/migrate.ts'
import { temporaryFolder } from '../../testServer.ts'
import { requireUserRecord } from '../users/records.ts'

/**
 * Loaded as raw text at import time, so the old schema comes from the real scripts.
 */
const ACCOUNT_STEPS = import.meta.glob<string>('../accounts/1-*.sql', { query: '?raw', import: 'default', eager: true })

test('the accounts of a school from before roles get theirs, and keep what they had beyond it', async () => {
  const file = join(temporaryFolder(), 'school.sqlite')
  const old = new Database(file)
  // The scripts are joined and run as one step under a single name.
  migrate(old, { 'accounts/1-accounts.sql': Object.values(ACCOUNT_STEPS).join('') })
  // The head holds administration rights, Maya one teaching right and one extra, and Ben only the
  // first two of the student defaults.
  const accounts = {
    head: ['USER_MANAGE', 'ROLE_CRUD', 'TENANT_CONFIGURATION_ADMIN'],
    maya: ['CLASS_MANAGE', 'WIDGET_UPLOAD'],
    ben: DEFAULT_PERMISSIONS.STUDENT.slice(0, 2),
  }
  for (const [id, codes] of Object.entries(accounts)) {
    const type = id === 'ben' ? 'STUDENT' : 'STAFF'
    old
      .prepare("INSERT INTO account (id, login, type, first_name, last_name) VALUES (?, ?, ?, '', '')")
      .run(id, id, type)
    for (const code of codes) old.prepare('INSERT INTO account_permission VALUES (?, ?)').run(id, code)
  }
  // Closed before the server opens the same file.
  old.close()

  const server = await start({ file })
  onTestFinished(server.close)
  // Only WIDGET_UPLOAD lies beyond the role given, so it alone stays as a personal extra. Ben's
  // role has more than he held, which leaves nothing extra.
  expect(Object.keys(accounts).map((id) => requireUserRecord(server.db, id))).toMatchObject([
    { userRoles: [{ name: 'Administrator' }], includes: [] },
    { userRoles: [{ name: 'Teacher' }], includes: [{ id: 'WIDGET_UPLOAD' }] },
    { userRoles: [{ name: 'Student' }], includes: [] },
  ])
})
