/*
 * Seeds a teacher's drive with a sample pack and a sample course. One actor, the teacher with a
 * clock set 40 days back, makes all the entries. The members are links to entries looked up by
 * name, so those must be in the drive before this runs.
 */
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { findUser } from '../../auth/users.ts'
import type { DemoSchool } from '../../seed/demoSchool.ts'
import { addEntry } from '../drive/core/addEntry.ts'
import type { Entry } from '../drive/core/Entry.ts'
import { linkEntry } from '../drive/core/linkEntry.ts'

const DAY = 24 * 60 * 60_000

/** A bundle on forecasts and a course of two units, made of what the teacher's drive holds. */
export function addDemoPacks({ db, now, teacherId }: DemoSchool): void {
  const actor = { db, now: now - 40 * DAY, user: findUser(db, teacherId)!, newId: generateHouseId }
  // Looks only at what the teacher owns in the drive itself, so that a namesake of somebody else's
  // is not linked.
  const own = (name: string) =>
    db.value<string>(
      "SELECT id FROM drive_entry WHERE name = ? AND owner_id = ? AND place = 'user_drive'",
      name,
      teacherId,
    )!
  // Links the originals one by one, in the order of the names.
  const fill = ({ id }: Entry, ...names: string[]) => names.map((name) => linkEntry(actor, own(name), id))
  const folderId = addEntry(actor, { objectType: 'CATEGORY', name: 'Planning' }).id

  const description = 'All that we need to make our own forecast.'
  const pack = addEntry(actor, {
    objectType: 'LEARNING_PACK',
    name: 'Forecast week',
    folderId,
    properties: { description },
  })
  fill(pack, 'The water cycle', 'Clouds from above')

  const course = addEntry(actor, { objectType: 'COURSE', name: 'Numbers in autumn', folderId })
  const addUnit = (name: string, duration: number) =>
    addEntry(actor, { objectType: 'UNIT', name, folderId: course.id, properties: { duration } })
  fill(addUnit('Parts of a whole', 10), 'Halves and quarters', 'Fractions')
  fill(addUnit('Looking back', 3), 'Nature and numbers')
}
