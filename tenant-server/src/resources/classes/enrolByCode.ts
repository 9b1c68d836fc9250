import { CLASS_REFUSALS, type SectionRecord } from '../../../contract/classes.ts'
import { Guesses } from '../../auth/Guesses.ts'
import { refusal } from '../../http/refusal.ts'
import type { Call } from '../../http/resource.ts'
import { findAttendedClasses, findClassByCode } from './records.ts'
import { attendsClass, takesNewcomers } from './rights.ts'
import { addToClass } from './students.ts'
import { tellRoster } from './tellRoster.ts'

/** Puts a student on the list of the class whose code was typed. One who is there already stays. */
export function enrolByCode(call: Call, studentId: string, code: string): { section: SectionRecord; isNew: boolean } {
  const { db } = call
  const { id } = requireOpenClass(call, code, studentId)
  const isNew = addToClass(db, id, studentId, call.now)
  tellRoster(call, id)
  return { section: findAttendedClasses(db, studentId).find((section) => section.id === id)!, isNew }
}

export const CLASS_CODE = 'class code'

/** The class that a code lets a student into, also before the student has an account. */
export function requireOpenClass(call: Call, code: string, studentId = ''): SectionRecord {
  const guesses = Guesses.at(call, CLASS_CODE)
  if (guesses.areUsedUp) throw refusal(403, 'error.too.many.tries')
  const section = findClassByCode(call.db, code.trim())
  if (section && (takesNewcomers(section) || attendsClass(call.db, studentId, section.id))) return section
  guesses.countFailure(code.trim())
  if (!section) throw refusal(403, CLASS_REFUSALS.unknownCode).at('classCode')
  throw refusal(409, CLASS_REFUSALS[section.externalProvider ? 'googleEnrolment' : 'noEnrolment']).at('classCode')
}
