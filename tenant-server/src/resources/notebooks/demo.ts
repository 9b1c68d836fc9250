/*
 * Gives the first demo student a notebook with one section and the two pages of `PAGES`, stored
 * through the same functions that serve real requests.
 */
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { findUser } from '../../auth/users.ts'
import type { DemoSchool } from '../../seed/demoSchool.ts'
import { addNotebook, saveNote } from './changeNotes.ts'

const DAY = 24 * 60 * 60_000

const PAGES = {
  'Halves and quarters':
    '<p>One half is the same as <strong>two quarters</strong>.</p><p>The parts must be the same size!</p>',
  'Words to know':
    '<ul><li><strong>Numerator</strong>: how many parts I have</li><li><strong>Denominator</strong>: how many parts make the whole</li></ul>',
}

/** What the first student has noted in maths. */
export function addDemoNotebook({ db, now, studentIds: [studentId = ''] }: DemoSchool): void {
  // An actor made by hand, whose clock is two days behind that of the seed, so the notes are dated
  // before it.
  const student = { db, now: now - 2 * DAY, user: findUser(db, studentId)!, newId: generateHouseId }
  const classId = db.value<string>("SELECT id FROM class WHERE code = 'MATH5'")!
  const notebook = addNotebook(student, { name: 'My maths notes', properties: { sections: [classId] } }, 'This term')
  // No page names a segment, so each goes to the end of the last section, here "This term", in the
  // order of `PAGES`.
  for (const [name, content] of Object.entries(PAGES))
    saveNote(student, notebook, { type: 'NOTE', name, components: [{ blob: { content } }] })
}
