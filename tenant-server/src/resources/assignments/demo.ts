/*
 * Fills the class with the code MATH5 with sample homework by taking the steps that teachers and
 * students take themselves. A rubric and two assignments go into one folder; assignToClass turns
 * each assignment into a tracker, and the later steps work on that tracker and a student's
 * response in it. Each step gets an actor whose clock is set back some days, so that giving,
 * working and scoring lie in a believable order. The order of calls matters: a response can be
 * opened, written and turned in once its tracker exists.
 */
import { rowsOf } from '#assignments/rubrics/model/rubricPoints.ts'
import { generateHouseId as newId } from '#foundation/users/houseIds.ts'
import { findUser } from '../../auth/users.ts'
import type { DemoSchool } from '../../seed/demoSchool.ts'
import { findGroupings } from '../classes/groupingRecords.ts'
import { plainPdf } from '../conversions/plainPdf.ts'
import { savePages } from '../conversions/records.ts'
import { addEntry } from '../drive/core/addEntry.ts'
import { addFileEntry } from '../drive/core/addFileEntry.ts'
import type { Actor, Entry } from '../drive/core/Entry.ts'
import { saveRubric } from '../rubrics/saveRubric.ts'
import { assignToClass } from './assignToClass.ts'
import { type Tracker, writeAssignment } from './records.ts'
import { openResponse, saveText, turnIn } from './responseSteps.ts'
import { findOwnResponse } from './rights.ts'
import { scoreResponse } from './scoreResponse.ts'

const DAY = 24 * 60 * 60_000
/**
 * Used both to draw the PDF and to record its pages, so that the two sizes agree.
 */
const PAGE = { width: 595, height: 842 }

/**
 * From best to worst: the position decides the points, so a new order would change what a level is
 * worth.
 */
const LEVELS = ['Excellent', 'Good', 'Getting there', 'Beginning']
/** The teacher's text, the student's, and one for each level. */
const CRITERIA = [
  [
    'Calculation',
    'My amounts are right.',
    'All amounts are right',
    'One slip',
    'Several slips',
    'Few amounts are right',
  ],
  [
    'Reasoning',
    'I say how I found them.',
    'Every step is explained',
    'Most steps are',
    'Some steps are',
    'Only results',
  ],
  ['Presentation', 'Others can cook from it.', 'Clear, with all units', 'Mostly clear', 'Hard to follow', 'Unfinished'],
]
const RECIPE = ['Pancakes for four', '1 1/2 cups of flour', '3/4 cup of milk', '2 eggs', '1/4 cup of sugar']
/**
 * In the order of the loop below, not of the students: the first text goes to the third student,
 * the last to the first.
 */
const ANSWERS = [
  '<p>For two people I halve everything: 3/4 cup of flour, 3/8 cup of milk, 1 egg and 1/8 cup of sugar. To halve a fraction I double its denominator.</p>',
  '<p>Flour 3/4, milk 3/8, one egg, sugar 1/8. Half of a quarter is an eighth, because two eighths make a quarter.</p>',
  '<p>Half of 2 eggs is 1 egg. For the flour I first make 3/2 out of 1 1/2.</p>',
]

/** A rubric, an assignment with a response in each state, and one for the two tables of the class. */
export function addDemoAssignments({ db, files, now, teacherId, studentIds }: DemoSchool): void {
  // Without that class nothing is written at all.
  const sectionId = db.value<string>("SELECT id FROM class WHERE code = 'MATH5'")
  if (!sectionId) return
  // The user has to exist. The teacher acts four days back, the students one day back, and the
  // scoring happens now.
  const as = (id: string, daysAgo: number) => ({ db, now: now - daysAgo * DAY, user: findUser(db, id)!, newId })
  const teacher = as(teacherId, 4)
  const folder = addEntry(teacher, { objectType: 'CATEGORY', name: 'Homework' })
  const rubric = addRubric(teacher, folder)
  // Hours are in the server's time zone. The start falls after the teacher's actions and before
  // the students'.
  const dates = (days: number) => ({
    startDate: new Date(now - 3 * DAY).setHours(8, 0, 0, 0),
    dueDate: new Date(now + days * DAY).setHours(16, 0, 0, 0),
  })

  const kitchen = addAssignment(teacher, folder, 'Fractions in the kitchen', rubric.objectId, [
    'Halving fractions and mixed numbers, with a recipe.',
    'The recipe makes pancakes for four people. <strong>Rewrite it for two.</strong>',
    'Say for each amount how you found it.',
  ])
  // The PDF hangs under the assignment before that is given out, since a tracker's resources are
  // the assignment's children.
  const recipe = files.add(plainPdf([RECIPE], PAGE), { type: 'application/pdf', name: 'Pancakes.pdf' })
  savePages(db, recipe, 'pdf', { count: 1, ...PAGE })
  addFileEntry(teacher, recipe, { name: 'Pancakes for four', trustedParent: kitchen })
  const studentList = studentIds.map((id) => ({ id }))
  const single = assignToClass(teacher, {
    ...dates(3),
    assignmentId: kitchen.id,
    sectionId,
    scored: true,
    score: 12,
    studentList,
  })
  // Looks the response up again for each step, because the step before may have changed its
  // status.
  const own = (student: Actor, tracker: Tracker) => ({ tracker, response: findOwnResponse(student, tracker)! })
  const [amara = '', ben = '', chloe = ''] = studentIds
  // Leaves one response under way (Amara's) and two turned in, of which Chloe's is scored further
  // down.
  for (const [turn, id] of [chloe, ben, amara].entries()) {
    const student = as(id, 1)
    openResponse(student, own(student, single))
    saveText(student, own(student, single), { response: ANSWERS[turn]! })
    if (id !== amara) turnIn(student, own(student, single))
  }
  // The ids are those of the tracker's copy of the rubric. The third row gets its second rating,
  // the others their first: for three criteria 4 + 4 + 3 = 11 of the 12 points.
  const criteriaGradeDTOs = rowsOf(single.rubric!).map((row, index) => ({
    rubricCriteria: { id: row.id! },
    rubricCriteriaRatingSelected: { id: row.ratingList![index === 2 ? 1 : 0]!.id! },
  }))
  const notes = '<p>Well explained. Next time, write the amounts as a list.</p>'
  scoreResponse(db, own(as(chloe, 0), single), { notes, rubricGradeDTO: { criteriaGradeDTOs } })

  const survey = addAssignment(teacher, folder, 'Our class in fractions', null, [
    'A small survey for each table, shown as fractions.',
    'Ask everybody one question, such as how they come to school.',
    'Show the answers as fractions on the cards of your table’s lesson.',
  ])
  // Takes the first grouping of the class; without one, studentGroups is undefined.
  const studentGroups = findGroupings(db, sectionId)[0]?.studentGroups.map(({ id, students }) => ({
    groupId: id,
    studentList: students,
  }))
  const wish = { assignmentId: survey.id, sectionId, scored: true, score: 20, groupAssignment: true, studentGroups }
  const shared = assignToClass(teacher, { ...dates(7), ...wish })
  openResponse(as(amara, 1), own(as(amara, 1), shared))
}

function addRubric(teacher: Actor, folder: Entry): Entry {
  // Four texts give the values 4, 3, 2 and 1.
  const ratings = (texts: string[]) => texts.map((text, index) => ({ teacherText: `<p>${text}</p>`, value: 4 - index }))
  const rows = CRITERIA.map(([name, own, ...levels]) => ({
    teacherText: `<p>${name}</p>`,
    studentText: `<p>${own}</p>`,
    ratingList: ratings(levels),
  }))
  // The header row takes its ratings from LEVELS, with the same values as the ratings beneath
  // them.
  const criteriaList = [{ header: true, ratingList: ratings(LEVELS) }, ...rows]
  return saveRubric(teacher, { name: 'Explaining a calculation', parentId: folder.id, criteriaList })
}

/** The first of the texts describes it; the others are its instructions. */
function addAssignment(
  teacher: Actor,
  folder: Entry,
  name: string,
  rubricId: string | null,
  [description, ...lines]: string[],
): Entry {
  // The object's id is made here, so that the drive entry and the assignment row written next
  // share it.
  const entry = addEntry(teacher, {
    objectType: 'ASSIGNMENT',
    objectId: newId(),
    name,
    folderId: folder.id,
    properties: { description },
  })
  writeAssignment(teacher.db, {
    id: entry.objectId,
    rubricId,
    instructions: lines.map((line) => `<p>${line}</p>`).join(''),
  })
  return entry
}
