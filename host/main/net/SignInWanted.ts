import type { SignInChallenge } from '../../types.ts'

/** Why one of main's requests has no answer: a server or proxy wants an HTTP sign-in first, or another one. */
export class SignInWanted extends Error {
  readonly source: SignInChallenge['source']
  readonly origin: string
  /** What it was sent. */
  readonly sent: string | undefined

  constructor(source: SignInChallenge['source'], origin: string, sent: string | undefined) {
    super(`${origin} wants a sign-in`)
    this.source = source
    this.origin = origin
    this.sent = sent
  }
}
