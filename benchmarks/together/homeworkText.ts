/*
 * Plays one student writing the same homework text on several devices and tells which of her words
 * are missing or doubled in the database. The setup gives her an assignment and opens her
 * response; from then on a page per device holds a draft that saves through that device. A step
 * writes a word, starts a save or loads the page again, and settling saves the drafts in turn
 * before the words are counted. The list of written words is shared by the devices, and its length
 * numbers the next word, so no two are alike.
 */
import { ResponseDraft } from '#assignments/assignments/builder/ResponseDraft.ts'
import type { StudentAssignment } from '#tenant-server/contract/assignments.ts'
import { assignToClass } from '#tenant-server/src/resources/assignments/assignToClass.ts'
import { writeAssignment } from '#tenant-server/src/resources/assignments/records.ts'
import { addEntry } from '#tenant-server/src/resources/drive/core/addEntry.ts'
import type { Device } from './Device.ts'
import { actorOf, idOf, type Kind, until } from './Play.ts'
import { addWord, countWords } from './words.ts'

const HOUR = 60 * 60_000

/** A student writes her homework on the laptop and on the phone. */
export const homeworkText: Kind = async (school, devices, random) => {
  const teacher = actorOf(school, 'teacher')
  const assignment = addEntry(teacher, { objectType: 'ASSIGNMENT', name: 'Essay' })
  writeAssignment(school.db, { id: assignment.objectId, instructions: '', rubricId: null })
  const { id: trackerId } = assignToClass(teacher, {
    assignmentId: assignment.id,
    sectionId: school.db.one<{ id: string }>("SELECT id FROM class WHERE code = 'MATH5'")!.id,
    ...{ startDate: Date.now() - HOUR, dueDate: Date.now() + HOUR, studentList: [{ id: idOf(school.db, 'student1') }] },
  })
  // The tracker alone finds the response, which is enough while studentList names a single
  // student.
  const sql = 'SELECT id FROM assignment_response WHERE tracker_id = ?'
  const { id } = school.db.one<{ id: string }>(sql, trackerId)!
  await Promise.all(devices.map((device) => device.signIn('student1')))
  await devices[0]!.post('assignment/openResponse', { id })
  const readText = () => school.db.one<{ text: string }>('SELECT text FROM assignment_response WHERE id = ?', id)!.text

  const open = (device: Device, stored: string) => {
    let isOpen = true
    const never = new Promise<never>(() => {})
    // A page that was thrown away sends nothing more, and hears no answer.
    const send = async (response: string, loaded: string, key: string) => {
      if (!isOpen) return never
      const sending = device.post<string | null>('assignment/saveResponse', { id, response, loaded }, key)
      // A promise returned from finally is waited for, so a page thrown away while its save was
      // under way hears neither answer nor failure; undefined lets the outcome through unchanged.
      return sending.finally(() => (isOpen ? undefined : never))
    }
    const draft = device.run(() => new ResponseDraft(id, stored, send, () => true))
    const throwAway = () => {
      isOpen = false
    }
    return { draft, throwAway }
  }
  const pages = devices.map((device) => open(device, ''))
  const written: string[] = []

  return {
    async act(place) {
      const device = devices[place]!
      const { draft, throwAway } = pages[place]!
      const chance = random()
      if (chance < 0.15) {
        // She comes back to it, or the phone has thrown the page away and loads it again. Both take a connection.
        const response = await device
          .post<StudentAssignment>('assignment/student/fullyLoaded', { studentAssignmentId: id })
          .catch(() => undefined)
        if (!response) return
        // Below 0.07 an unsaved draft is reopened in place; a saved one, and whatever falls
        // between 0.07 and 0.15, gets a new page from the stored text.
        if (chance < 0.07 && !draft.isSaved) return device.run(() => draft.reopen(() => true))
        throwAway()
        pages[place] = open(device, response.textResponse)
      } else if (chance < 0.35) void device.run(draft.save)
      else {
        const word = `word${written.length}of${place}`
        written.push(word)
        device.run(() => draft.write(addWord(draft.text, word, random())))
      }
    },
    async settle() {
      for (const [place, { draft }] of pages.entries()) {
        void devices[place]!.run(draft.save)
        await until(() => draft.isSaved, 'a homework text is saved')
      }
      return countWords(readText(), written)
    },
  }
}
