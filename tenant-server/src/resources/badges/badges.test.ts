/*
 * Sends requests to the badge routes of a started test server, as teachers and as students, and
 * checks the answers and their effects. openClass starts a server for its test, clears the awards
 * and returns helpers bound to the teacher of MATH5. The usual path is to save a badge, award it,
 * and read the effect back through ranking, whose rows are short texts that are easy to compare.
 */
import { expect, test } from 'vitest'
import type { BadgeSummary, BadgeTracker, ListedBadge, StudentBadgeSummary } from '../../../contract/badges.ts'
import { startTestServer } from '../../testServer.ts'
import { classIdOf, DENIED, dataOf, idOf } from '../classes/testClasses.ts'
import picture from './pictures/bright-idea.png?inline'

/**
 * The period test counts from this moment. It is a whole second, so NOW + 999 still lies in the
 * second that an end of NOW includes.
 */
const NOW = Date.UTC(2026, 8, 1, 8)
const SEAL = { name: 'Seal', points: 3, badgeMetadata: '{"badgeShape":"SEAL"}', badgeImageData: picture }

async function openClass() {
  const server = await startTestServer()
  const { db } = server
  // The counts in the tests must start at zero, whatever awards the server begins with.
  db.run('DELETE FROM badge_award')
  const teacher = await server.signIn('teacher')
  const sectionId = classIdOf(db, 'MATH5')
  const person = (login: string) => ({ id: idOf(db, login) })
  const save = (more: object = {}) => dataOf<ListedBadge>(teacher, 'POST /badge/save', { ...SEAL, ...more })
  const toAward = (badge: object, ...logins: string[]) => ({
    section: sectionId,
    badges: [badge],
    persons: logins.map(person),
  })
  return {
    server,
    teacher,
    sectionId,
    person,
    save,
    toAward,
    blueTable: db.one<{ id: string }>("SELECT id FROM student_group WHERE name = 'Blue table'")!,
    award: (...given: Parameters<typeof toAward>) =>
      dataOf<BadgeTracker[]>(teacher, 'POST /badge/tracker/create', toAward(...given)),
    async ranking(asked: object = {}) {
      const path = 'POST /badge/tracker/leaderboard/getStudentsForLeaderboard'
      const rows = await dataOf<StudentBadgeSummary[]>(teacher, path, { sectionId, ...asked })
      // One badge of three points reads as 'Ben 1/3', and a student without awards as 'Ben 0/0'.
      return rows.map((row) => `${row.personDTO.firstName} ${row.totalBadges}/${row.totalPoints}`)
    },
  }
}

const pathOf = (address: string) => address.replace('/fundara', '')

/** A PNG that says to have another width and height. */
function resized(address: string, side: number): string {
  const [head = '', data = ''] = address.split(',')
  const bytes = Buffer.from(data, 'base64')
  // In a PNG the width stands at byte 16 and the height at byte 20, after the signature (8 bytes),
  // the first chunk's length (4) and its name (4). The data stays as short as before, so a limit
  // on bytes alone would let it through.
  bytes.writeUInt32BE(side, 16)
  bytes.writeUInt32BE(side, 20)
  return `${head},${bytes.toString('base64')}`
}

// Each row spoils one field of SEAL. In the last, the 66 characters are the prefix (22) and the
// base64 of the signature and header chunk (44, or 33 bytes), so the data still begins like a PNG;
// the 280,000 letters then add 210,000 bytes.
test.each([
  ['a name of blanks', { name: ' ' }],
  ['six points', { points: -6 }],
  ['half a point', { points: 0.5 }],
  ['a look that is no record', { badgeMetadata: 'null' }],
  ['a drawing under the name of a PNG', { badgeImageData: `data:image/png;base64,${btoa('<svg onload="x"/>')}` }],
  ['a short picture of billions of pixels', { badgeImageData: resized(picture, 60_000) }],
  ['a picture over 200 KB', { badgeImageData: `${picture.slice(0, 66)}${'A'.repeat(280_000)}` }],
])('a badge with %s is refused', async (_, fault) => {
  const { teacher } = await openClass()
  expect((await teacher('POST /badge/save', { ...SEAL, ...fault })).status).toBe(400)
})

test("a teacher has her own badges and her team's, and a colleague changes none of her own", async () => {
  const { server, save } = await openClass()
  const team = server.db.one<{ id: string }>("SELECT id FROM drive_entry WHERE name = 'Mathematics team'")!
  const { id } = await save()
  await save({ name: 'Team seal', parentCategoryObjectId: team.id })
  const colleague = await server.signIn('teacher2')
  const listed = await dataOf<ListedBadge[]>(colleague, `GET /badge/section/${classIdOf(server.db, 'SCNC5')}/user`)
  // A match on an array also compares its length, so this shows that the teacher's own Seal is
  // missing from the list.
  expect(listed).toMatchObject([{ name: 'Team seal', points: 3 }])
  expect((await colleague.download(pathOf(listed[0]!.badgeImageData))).headers.get('content-type')).toBe('image/png')
  expect(await colleague(`GET /badge/${id}`)).toMatchObject(DENIED)
  expect(await colleague('POST /badge/save', { ...SEAL, id })).toMatchObject(DENIED)
})

test('each student of an award gets it once, as the badge was then', async () => {
  const { teacher, save, toAward, blueTable, ranking, server } = await openClass()
  const seal = await save()
  // The 99 points are ignored, as only the id of a badge is read. student1 is named twice, and
  // there must still be just three trackers.
  const request = { ...toAward({ ...seal, points: 99 }, 'student1', 'student1'), personGroups: [blueTable] }
  const trackers = await dataOf<BadgeTracker[]>(teacher, 'POST /badge/tracker/create', request)
  expect(trackers).toHaveLength(3)
  await save({ id: seal.id, points: 5, name: 'Gold' })
  await teacher('POST /drive/delete', [{ id: seal.id }])
  const byPoints = await ranking({ sortField: 'totalPoints', sortDirection: 'DESC' })
  // The awards keep 3 points although the badge went to 5 and was then deleted. Ties stay in the
  // order of names, and students without awards are listed too.
  expect(byPoints).toEqual(['Amara 1/3', 'Elias 1/3', 'Chloe 1/3', 'Ben 0/0', 'Dana 0/0'])

  const address = pathOf(trackers[0]!.badgeImageData)
  expect((await (await server.signIn('student1')).download(address)).status).toBe(200)
  expect((await (await server.signIn('student2')).download(address)).status).toBe(403)
})

test('one outsider refuses all of an award, and only teachers of the class give and remove', async () => {
  const { server, teacher, save, toAward, award, blueTable, ranking } = await openClass()
  const seal = await save()
  const create = 'POST /badge/tracker/create'
  expect(await teacher(create, toAward(seal, 'student1', 'teacher2'))).toMatchObject(DENIED)
  // No person is named here, so what gets refused can't be a student: the group belongs to MATH5
  // and not to the class asked for.
  const elsewhere = { ...toAward(seal), section: classIdOf(server.db, 'SCNC5'), personGroups: [blueTable] }
  expect(await teacher(create, elsewhere)).toMatchObject(DENIED)
  const [given] = await award(seal, 'student2')
  // teacher2 doesn't teach this class, and student2 is the very one who earned the award; neither
  // may give or remove.
  for (const ask of [await server.signIn('teacher2'), await server.signIn('student2')]) {
    expect((await ask(create, toAward(seal, 'student2'))).status).toBe(403)
    expect((await ask(`DELETE /badge/tracker/${given!.id}`)).status).toBe(403)
  }
  // Ben's award is the only one, so the request with the outsider gave nothing to student1 either.
  expect((await ranking()).filter((row) => !row.endsWith('0/0'))).toEqual(['Ben 1/3'])
  for (const _ of [1, 2]) expect((await teacher(`DELETE /badge/tracker/${given!.id}`)).status).toBe(200)
  expect(await ranking()).toContain('Ben 0/0')
})

test('a period includes the whole second of its end', async () => {
  const { server, save, award, ranking } = await openClass()
  const seal = await save()
  // The awards fall at NOW + 999 and NOW + 1000, on either side of the border between two seconds.
  // An end of NOW therefore takes in the first alone.
  for (const wait of [999, 1]) {
    server.wait(wait)
    await award(seal, 'student2')
  }
  expect(await ranking({ startDate: NOW - 1000, endDate: NOW })).toContain('Ben 1/3')
  // A start and an end in the same second make a period of one second, not an empty one; it holds
  // the second award.
  expect(await ranking({ startDate: NOW + 1000, endDate: NOW + 1000 })).toContain('Ben 1/3')
  expect(await ranking({ startDate: 0, endDate: NOW - 1000 })).toContain('Ben 0/0')
})

test('a student reads only her own awards, whoever she asks for, and no ranking', async () => {
  const { server, teacher, save, award, sectionId, person } = await openClass()
  const [seal, star] = [await save(), await save({ name: 'Star', points: 2 })]
  await award(seal, 'student1', 'student2')
  await award(seal, 'student1')
  for (const _ of [1, 2]) await award(star, 'student2')
  const ben = await server.signIn('student2')
  const asked = {
    sectionId,
    studentId: person('student1').id,
    badgeId: seal.id,
    sortField: 'totalPoints',
    sortDirection: 'DESC',
  }
  // Ben asks for student1 and gets his own: two Stars make 4, one Seal 3. By points per badge Seal
  // (3) would come before Star (2), so the order shows that totals decide.
  const own = await dataOf<BadgeSummary[]>(ben, 'POST /badge/tracker/student/getBadgesBySection', asked)
  expect(own.map(({ name, totalPoints }) => [name, totalPoints])).toEqual([
    ['Star', 4],
    ['Seal', 3],
  ])
  // student1 has two Seals and Ben one, so the single tracker shows whose they are.
  expect(await dataOf(ben, 'POST /badge/tracker/student/getBadgeDetails', asked)).toMatchObject({
    badgeTrackerList: [{}],
  })
  expect(await dataOf(ben, 'POST /badge/tracker/getStudentBadgesBySection', asked)).toMatchObject({
    personDTO: person('student2'),
  })

  const ofClass = [
    'leaderboard/getStudentsForLeaderboard',
    'leaderboard/getBadgesUsedInSection',
    'getStudentsByBadgeAndSection',
  ]
  for (const ask of [ben, await server.signIn('teacher2')]) {
    for (const path of ofClass) expect((await ask(`POST /badge/tracker/${path}`, asked)).status).toBe(403)
    expect((await ask(`GET /badge/tracker/section/${sectionId}/students`)).status).toBe(403)
  }
  expect(await dataOf(teacher, 'POST /badge/tracker/getStudentsByBadgeAndSection', asked)).toMatchObject({
    badge: { name: 'Seal' },
    badgeSectionPersonCountList: [{ totalBadges: 1 }, { totalBadges: 2 }],
  })
})
