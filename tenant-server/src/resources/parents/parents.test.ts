/*
 * Tests the invitations of parents from the teacher's request to the page behind the link. Mails
 * are caught in a list instead of being sent, and the links in them are opened with plain
 * requests, without a session, as a parent would. What came of it is read from the student's
 * family, which lists registered and pending parents. Some tests swap the mail sender or leave out
 * the app to see how the server copes.
 */
import { expect, test } from 'vitest'
import { FEATURES } from '#foundation/constants/FEATURES.ts'
import { CLASS_REFUSALS, type Family, type InvitationResult, type SectionRecord } from '../../../contract/classes.ts'
import { type Mail, RefusedAddress } from '../../mail/outbox.ts'
import type { ServerOptions } from '../../server.ts'
import { startTestServer } from '../../testServer.ts'
import { addToClass } from '../classes/students.ts'
import { classIdOf, DENIED, dataOf, idOf } from '../classes/testClasses.ts'

const DAY = 24 * 60 * 60_000
const GONE = 'no longer works'

async function openSchool(options: ServerOptions = {}) {
  const mails: Mail[] = []
  // The long idle time keeps the teacher signed in while a test lets days pass. The options come
  // last, so a test can also take a setting away by giving it as undefined.
  const server = await startTestServer({
    sendMail: (mail) => mails.push(mail),
    parentAppUrl: 'https://app.example/',
    sessionIdle: 99 * DAY,
    ...options,
  })
  const teacher = await server.signIn('teacher')
  const [sectionId, studentId] = [classIdOf(server.db, 'MATH5'), idOf(server.db, 'student3')]
  // All addresses go to the same student, in one request.
  const invite = (...emails: string[]) =>
    teacher('POST /parent/inviteByStudent', { sectionId, parentStudentInviteDTOList: [{ studentId, emails }] })
  const family = () => dataOf<Family>(teacher, `GET /student/${studentId}/family`)
  // Takes the first link in the newest mail, so it changes with each invitation and fails when
  // nothing was mailed.
  const lastLink = () => /http\S+/.exec(mails.at(-1)!.text)![0]
  return { ...server, mails, teacher, sectionId, studentId, invite, family, lastLink }
}

/**
 * Sends the name as the page's own form does and gives back the page that answers.
 */
const confirm = async (link: string, name: string) =>
  (await fetch(link, { method: 'POST', body: new URLSearchParams({ name }) })).text()

test('a link registers its parent once, and only when the page is answered', async () => {
  const { invite, family, lastLink, mails, teacher, studentId, db } = await openSchool()
  // A name with markup in it shows whether the page escapes what it displays.
  db.run("UPDATE account SET first_name = '<b>Chloe' WHERE id = ?", studentId)
  // Two spellings of one address must give a single mail.
  await invite('kim@b.example', 'KIM@b.example')
  expect(mails).toMatchObject([{ subject: 'Demo School: Maya Lindqvist invites you to follow Maths 5B' }])
  // Only opens the page. The parent must still be pending afterwards.
  const page = await (await fetch(lastLink())).text()
  expect(page).toMatch(/&#60;b&#62;Chloe.*Messages will be sent to kim@b\.example[\s\S]*Demo School/i)
  // A name of nothing but a space must not register anybody.
  await confirm(lastLink(), ' ')
  expect(await family()).toMatchObject({ registeredParents: [], pendingParents: [{ studentGlobalId: studentId }] })

  await confirm(lastLink(), 'Kim Tanaka')
  // The link is used up by now, so it answers only to the name that was confirmed.
  expect(await confirm(lastLink(), 'Somebody else')).toContain(GONE)
  // A second press, and the same mail on another day.
  for (const page of [await confirm(lastLink(), 'Kim Tanaka'), await (await fetch(lastLink())).text()])
    expect(page).toMatch(/Kim Tanaka[\s\S]*https:\/\/app\.example/)
  const { registeredParents, pendingParents } = await family()
  expect([registeredParents, pendingParents]).toMatchObject([[{ displayName: 'Kim Tanaka' }], []])
  // Once registered, the address is reported as linked and gets no new mail, so the last link is
  // still the first one.
  expect(((await invite('kim@b.example', 'nope')).data as InvitationResult).errors).toEqual([
    { errorMsgKeys: [CLASS_REFUSALS.parentLinked], data: { emails: ['kim@b.example'] } },
    { errorMsgKeys: [CLASS_REFUSALS.parentAddress], data: { emails: ['nope'] } },
  ])

  const unlink = (id: string) => teacher(`POST /student/${id}/unlink/${registeredParents[0]!.globalId}`)
  // The unlinking must name the parent's own student. Through another student it is denied, and
  // the parent stays until the second request.
  expect([await unlink(idOf(db, 'student1')), await unlink(studentId)]).toMatchObject([DENIED, { status: 200 }])
  // With the parent unlinked, even the page that showed the confirmation is gone.
  expect(await (await fetch(lastLink())).text()).toContain(GONE)
})

test('no parent covers others in the list by the name that they type', async () => {
  const { invite, lastLink, family } = await openSchool()
  await invite('kim@b.example')
  // Piles 51 combining marks on the last letter, which would spill over the lines around it. Ten
  // are kept: the first one and nine of the fifty.
  await confirm(lastLink(), `Kim\u0301${'\u0308'.repeat(50)}`)
  expect((await family()).registeredParents).toMatchObject([{ displayName: `Kim\u0301${'\u0308'.repeat(9)}` }])
})

type School = Awaited<ReturnType<typeof openSchool>>

// Each case is one event that must end a link which has been mailed but not used. The withdrawal
// spells the address in capitals, so case must not matter there.
test.each<[string, (school: School) => unknown]>([
  ['it is sent again', ({ invite }) => invite('kim@b.example')],
  [
    'it is withdrawn',
    ({ teacher, studentId }) =>
      teacher('POST /parent/uninviteByEmail', { email: 'KIM@b.example', studentGlobalId: studentId }),
  ],
  [
    'the student leaves',
    ({ teacher, sectionId, studentId }) => teacher('POST /section/removeStudentEnrollment', { sectionId, studentId }),
  ],
  ['14 days have passed', ({ wait }) => wait(14 * DAY)],
])('a link ends when %s', async (_, act) => {
  const school = await openSchool()
  await school.invite('kim@b.example')
  // Must be read before the event, since sending again puts a newer link in the last mail.
  const link = school.lastLink()
  await act(school)
  expect(await confirm(link, 'Kim')).toContain(GONE)
})

test('who was removed by mistake comes back with the invitation of a parent', async () => {
  const { db, teacher, sectionId, studentId, invite, lastLink, family } = await openSchool()
  await invite('kim@b.example')
  await teacher('POST /section/removeStudentEnrollment', { sectionId, studentId })
  // Puts the student back without a new invitation. The old one must count again, and its link
  // must work.
  addToClass(db, sectionId, studentId)
  expect((await family()).pendingParents).toMatchObject([{ email: 'kim@b.example' }])
  expect(await confirm(lastLink(), 'Kim')).not.toContain(GONE)
})

test('an address that the mail server refuses holds nobody else back', async () => {
  const reached: string[] = []
  const { invite, family } = await openSchool({
    // Fails in two ways: a refused address concerns only itself, while any other error stands for
    // a server that is gone.
    sendMail: ({ to }) => {
      if (to.startsWith('typo')) throw new RefusedAddress()
      if (to.startsWith('last')) throw new Error('The mail server is gone')
      reached.push(to)
    },
  })
  // Gives only the addresses reported as unreached, or undefined when there is no such report.
  const unreached = async (...names: string[]) => {
    const { data } = await invite(...names.map((name) => `${name}@b.example`))
    return (data as InvitationResult | undefined)?.errors.find(
      ({ errorMsgKeys }) => errorMsgKeys[0] === CLASS_REFUSALS.parentUnreached,
    )?.data.emails
  }
  // The refused "typo" doesn't stop "kim". After "last" the sending ends, so "lee" is reported too
  // although nothing is wrong with that address.
  expect(await unreached('typo', 'kim', 'last', 'lee')).toEqual(['typo@b.example', 'last@b.example', 'lee@b.example'])
  // Only the address that was reached has a pending invitation.
  expect([reached, (await family()).pendingParents]).toMatchObject([['kim@b.example'], [{ email: 'kim@b.example' }]])
  // When the server is gone at the very first letter, nobody was reached and the request itself
  // fails.
  expect(await invite('last@b.example')).toMatchObject({ status: 409, errorMsgKeys: ['error.mail.not.sent'] })
})

test("an invitation by class mails the class's invite code and links nobody", async () => {
  const { teacher, sectionId, mails, db, invite } = await openSchool()
  const { inviteCode = '' } = await dataOf<SectionRecord>(teacher, 'POST /class/getClassDetails', {
    classId: sectionId,
  })
  // One request may not hold 101 addresses. It is refused as a whole, so the list of mails below
  // has just the one to the class.
  expect((await invite(...Array.from({ length: 101 }, (_, index) => `p${index}@b.example`))).status).toBe(400)
  await dataOf(teacher, 'POST /parent/inviteBySection', { sectionId, emails: ['kim@b.example'] })
  expect(mails).toMatchObject([{ to: 'kim@b.example', text: expect.stringContaining(`Invite code: ${inviteCode}`) }])
  expect(mails[0]?.text).not.toContain('MATH5')
  // This mail has no personal link, so there must be no invitation on record for its address.
  expect(db.all("SELECT 1 FROM parent_invitation WHERE email = 'kim@b.example'")).toEqual([])
})

test('where there is no app, parents are asked to write to the teacher, and nobody is sent to one', async () => {
  const { teacher, sectionId, mails, invite, lastLink } = await openSchool({ parentAppUrl: undefined })
  await dataOf(teacher, 'POST /parent/inviteBySection', { sectionId, emails: ['kim@b.example'] })
  expect(mails[0]?.text).toContain('write to teacher@demo-school.example and name your child')
  await invite('kim@b.example')
  // Gathers both kinds of mail and the page after confirming, as each of them could mention an
  // app.
  const texts = [...mails.map(({ text }) => text), await confirm(lastLink(), 'Kim')]
  expect(texts.join()).not.toMatch(/\bapp\b/i)
})

test('parents are not invited without mail', async () => {
  const { teacher, invite } = await openSchool({ sendMail: undefined })
  // The feature must be missing from what the page is told, and a request made all the same must
  // be refused.
  expect(JSON.stringify(await dataOf(teacher, 'POST /config/findTenantFeatureDetails'))).not.toContain(
    FEATURES.PARENT_SERVICE,
  )
  expect((await invite('kim@b.example')).status).toBe(409)
})

test('whichever way a teacher writes to people outside, one address gets only so much a day', async () => {
  const { teacher, sectionId, invite, mails, wait } = await openSchool()
  const toClass = (...emails: string[]) => teacher('POST /parent/inviteBySection', { sectionId, emails })
  // Ten rounds with one mail by each route make 20. The capital letter shows that both spellings
  // count as one address.
  for (let sent = 0; sent < 10; sent++) await Promise.all([invite('kim@b.example'), toClass('Kim@b.example')])
  // One address over the limit refuses the whole request: "lee" gets nothing, and the count stays
  // at 20.
  expect(await toClass('lee@b.example', 'kim@b.example')).toMatchObject({ errorMsgKeys: ['error.too.many.mails'] })
  expect(mails).toHaveLength(20)
  // This is 23 hours, after which the address can be written to again.
  wait((23 / 24) * DAY)
  expect((await toClass('lee@b.example', 'kim@b.example')).status).toBe(200)
})
