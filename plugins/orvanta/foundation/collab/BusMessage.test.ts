// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { UserContext } from '../users/UserContext.ts'
import { UserStore } from '../users/UserStore.ts'
import { StorageHelper } from '../utils/StorageHelper.ts'
import type { CollabEnvelope } from './CollabEnvelope.ts'
import { CollabMessage } from './CollabMessage.ts'
import { Message } from './Message.ts'
import { MessageFactory } from './MessageFactory.ts'

const user = {
  id: 'p1',
  userId: 'u1',
  userName: 'maya',
  userHash: 'h',
  permissions: ['X'],
  collaborationToken: 'a:b:c',
}

// The spies of the test before are taken back first, so one that made the user a guest or a
// learner without an account doesn't last.
beforeEach(() => {
  vi.restoreAllMocks()
  vi.spyOn(UserContext, 'user').mockReturnValue(user)
  vi.spyOn(UserContext, 'personId').mockReturnValue('p1')
  vi.spyOn(UserContext, 'userId').mockReturnValue('u1')
  vi.spyOn(UserContext, 'collaborationToken').mockReturnValue('a:b:c')
  vi.spyOn(UserContext, 'collaborationSessionId').mockReturnValue('a:b')
  Object.assign(UserStore, { user })
})

test('the factory wraps a plain payload', async () => {
  // The payload has no envelope of its own, so sender, token and version are expected from the
  // factory.
  const message = await new MessageFactory().createMessage('pause', { id: null })
  expect(message.getBody()).toEqual({
    type: 'pause',
    version: '3.0.0',
    from: 'p1',
    sourceSystem: 'Orvanta',
    collaborationToken: 'a:b:c',
    uncompressed: true,
    data: { id: null },
    signature: expect.any(String),
    _uid: message.getUid(),
  })
  // The session is the token a:b:c without its last part, which must not reach a log.
  expect(`${message}`).toBe('[a:b] pause')

  // A round trip through JSON stands in for the bus. A single argument makes the message an
  // incoming one, and the signature it carries is compared with this page's.
  const echo = new CollabMessage(JSON.parse(JSON.stringify(message.getBody())))
  expect([echo.incoming, echo.isFromThisClient(), echo.isFromThisUser()]).toEqual([true, true, true])
  // The body keeps the _uid it came with, while the object made from it has an id of its own.
  expect(echo.getOriginatingMessageId()).toBe(message.getUid())
  expect(echo.getUid()).not.toBe(message.getUid())
})

// The sender in the payload goes before the stored id: t1 is used although s1 is stored, and s1
// only when the payload names nobody.
test('a learner without an account sends under the token of the payload, or the stored id', async () => {
  vi.spyOn(UserContext, 'personId').mockReturnValue(undefined)
  StorageHelper.setValue('studentId', 's1')
  const factory = new MessageFactory()
  expect((await factory.createMessage('join', { from: 't1' })).getBody()).toMatchObject({
    from: 't1',
    data: { from: 't1' },
  })
  expect((await factory.createMessage('join')).getBody().from).toBe('s1')
})

test('the user’s record goes out without what only its owner may know', () => {
  // The hash, the permissions and the token are cut from the sender's record. The token still
  // travels, but in its own field of the envelope.
  const { from, collaborationToken } = new CollabMessage('cardCreate', { data: {} }).getBody()
  expect(from).toEqual({ id: 'p1', userId: 'u1', userName: 'maya' })
  expect(collaborationToken).toBe('a:b:c')
  // The other kind of message signs with the plain user id and names its id uid instead of _uid.
  expect(new Message('cardCreate', {}).getBody()).toMatchObject({ from: 'u1', uid: expect.any(String) })
})

// For a join the session is the first key of the data, so x:y wins over the token. A body with an
// action but no type takes its type from the action and its sender from the client's address. A
// token without a colon gives no session.
test.each<[string, CollabEnvelope, object]>([
  [
    'somebody joins a lesson',
    { type: 'lessonJoin', data: { 'x:y': {} }, collaborationToken: 'other:' },
    { type: 'lessonJoin', session: 'x:y' },
  ],
  [
    'a learner comes',
    { action: 'register', client: { address: 'S.user.U', token: 'U', type: 'user' } },
    { type: 'register', from: 'S.user.U', version: '3.0.0', uncompressed: false, session: undefined },
  ],
  ['a token without a colon', { type: 'a', collaborationToken: 'none' }, { type: 'a', session: undefined }],
  ['a failure', { type: 'a', isError: true, errorMsg: 'no right' }, { error: 'no right', failed: true }],
])('reads that %s', (_, body, expected) => {
  const message = new CollabMessage(body)
  // The spread copies fields but not methods, so what the methods answer is added by name.
  const read = {
    ...message,
    session: message.getSessionId(),
    error: message.getError(),
    failed: message.isError(),
  }
  expect(read).toMatchObject(expected)
})

test('a guest takes nobody’s messages for the own ones', () => {
  // Neither the guest nor the message has a session here, and two missing ones must not count as
  // the same user.
  vi.spyOn(UserContext, 'collaborationSessionId').mockReturnValue(undefined)
  expect(new CollabMessage({ type: 'disconnect' }).isFromThisUser()).toBe(false)
})

test('knows the same user’s other pages', () => {
  const isFromOtherPage = (from: CollabEnvelope['from'], signature = 'other') =>
    new CollabMessage({ type: 'a', from, signature }).isFromThisUserOnOtherClient()
  // The signature always differs from this page's, so the sender decides: a record with the id u1
  // matches the user id, u2 doesn't, and a bare string isn't taken for the user even when it reads
  // u1.
  expect([isFromOtherPage({ id: 'u1' }), isFromOtherPage({ id: 'u2' }), isFromOtherPage('u1')]).toEqual([
    true,
    false,
    false,
  ])
})
