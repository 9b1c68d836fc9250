// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { START_ANSWERS } from '#tenant-server/contract/paths.ts'

/**
 * Puts stored answers into a page, whole or cut short, and checks what takeStartAnswer gives and
 * leaves behind.
 */
const ANSWERS = JSON.stringify({ 'POST /login/user': { status: 401, body: { errorMsgKeys: ['NOT_LOGGED_IN'] } } })

// The module keeps what it has read, so without a fresh import the second case would never read
// its own page.
beforeEach(() => vi.resetModules())

test.each([
  ['whole', ANSWERS, { status: 401, text: '{"errorMsgKeys":["NOT_LOGGED_IN"]}' }],
  ['broken off on its way', ANSWERS.slice(0, -9), undefined],
])('a document that came %s answers the start at most once, and keeps nothing of it', async (_, text, expected) => {
  document.body.innerHTML = `<script type="application/json" id="${START_ANSWERS.element}">${text}</script>`
  const { takeStartAnswer } = await import('./takeStartAnswer.ts')
  expect(takeStartAnswer('POST', 'login/user')).toEqual(expected)
  expect(takeStartAnswer('POST', 'login/user')).toBeUndefined()
  // The element goes before its text is parsed, so even broken JSON leaves nothing.
  expect(document.body.innerHTML).toBe('')
})
