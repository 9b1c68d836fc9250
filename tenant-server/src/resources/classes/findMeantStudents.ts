import { fullNameKey } from '#foundation/users/samePerson.ts'
import { formatUserFullname } from '#foundation/users/userNames.ts'
import { CLASS_REFUSALS, type DoubtfulName, type KnownStudent, type ListedName } from '../../../contract/classes.ts'
import { refusal } from '../../http/refusal.ts'
import { type Asking, isTaughtByOthers } from './rights.ts'

interface Candidate extends KnownStudent {
  nameKey: string
  classIds: string[]
}

interface Doubt {
  place: number
  name: string
  students: Candidate[]
}

/** The ids of those whom the names mean by the teacher's answers, by place. Without an answer to each doubt she is asked. */
export function findMeantStudents(
  asking: Asking & { now: number },
  classId: string,
  names: readonly ListedName[],
): Map<number, string> {
  const doubts = findDoubtfulNames(asking, classId, names)
  const meant = new Map<number, string>()
  for (const { place, students } of doubts) {
    const id = names[place]?.sameAs
    const isFree = students.some((one) => one.id === id) && ![...meant.values()].includes(id!)
    if (id !== '' && !isFree) throw refusal(409, CLASS_REFUSALS.knownNames).with({ names: doubts })
    if (id) meant.set(place, id)
  }
  return meant
}

/**
 * The names of a list that students have whom the teacher teaches already, or whom one of the class's teachers has listed
 * before and no other teaches now. Any other account stays out of reach: a teacher who could name one that exists could
 * take over any child's.
 */
function findDoubtfulNames(
  asking: Asking & { now: number },
  classId: string,
  names: readonly ListedName[],
): DoubtfulName[] {
  const known = listKnownStudents(asking, classId)
  const doubts = names.flatMap((name, place): Doubt[] => {
    const nameKey = fullNameKey(name)
    const students = known.filter(
      (student) =>
        student.nameKey === nameKey && (student.classIds.length > 0 || !isTaughtByOthers(asking, student.id)),
    )
    return students.length > 0 ? [{ place, name: formatUserFullname(name), students }] : []
  })
  return propose(doubts, names.length)
}

/**
 * A list mostly names children who sit together already, or who are all new. So a name means the one who shares most
 * classes with the others, and nobody who shares none, unless half of the names are known from here and there.
 */
function propose(doubts: Doubt[], length: number): DoubtfulName[] {
  const namesIn = new Map<string, Set<string>>()
  for (const { classIds, nameKey } of doubts.flatMap(({ students }) => students)) {
    for (const id of classIds) namesIn.set(id, (namesIn.get(id) ?? new Set()).add(nameKey))
  }
  const countShared = ({ classIds }: Candidate) => classIds.reduce((sum, id) => sum + namesIn.get(id)!.size - 1, 0)
  const isMixed = doubts.filter(({ students }) => !students.some(countShared)).length >= length / 2
  const isStranger = (one: Candidate) => !isMixed && !one.isHere && one.classIds.length > 0 && countShared(one) === 0
  const taken = new Set<string>()
  return doubts.map(({ place, name, students }) => {
    // Whoever is in the class already is hardly the one who is to be added.
    const ranked = students.toSorted((a, b) => countShared(b) - countShared(a) || Number(a.isHere) - Number(b.isHere))
    const proposal = ranked.find((one) => !taken.has(one.id) && !isStranger(one))?.id ?? ''
    taken.add(proposal)
    return {
      place,
      name,
      students: ranked.map(({ id, userName, classes, isHere }) => ({ id, userName, classes, isHere })),
      proposal,
    }
  })
}

function listKnownStudents({ db, user }: Asking, classId: string): Candidate[] {
  type Row = Record<'id' | 'firstName' | 'lastName' | 'userName' | 'classes', string>
  return db
    .all<Row>(
      `WITH taught AS (
         SELECT class_student.account_id, class.id, title FROM class_student JOIN class ON class.id = class_id
         JOIN class_teacher USING (class_id) WHERE class_teacher.account_id = ?
       )
       SELECT id, first_name AS firstName, last_name AS lastName, login AS userName,
         (SELECT json_group_array(json_array(id, title)) FROM taught WHERE account_id = account.id) AS classes
       FROM account WHERE id IN (SELECT account_id FROM taught) OR id IN (
         SELECT account_id FROM listed_student WHERE teacher_id IN (SELECT account_id FROM class_teacher WHERE class_id = ?))
       ORDER BY name_key(login)`,
      user.id,
      classId,
    )
    .map((row) => {
      const classes: [string, string][] = JSON.parse(row.classes)
      return {
        id: row.id,
        userName: row.userName,
        nameKey: fullNameKey(row),
        isHere: classes.some(([id]) => id === classId),
        classIds: classes.map(([id]) => id),
        classes: classes.map(([, title]) => title),
      }
    })
}
