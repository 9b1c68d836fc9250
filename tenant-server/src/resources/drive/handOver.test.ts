/*
 * Checks who inherits shared folders and their contents when a staff account ends. Each test gets
 * a fresh store with five staff actors who differ in permissions, builds shared folders through
 * the helpers, then hands over by SQL updates. Entries fetched earlier do not see those updates,
 * so the assertions look them up again by id.
 */
import { beforeEach, expect, test } from 'vitest'
import { findUser } from '../../auth/users.ts'
import { Store } from '../../store/Store.ts'
import { addEntry } from './core/addEntry.ts'
import type { Actor, Entry } from './core/Entry.ts'
import { findEntry } from './core/findEntry.ts'
import { addSharedFolder, listMembers, setMembers } from './core/members.ts'
import { rightsOf } from './core/rightsOf.ts'
import { updateEntry } from './core/updateEntry.ts'
import { handOver, handOverAll, listLeftFolders } from './handOver.ts'
import { actorFor } from './testDrive.ts'

let db: Store
let who: Record<'leaver' | 'teacher' | 'colleague' | 'trainee' | 'admin', Actor>

beforeEach(() => {
  db = new Store()
  const staff = (login: string) => actorFor(db, login, 'STAFF', ['LESSON_ACCESS', 'MICRO_COMMUNITY_MANAGE'])
  who = {
    trainee: actorFor(db, 'a trainee', 'STAFF', []),
    colleague: staff('colleague'),
    teacher: staff('teacher'),
    leaver: staff('leaver'),
    admin: actorFor(db, 'admin', 'STAFF', ['MICRO_COMMUNITY_MANAGE', 'USER_MANAGE']),
  }
  return () => db.close()
})

const idOf = ({ user }: Actor) => user.id
const loginOf = (id: string | null) => findUser(db, id ?? '')?.login

function sharedFolder(maker: Actor, ...members: Actor[]): Entry {
  const folder = addSharedFolder(maker, 'Library')
  setMembers(db, folder, members.map(idOf))
  return folder
}

/**
 * Protection ties the right to share to the author, so `mayShare` below can tell from that right
 * who has inherited the exam.
 */
function addExam(author: Actor, folder: Entry): Entry {
  return updateEntry(author, addEntry(author, { objectType: 'URL', name: 'Exam', folderId: folder.id }), {
    protected: true,
  })
}

// The makers are functions because `who` is filled only in `beforeEach`, after this table is
// built. In the first case the teacher has 1 work against 0 for the administrator and the
// colleague, and the trainee lacks the permission. In the second nobody eligible is a member, so
// USER_MANAGE decides. In the third no folder is listed, and nothing changes.
test.each<[string, () => Entry, string | undefined]>([
  [
    'the member who has put most into it',
    () => {
      const folder = sharedFolder(who.leaver, who.trainee, who.colleague, who.teacher, who.admin)
      addExam(who.teacher, folder)
      return folder
    },
    'teacher',
  ],
  ['an administrator, if no member may make such folders', () => sharedFolder(who.leaver, who.trainee), 'admin'],
  ['nobody, if nobody else was in it', () => sharedFolder(who.leaver), 'leaver'],
])('a shared folder whose maker leaves goes to %s', (_, make, heir) => {
  const { id } = make()
  handOver(db, idOf(who.leaver))
  const folder = findEntry(db, id)!
  expect([loginOf(folder.authorId), loginOf(folder.ownerId)]).toEqual([heir, heir])
  expect(listMembers(db, folder).map(({ userId }) => loginOf(userId))).toContain(heir)
})

test('what a leaver has put into a colleague’s folder goes to that colleague or the chosen member, and to nobody else', () => {
  const folder = sharedFolder(who.teacher, who.leaver, who.colleague)
  const exam = addExam(who.leaver, folder)
  const own = addEntry(who.leaver, { objectType: 'URL', name: 'Diary' })
  const mayShare = () => {
    const members = [who.teacher, who.colleague, who.leaver]
    return members.flatMap((member) => (rightsOf(member, findEntry(db, exam.id)!).share ? member.user.login : []))
  }
  // The teacher made the folder and so is proposed, while `heirs` is sorted by name and puts the
  // colleague first.
  const [asked] = listLeftFolders(db, idOf(who.leaver))
  expect(asked).toMatchObject({
    proposed: idOf(who.teacher),
    heirs: [{ name: 'colleague Test' }, { name: 'teacher Test' }],
  })
  // The administrator is no member of this folder, so the choice matches none of its heirs and the
  // proposed teacher gets the exam.
  const stranger = { folderId: folder.id, userId: idOf(who.admin) }
  handOver(db, idOf(who.leaver), [stranger])
  expect(mayShare()).toEqual(['teacher'])
  handOver(db, idOf(who.teacher), [{ folderId: folder.id, userId: idOf(who.colleague) }])
  expect(mayShare()).toEqual(['colleague'])
  expect(findEntry(db, own.id)).toMatchObject({ authorId: idOf(who.leaver), ownerId: idOf(who.leaver) })
})

test('accounts that are closed already have heirs once the server has started', () => {
  const { id } = sharedFolder(who.leaver, who.teacher)
  // Only the flag changes here, so the folder still has its closed maker when `handOverAll` looks
  // for such accounts. The teacher, a member with 0 works, ranks before the administrator, who is
  // no member and counts as null.
  db.run('UPDATE account SET is_active = 0 WHERE id = ?', idOf(who.leaver))
  handOverAll(db)
  expect(loginOf(findEntry(db, id)!.authorId)).toBe('teacher')
})
