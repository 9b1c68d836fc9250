/*
 * Writes one finished student import into the demo school's database, so that its job list isn't
 * empty. The job, its counts and its failed rows hang together by one id.
 */
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { JOB_TYPE_IDS, SETUP_REFUSALS } from '../../../contract/setup.ts'
import type { DemoSchool } from '../../seed/demoSchool.ts'
import { noteFailedRow } from './runImport.ts'
import { IMPORT_JOB } from './userImports.ts'

const WEEK = 7 * 24 * 60 * 60_000

/** The import by which the students came, and two who didn't. */
export function addDemoImport({ db, now, adminId, studentIds }: DemoSchool): void {
  const id = generateHouseId()
  db.run(
    `INSERT INTO job (id, owner_id, kind, file_name, status, runs, started_at, ended_at)
     VALUES (?, ?, ?, 'grade-5.csv', 'completed_with_errors', 1, ?, ?)`,
    ...[id, adminId, IMPORT_JOB, now - WEEK, now - WEEK + 2000],
  )
  db.run(
    'INSERT INTO user_import (job_id, type_id, added) VALUES (?, ?, ?)',
    id,
    JOB_TYPE_IDS.STUDENT,
    studentIds.length,
  )
  const badAddress = 'config.permissions.validation.emailFormat'
  // Both records look like those of a real import: the fifth cell, the password, is blank.
  noteFailedRow(db, id, 4, [badAddress], 'Farid, Nasser, fnasser, farid@demo-school, , Y, N')
  noteFailedRow(db, id, 7, [SETUP_REFUSALS.badPassword], 'Greta, Olsen, golsen, , , Y, N')
}
