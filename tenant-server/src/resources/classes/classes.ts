import { z } from 'zod'
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { line } from '../../http/fields.ts'
import { refusal } from '../../http/refusal.ts'
import { resource } from '../../http/resource.ts'
import { findClass, findClasses, findStudents } from './records.ts'

/** A teacher's own classes; the paths call a class a section. */
export const classes = resource({
  'POST /staff/getLoggedInUserSections': {
    access: 'CLASS_MANAGE',
    body: { rosterTypes: z.array(line).max(1000).optional() },
    answer: ({ db, user, body: { rosterTypes = [] } }) =>
      findClasses(db, user.id).filter(
        ({ rosterType }) => rosterTypes.length === 0 || rosterTypes.includes(rosterType.id),
      ),
  },
  'POST /section/findFullyLoadedSectionById': {
    access: 'CLASS_MANAGE',
    body: { sectionId: line },
    answer: ({ db, user, body }) => {
      const found = findClass(db, user.id, body.sectionId)
      if (!found) throw refusal(403, MESSAGE_KEYS.accessDenied)
      const studentDTOs = findStudents(db, found.id).map((student) => ({ ...student, profile: student }))
      return { ...found, studentDTOs }
    },
  },
})
