/*
 * A small local HTTP server plays the provider, with one handler for tokens and profiles. The code
 * doubles as the access token: /token hands a known code back, and /profile looks the same string
 * up from the Bearer header. Nothing is remembered between requests, and the port stays open until
 * close is called.
 */
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import type { SignInProvider } from './SignInProvider.ts'

export interface StandInProvider {
  settings: SignInProvider
  close: () => Promise<void>
}

const PEOPLE: Record<string, object> = {
  'code-of-noor': {
    sub: 'noor-1',
    email: 'noor@school.example',
    email_verified: true,
    given_name: 'Noor',
    family_name: 'Haddad',
  },
  'code-of-an-impostor': { sub: 'impostor-1', email: 'noor@school.example', email_verified: false },
}

/** Answers like an outside provider, for tests: it knows one school, one person, and one who claims her address. */
export async function startStandInProvider(settings: Partial<SignInProvider> = {}): Promise<StandInProvider> {
  const server = createServer((request, response) => {
    let text = ''
    request.on('data', (piece) => {
      text += piece
    })
    request.on('end', () => {
      const form = new URLSearchParams(text)
      const code = form.get('code') ?? request.headers.authorization?.replace('Bearer ', '') ?? ''
      const isAllowed = request.url === '/profile' || form.get('client_secret') === 'school-secret'
      // The profile needs no client secret, but a token request with a wrong one ends like an
      // unknown code.
      const person = isAllowed ? PEOPLE[code] : undefined
      const answer = person && request.url === '/token' ? { access_token: code } : person
      // An unknown code gives 400, and 'outage', which is nobody's code, gives 503.
      response.writeHead(answer ? 200 : code === 'outage' ? 503 : 400, { 'Content-Type': 'application/json' })
      response.end(JSON.stringify(answer ?? { error: 'invalid_grant' }))
    })
  })
  // Port 0 lets the system pick a free port, so the address can be built only once the server
  // listens.
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  const url = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
  return {
    settings: {
      provider: 'Google',
      clientKey: 'school',
      clientSecret: 'school-secret',
      tokenUrl: `${url}/token`,
      profileUrl: `${url}/profile`,
      newAccounts: ['STAFF'],
      ...settings,
    },
    close: () => new Promise((resolve) => server.close(() => resolve())),
  }
}
