/*
 * Answers the staff routes that search schools and that read or save a person's own. Zod trims and
 * bounds each entry sent, findOrAdd turns it into the id of a known or new school, and the ids are
 * then set for the user. The same folded text serves both the search and the recognition of a
 * school entered before.
 */
import { z } from 'zod'
import { fold } from '#foundation/locale/fold.ts'
import { type ChosenSchool, SCHOOL_LIMITS } from '../../../contract/schools.ts'
import { id, line } from '../../http/fields.ts'
import { pageQuery, slicePage } from '../../http/paging.ts'
import { refusal } from '../../http/refusal.ts'
import { type Call, resource } from '../../http/resource.ts'
import { addSchool, findChosenSchools, findSchoolsOf, listSchools, setSchoolsOf } from './records.ts'

const text = (longest: number) => z.string().trim().max(longest)

const chosenSchool = z.object({
  id: id.optional(),
  name: text(SCHOOL_LIMITS.name).min(1),
  city: text(SCHOOL_LIMITS.city).default(''),
  postalCode: text(SCHOOL_LIMITS.postalCode).default(''),
})

export const schools = resource({
  'POST /school/getAllSchoolsByUserId': { access: 'staff', answer: ({ db, user }) => findSchoolsOf(db, user.id) },
  /** Every word must stand in a school's name, city or postal code. */
  'POST /school/findSchoolsByKeywords': {
    access: 'staff',
    body: { keywords: line.default(''), ...pageQuery },
    answer: ({ db, body }) => {
      // Empty keywords leave one empty word, which every text includes, so all schools are found
      // and paged.
      const words = fold(body.keywords).split(/[\s,]+/)
      const found = listSchools(db).filter((school) => words.every((word) => wordsOf(school).includes(word)))
      return slicePage(found, body, { sorts: { name: ({ name }) => name } })
    },
  },
  'POST /profile/findSchools': { access: 'staff', answer: ({ db, user }) => findChosenSchools(db, user.id) },
  'POST /profile/saveSchools': {
    access: 'staff',
    body: { schools: z.array(chosenSchool).max(SCHOOL_LIMITS.perPerson) },
    answer: (call) => {
      const { db, user, body } = call
      db.together(() => {
        // Each entry reads the list afresh, so a new school that stands twice in one request is
        // added once. An unknown id throws here, before setSchoolsOf runs.
        const ids = body.schools.map((school) => findOrAdd(call, school))
        setSchoolsOf(db, user.id, ids)
      })
      return findChosenSchools(db, user.id)
    },
  },
})

/** Two colleagues who enter the same school get one record. */
function findOrAdd({ db, newId }: Call, school: ChosenSchool): string {
  // An id decides alone, whatever name came with it. Without one all three folded fields must
  // agree, so the same name in another city is another school.
  const known = listSchools(db).find((other) =>
    school.id ? other.id === school.id : wordsOf(other) === wordsOf(school),
  )
  if (known) return known.id
  if (school.id) throw refusal(400, 'error.invalid.request').at('schools')
  const id = newId()
  addSchool(db, { ...school, id })
  return id
}

function wordsOf({ name, city, postalCode }: ChosenSchool): string {
  // The line break keeps a search word from running across two fields: 'hilldale' doesn't find
  // Hill in Dale.
  return fold([name, city, postalCode].join('\n'))
}
