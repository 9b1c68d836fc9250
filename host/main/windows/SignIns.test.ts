/*
 * Plays main and two pages against one SignIns through a faked session, with the listener
 * answering each challenge at once from a list of passwords. Everything runs synchronously, so
 * results can be checked without awaiting.
 */
import { expect, test } from 'vitest'
import { SignIns } from './SignIns.ts'

/** A page whose requests are asked for sign-ins, and what it was told to send. */
function openPage(signIns: SignIns) {
  const listeners: Record<string, (event: object) => void> = {}
  const sent: unknown[] = []
  const session = {
    on: (name: string, listener: (event: object) => void) => Object.assign(listeners, { [name]: listener }),
    tell: (method: string, { authChallengeResponse }: { authChallengeResponse?: { password?: string } }) => {
      if (method === 'Fetch.continueWithAuth') sent.push(authChallengeResponse?.password)
    },
  }
  // The host matches the origin of the site's challenges below; otherwise they would be cancelled
  // without asking the user.
  signIns.watch({ session, kind: 'online', windowId: 'class', url: () => 'http://school.example/' } as never)
  const ask = (requestId: string, source: string, origin: string) =>
    listeners['Fetch.authRequired']!({ requestId, authChallenge: { source, origin, realm: '' } })
  return { ask, sent }
}

test('what the user has typed for a proxy serves each page until it is refused, and no website', () => {
  const signIns = new SignIns({} as never)
  const passwords = ['old', 'new', 'for the site', 'for the site']
  const asked: string[] = []
  signIns.on(({ id, source }) => {
    asked.push(source)
    signIns.answer(id, 'ines', passwords.shift()!)
  })
  void signIns.askFor({ source: 'proxy', origin: 'http://filter:3128', sent: undefined } as never)
  const first = openPage(signIns)
  first.ask('1', 'Proxy', 'http://filter:3128')
  expect([asked, first.sent]).toEqual([['proxy'], ['old']])
  // The same request id asking again means "old" was refused, so the user is asked and "new"
  // replaces it.
  first.ask('1', 'Proxy', 'http://filter:3128')
  const second = openPage(signIns)
  second.ask('1', 'Proxy', 'http://filter:3128')
  expect([asked, first.sent, second.sent]).toEqual([['proxy', 'proxy'], ['old', 'new'], ['new']])
  // Fresh ids, so neither counts as a refusal: a server's answer is simply not reused for pages,
  // and each request asks again.
  for (const requestId of ['2', '3']) second.ask(requestId, 'Server', 'http://school.example')
  expect(asked).toEqual(['proxy', 'proxy', 'server', 'server'])
})
