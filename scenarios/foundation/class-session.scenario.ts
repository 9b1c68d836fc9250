/*
 * Lets a teacher's and a student's page share a class session and compares what each of them
 * hears. `join` logs a page into the session, and everything its channels deliver is collected in
 * that page's `collab.heard`, which the scenarios then read from outside. The presenter has to
 * join first, since that starts the session that the learners enter. A reload empties `heard` and
 * the page's modules, so `join` has to run again, with the earlier place if the person is to stay
 * the same.
 */
import type { Page } from 'playwright-core'
import type { JoinResult, SessionRoster } from '#tenant-server/contract/sessions.ts'
import { loadModule } from '../support/bundleScript.ts'
import type { Collab } from '../support/collabPage.ts'
import { expect, LEAVE_TIME, scenario } from '../support/harness.ts'

declare const collab: Collab

interface Place {
  sessionToken: string
  userToken: string
}

/** Makes the page ready to work with others, and takes the place in the class's session that it had or gets now. */
async function join(page: Page, userName: string, mode: 'presenter' | 'learner', earlier?: Place): Promise<Place> {
  await loadModule(page, 'collabPage.ts')
  await page.waitForFunction(() => 'collab' in window)
  return page.evaluate(
    async ({ userName, mode, earlier }) => {
      const { ChannelFactory, ConnectionManager, FetchClient, TenantStore, UserContext, UserStore, heard } = collab
      // The stores are filled one after the other, and the user's context is set up only if
      // somebody is logged in.
      await TenantStore.initialize()
      const user = await UserStore.initialize()
      if (user) await UserContext.init(user)
      if (mode === 'presenter') await FetchClient.post('session/start', { sessionCode: 'MATH5' })
      const code = { sessionCode: 'MATH5' }
      const roster = await FetchClient.post<SessionRoster>('classroom/session/fetchRoster', code)
      // The beginning of a name is enough to find the student. A name that isn't on the roster, or
      // a roster without data, gives undefined.
      const sourceSystemUserId = roster.data?.students.find(({ name }) => name.startsWith(userName))?.id
      // With an earlier place its two tokens are handed back, so the same participant returns.
      // Otherwise a new one joins.
      const { data } = earlier
        ? await FetchClient.post<JoinResult>('session/rejoin', earlier)
        : await FetchClient.post<JoinResult>('classroom/session/join', { ...code, userName, mode, sourceSystemUserId })
      const { sessionToken, userToken, collaborationToken } = data!
      // Set before the channels are joined below.
      ConnectionManager.learnerToken = collaborationToken
      const own = mode === 'presenter' ? 'joinPresenterChannel' : 'joinUserSessionChannel'
      // Everyone joins the session's channel, and then the one for their role. Both write to the
      // same list.
      for (const channel of ['joinSessionChannel', own] as const) {
        await ChannelFactory[channel](sessionToken, userToken, (message) => heard.push(message))
      }
      return { sessionToken, userToken }
    },
    { userName, mode, earlier },
  )
}

/** Whether somebody has come and gone, as the teacher's page was told. Who took part in an earlier story may still leave. */
function readNotices(teacher: Page, { userToken }: Place) {
  // `client` is read only where there is an `action`, so messages without a client don't break the
  // filter.
  return teacher.evaluate(
    (userToken) =>
      collab.heard.filter(({ action, client }) => action && client.token === userToken).map(({ action }) => action),
    userToken,
  )
}

scenario('a large message and a small one reach the class unchanged and in order', async ({ visit }) => {
  const [teacher, student] = [await visit({ as: 'teacher' }), await visit({ screen: 'tablet' })]
  const { sessionToken } = await join(teacher, 'SessionJoin', 'presenter')
  await join(student, 'Dana', 'learner')

  // The text is packed in pieces of 65,000 characters, and the owl would stand across the first cut.
  const text = `${'Fractions\n'.repeat(6499)}123456789🦉${'Brüche \u2028 und Öl\r\n'.repeat(8000)}`
  // 6,499 lines of 10 characters and 9 digits make 64,999, so the owl's two halves have the
  // indexes 64,999 and 65,000. A cut after 65,000 characters would separate them.
  expect(text.codePointAt(64_999)).toBe(0x1f989)
  await teacher.evaluate(
    async ({ text, sessionToken }) => {
      const transmitter = new collab.DataTransmitter()
      transmitter.channel = await collab.ChannelFactory.joinSessionChannel(sessionToken)
      const factory = new collab.MessageFactory()
      const large = await factory.createMessage('showCard', { text }, true)
      const small = await factory.createMessage('pause', { text: 'small' })
      // The small message is sent without waiting for the large one, and still must not overtake
      // it.
      await Promise.all([transmitter.transmit(large), transmitter.transmit(small)])
    },
    { text, sessionToken },
  )
  // The teacher's page hears its own messages too, and has to recognise them as its own.
  for (const [page, isOwn] of [[student, false] as const, [teacher, true] as const]) {
    // Notices without a type and the session's own sync messages are left out, so only the two
    // sent here remain.
    const readMessages = () =>
      page.evaluate(() =>
        collab.heard
          .filter(({ type }) => type && type !== 'sessionSync')
          .map((body) => [body.type, body.data.text, new collab.CollabMessage(body).isFromThisClient()]),
      )
    await expect.poll(readMessages).toEqual([
      ['showCard', text, isOwn],
      ['pause', 'small', isOwn],
    ])
  }
})

scenario('the teacher hears who comes and who leaves, and nothing of a reload', async ({ visit, school, tolerate }) => {
  const [teacher, student] = [await visit({ as: 'teacher' }), await visit({ screen: 'phone' })]
  await join(teacher, 'SessionJoin', 'presenter')
  const place = await join(student, 'Elias', 'learner')
  await expect.poll(() => readNotices(teacher, place)).toEqual(['register'])
  await student.reload()
  // The reloaded page returns with its earlier tokens, in time for nobody to be told that it was
  // gone.
  await join(student, 'Elias', 'learner', place)

  tolerate(/WebSocket/)
  // Leaves a mark in the list, by which the story can tell that the lost connection has been made
  // again.
  await teacher.evaluate(() => {
    const { EVENTS } = collab.ConnectionManager
    collab.ConnectionManager.addListener(EVENTS.RECONNECTED, () => collab.heard.push({ type: EVENTS.RECONNECTED }))
  })
  await fetch(`${school.url}/__dev/drop-bus`, { method: 'POST' })
  await expect
    .poll(() => teacher.evaluate(() => collab.heard.filter(({ type }) => type === 'reconnected').length))
    .toBe(1)
  // A notice of leaving would come only after `LEAVE_TIME`. Looking any earlier would prove
  // nothing about the reload or the dropped connection.
  await student.waitForTimeout(LEAVE_TIME + 1000)
  expect(await readNotices(teacher, place)).toEqual(['register'])

  await student.close()
  // The notice comes late by design, so the poll gets the leave time and 15 seconds more.
  await expect
    .poll(() => readNotices(teacher, place), { timeout: LEAVE_TIME + 15_000 })
    .toEqual(['register', 'unregister'])
})
