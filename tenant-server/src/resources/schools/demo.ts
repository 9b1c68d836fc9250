/*
 * Gives the demo data two schools and sets where its two teachers work. The store must already
 * have its own school, whose listing gets a town here.
 */
import { generateHouseId } from '#foundation/users/houseIds.ts'
import type { DemoSchool } from '../../seed/demoSchool.ts'
import { findSchool } from '../configuration/school.ts'
import { addSchool, setSchoolsOf } from './records.ts'

/** A second school in the next town, at which the colleague teaches too. */
export function addDemoSchools({ db, teacherId, teacher2Id }: DemoSchool): void {
  const firstId = findSchool(db).id
  const secondId = generateHouseId()
  db.run(`UPDATE listed_school SET city = 'Maplewood', postal_code = '55109' WHERE id = ?`, firstId)
  addSchool(db, { id: secondId, name: 'Riverside Middle School', city: 'Stillwater', postalCode: '55082' })
  setSchoolsOf(db, teacherId, [firstId])
  // The second teacher gets both schools, so the data has one account of each sort.
  setSchoolsOf(db, teacher2Id, [firstId, secondId])
}
