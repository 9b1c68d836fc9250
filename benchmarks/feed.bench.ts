/*
 * Opens two schools side by side, fills their feeds straight through the database, and then times
 * a student's feed request over HTTP in both. openSchool does the seeding, the posts and the
 * login, and hands back a reader that already holds the cookies, so none of that falls into the
 * measured time. Both schools stay open until the comparison has ended.
 */
import { generateHouseId as newId } from '#foundation/users/houseIds.ts'
import { actorFor } from '#tenant-server/src/resources/drive/testDrive.ts'
import { addComment } from '#tenant-server/src/resources/feed/comments.ts'
import { listAddressees } from '#tenant-server/src/resources/feed/members.ts'
import { insertPost } from '#tenant-server/src/resources/feed/records.ts'
import { viewerOf } from '#tenant-server/src/resources/feed/rights.ts'
import { seedDemoSchool } from '#tenant-server/src/seed/demoSchool.ts'
import { start } from '#tenant-server/src/server.ts'
import { report, timeInTurns } from './support/compare.ts'
import { cookiesOf } from './support/cookiesOf.ts'
import { PASSWORD } from './support/startServer.ts'

/** The first page of a student's feed in a school with 5,000 posts, beside one with 50. */

const [large, small] = [await openSchool(5000), await openSchool(50)]
try {
  report('First page of the feed', await timeInTurns(201, large.readFirstPage, small.readFirstPage), 1.5)
} finally {
  await Promise.all([large.close(), small.close()])
}

/** The posts go in turn to every class, group and student of the teacher, and each has two comments. */
async function openSchool(count: number) {
  const school = await start({ passwordCost: 4 })
  const { db } = school
  await seedDemoSchool({ ...school, password: PASSWORD, passwordCost: 4 })
  const teacher = viewerOf(actorFor(db, 'teacher'))
  // At least one addressee must remain, since the loop below picks by remainder.
  const addressees = listAddressees(teacher).filter(({ type }) => type !== 'PARENT')
  db.together(() => {
    // The demo school's own posts go first, so that the feed holds exactly the posts counted here.
    db.run('DELETE FROM post')
    // Counts down, so the oldest post is stored first and the newest, of age 0, bears the
    // teacher's present time. With 50 posts the ages run from 49 to 0 minutes.
    for (let age = count - 1; age >= 0; age--) {
      // With 7 addressees, the post of age 9 goes to index 2.
      const recipients = [addressees[age % addressees.length]!]
      const start = { id: newId(), authorId: teacher.user.id, postedAt: teacher.now - age * 60_000, recipients }
      const post = insertPost(db, { ...start, verb: 'post', text: '<p>Please bring your ruler tomorrow.</p>' })
      for (const text of ['<p>And a pencil.</p>', '<p>Thank you!</p>']) addComment(teacher, post, newId(), text)
    }
  })
  const ask = (path: string, body: object, Cookie = '') =>
    fetch(`${school.url}/fundara${path}`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', Cookie },
      body: JSON.stringify(body),
    })
  const entered = await ask('/login/submit', { userId: 'student1', password: PASSWORD })
  const cookies = cookiesOf(entered)
  const readFirstPage = async () => {
    const { activities } = (await (await ask('/feed/getFeed', {}, cookies)).json()) as {
      activities?: unknown[]
    }
    // An answer without activities fails here too, so a refused request can't pass for a fast one.
    if (activities?.length !== 10) throw new Error('The first page is not full')
  }
  return { readFirstPage, close: school.close }
}
