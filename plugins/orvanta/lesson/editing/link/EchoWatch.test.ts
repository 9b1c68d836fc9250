// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { PageUser } from '#foundation/rest/PageUser.ts'
import { root } from '#strings/root.ts'
import { ECHO_TIME, EchoWatch } from './EchoWatch.ts'

Object.assign(lang, root)

test('the school counts as out of reach only where it isn’t the page’s user who has to sign in', async () => {
  vi.useFakeTimers()
  const watch = new EchoWatch()
  onTestFinished(() => {
    // Stops the timer and takes the `beforeunload` listener away, as each silent wait would start
    // the next.
    watch.relax()
    vi.useRealTimers()
  })
  const notices = () => document.querySelectorAll('.ov-notice').length
  PageUser.id = 'teacher'
  let answer = (_: boolean) => {}
  PageUser.askToSignIn = () => new Promise((resolve) => (answer = resolve))
  const signingIn = PageUser.signInAgain()
  watch.expect()
  await vi.advanceTimersByTimeAsync(ECHO_TIME + 1)
  expect(notices()).toBe(0)
  answer(true)
  await signingIn
  // The second wait may be twice as long as the first, hence 20 seconds and a millisecond. Should
  // it run out twice, `??=` still keeps it at one notice.
  await vi.advanceTimersByTimeAsync(2 * ECHO_TIME + 1)
  expect(notices()).toBe(1)
})
