// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { MESSAGE_KEYS } from '#tenant-server/contract/paths.ts'
import { download } from './download.ts'
import { PageUser } from './PageUser.ts'

// The columns are the page's user, whether they sign in, and how many files are saved. For a guest
// ensureSignedIn returns true without asking the school, so the file is saved even though `fetch`
// would refuse.
test.each([
  ['whoever signs in again has their file', 'teacher', true, 1],
  ['whoever closes the sign-in has no refusal saved as the file', 'teacher', false, 0],
  ['a guest is never asked to sign in', undefined, false, 1],
])('%s', async (_, id, signsIn, files) => {
  let isSignedIn = false
  const refusal = { errorMsgKeys: [MESSAGE_KEYS.sessionInvalid] }
  vi.stubGlobal('fetch', async () =>
    isSignedIn ? Response.json({ data: true }) : Response.json(refusal, { status: 401 }),
  )
  const askToSignIn = vi.fn(async () => {
    isSignedIn = signsIn
    return signsIn
  })
  Object.assign(PageUser, { id, askToSignIn })
  // Saving ends in a click on a link that is never in the document, so the click is caught on the
  // prototype and counted.
  const save = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockReturnValue()
  await download('/fundara/lesson/export')
  expect(save).toHaveBeenCalledTimes(files)
  expect(askToSignIn).toHaveBeenCalledTimes(id ? 1 : 0)
  save.mockRestore()
  Object.assign(PageUser, { id: undefined, askToSignIn: undefined })
  vi.unstubAllGlobals()
})
