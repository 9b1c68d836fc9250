/*
 * Finds classes by title, code or teacher and answers with their staff, and for a single class
 * with its students too. Both routes build the class through withStaff, which gets its people from
 * peopleOf.
 */
import type { Roster, RosterClass, RosterPerson } from '../../../contract/setup.ts'
import { id, line } from '../../http/fields.ts'
import { pageQuery, slicePage } from '../../http/paging.ts'
import { resource } from '../../http/resource.ts'
import type { Store } from '../../store/Store.ts'
import { found, matching } from './entityLists.ts'

type ClassRow = Omit<RosterClass, 'staff'>

/** Every class with its people, for those who may look at any roster. */
export const allRosters = resource({
  'POST /tenantSetup/findSection': {
    access: 'ROSTER_VIEW_READ',
    body: { query: line.default(''), ...pageQuery },
    answer: ({ db, body }) => {
      const classes = db.all<ClassRow & { teachers: string | null }>(
        `SELECT id, title, code, (
           SELECT group_concat(first_name || ' ' || last_name, ' ')
           FROM account JOIN class_teacher ON account_id = account.id AND class_id = class.id) AS teachers
         FROM class`,
      )
      // A class without teachers has null from group_concat, which would otherwise be searchable
      // as the word "null".
      const matches = matching(classes, body.query, ({ title, code, teachers }) => `${title} ${code} ${teachers ?? ''}`)
      return slicePage(matches, body, { sorts: { title: ({ title }) => title }, toWire: (row) => withStaff(db, row) })
    },
  },
  'POST /tenantSetup/getRoster': {
    access: 'ROSTER_VIEW_READ',
    body: { id },
    answer: ({ db, body }): Roster => ({
      ...withStaff(db, found(db.one<ClassRow>('SELECT id, title, code FROM class WHERE id = ?', body.id))),
      students: peopleOf(db, 'class_student', body.id),
    }),
  },
})

/**
 * Picking the three fields by name keeps the joined teachers text, needed just for searching, out
 * of the answer.
 */
function withStaff(db: Store, { id, title, code }: ClassRow): RosterClass {
  return { id, title, code, staff: peopleOf(db, 'class_teacher', id) }
}

/**
 * The table name is put straight into the SQL, so its type allows two literals, while the class id
 * is bound. The bare id in the query relies on neither table having such a column. Login settles
 * the order of people with equal names.
 */
function peopleOf(db: Store, table: 'class_teacher' | 'class_student', classId: string): RosterPerson[] {
  return db.all(
    `SELECT id, first_name AS firstName, last_name AS lastName, login AS userName
     FROM account JOIN ${table} ON account_id = id AND class_id = ?
     ORDER BY name_key(last_name), name_key(first_name), name_key(login)`,
    classId,
  )
}
