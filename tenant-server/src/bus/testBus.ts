import { expect, onTestFinished, vi } from 'vitest'
import { EventBus } from '#foundation/collab/EventBus.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { COLLABORATION_ROOT, EVENT_BUS } from '../../contract/paths.ts'
import type { JoinResult, SessionRoster } from '../../contract/sessions.ts'
import { addUser } from '../auth/users.ts'
import type { Ask, TestServer } from '../testServer.ts'

export interface Proof {
  collaborationToken?: string
  userToken?: string
}

/** A page's connection to the server's event bus, with what it has heard so far. */
export function openBus(server: Pick<TestServer, 'url'>, ...proofs: Proof[]) {
  return openBusOver('websocket', server, ...proofs)
}

export async function openBusOver(transport: string, { url }: Pick<TestServer, 'url'>, ...proofs: Proof[]) {
  const bus = new EventBus(`${url}${COLLABORATION_ROOT}${EVENT_BUS.path}`, { transports: [transport] })
  await new Promise<unknown>((resolve, reject) => {
    bus.onopen = resolve
    bus.onclose = reject
  })
  onTestFinished(() => {
    if (bus.readyState() === EventBus.OPEN) bus.close()
  })
  for (const { userToken, collaborationToken } of proofs) bus.send(EVENT_BUS.login, { userToken, collaborationToken })
  // biome-ignore lint/suspicious/noExplicitAny: tests know what was sent
  const heard: { address: string; body: any }[] = []
  const listen = (...addresses: string[]) => {
    for (const address of addresses) {
      bus.registerHandler(address, (body) => body?.settled || heard.push({ address, body }))
    }
  }
  return { bus, heard, listen }
}

export async function readCollaborationToken(ask: Ask): Promise<string> {
  const { data } = await ask('POST /login/user')
  return (data as { collaborationToken: string }).collaborationToken
}

/** The demo teacher's running class with a presenter, whose page is connected. Maya and Noor are in it, in no group. */
export async function startClass(server: TestServer) {
  addClassmates(server, 'Maya', 'Noor')
  const teacher = await server.signIn('teacher')
  await teacher('POST /session/start', { sessionCode: 'MATH5' })
  const presenter = await join(teacher, { userName: 'SessionJoin', mode: 'presenter' })
  const collaborationToken = await readCollaborationToken(teacher)
  const proofs = [{ collaborationToken }, { userToken: presenter.userToken }]
  const page = await openBus(server, ...proofs)
  const session = presenter.sessionToken
  const signals: string[] = []
  page.bus.registerHandler(`${session}.presenter`, ({ settled }) => signals.push(settled))
  /** Waits until the server has taken all that a member's page has sent; pages overtake each other. */
  const settle = async ({ bus }: { bus: EventBus } = page) => {
    const settled = generateHouseId()
    bus.publish(`${session}.presenter`, { type: 'join', settled })
    await vi.waitFor(() => expect(signals).toContain(settled))
  }
  await settle()
  return { teacher, presenter, collaborationToken, proofs, page, session, settle }
}

/** Puts children who have no password on the demo class's list, so that guests can join under their names. */
export function addClassmates({ db }: Pick<TestServer, 'db'>, ...names: string[]): void {
  for (const firstName of names) {
    const id = generateHouseId()
    addUser(db, {
      id,
      login: id,
      type: 'STUDENT',
      firstName,
      lastName: '',
      password: null,
      termsAcceptedAt: null,
    })
    db.run("INSERT INTO class_student (class_id, account_id) SELECT id, ? FROM class WHERE code = 'MATH5'", id)
  }
}

/** Joins the demo class's session, or another one. A guest takes the listed classmate whose name begins so. */
export async function join(
  ask: Ask,
  joining: { userName: string; mode?: string; deviceType?: string; sessionCode?: string; isNewcomer?: boolean },
) {
  const { userName, sessionCode = 'MATH5' } = joining
  const roster = (await ask('POST /classroom/session/fetchRoster', { sessionCode })).data as SessionRoster | null
  const sourceSystemUserId = roster?.students.find(({ name }) => name.startsWith(userName))?.id
  const { data, errorMsgKeys } = await ask('POST /classroom/session/join', {
    ...joining,
    sessionCode,
    sourceSystemUserId,
  })
  if (!data) throw new Error(`${userName} can't join: ${errorMsgKeys}`)
  return data as JoinResult
}

/** A learner who has joined and listens wherever a learner's page does. */
export async function attend(server: TestServer, ask: Ask, joining: Parameters<typeof join>[1]) {
  const joined = await join(ask, joining)
  const { sessionToken, userToken, userGroups } = joined
  const page = await openBus(server, joined)
  const parts = ['learner', `user.${userToken}`, ...userGroups.map((id) => `group.${id}`)]
  page.listen(sessionToken, ...parts.map((part) => `${sessionToken}.${part}`))
  await page.bus.confirm()
  return { ...joined, ...page, ask }
}
