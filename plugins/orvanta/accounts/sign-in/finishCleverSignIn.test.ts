// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest'
import { askSignInQuestion } from '#foundation/hosts/signInQuestion.ts'
import { RestClient } from '#foundation/rest/RestClient.ts'
import { finishCleverSignIn } from './finishCleverSignIn.ts'

/**
 * The port belongs to the origin, so the expected addresses also show that it is kept.
 */
const SCHOOL = 'https://school.example:8443'
afterEach(() => vi.restoreAllMocks())

// The first target resolves against the school's origin and is kept. The other two resolve to a
// different origin, so the user lands on the school's root instead.
test.each([
  ['/orvanta/#!/drive', `${SCHOOL}/orvanta/#!/drive`],
  ['//evil.example/', `${SCHOOL}/`],
  ['javascript:alert(1)', `${SCHOOL}/`],
])('a user who is sent to %s goes on at %s', async (redirectUrl, next) => {
  const send = vi.spyOn(RestClient, 'handle').mockResolvedValue({ data: { redirectUrl } })
  expect(await finishCleverSignIn(`${SCHOOL}/orvanta/#!/sso?code=given&state=${askSignInQuestion()}`)).toBe(next)
  expect(JSON.parse(String(send.mock.calls[0]![0].data))).toMatchObject({
    code: 'given',
    role: 'STAFF',
    callbackUrl: `${SCHOOL}/#!/sso`,
  })
})

// A missing code, a wrong state and a missing state each have to reject before a request is sent.
test.each(['#!/sso', '?code=given&state=other#!/sso', '?code=given#!/sso'])(
  '%s answers no question of ours',
  async (rest) => {
    const send = vi.spyOn(RestClient, 'handle')
    // With no question pending, a code would start a new sign-in instead of being rejected.
    askSignInQuestion()
    await expect(finishCleverSignIn(`${SCHOOL}/orvanta/${rest}`)).rejects.toBeDefined()
    expect(send).not.toHaveBeenCalled()
  },
)
