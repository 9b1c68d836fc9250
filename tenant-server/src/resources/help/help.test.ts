/*
 * Asks as a visitor for the help of nine pages and expects at least one article for each, with a
 * text that ends in a full stop.
 */
import { expect, test } from 'vitest'
import { startTestServer } from '../../testServer.ts'

test('each page that has a help button has help', async () => {
  const { visitor } = await startTestServer()
  const ask = visitor()
  for (const keyword of [
    'home-page',
    'class-page',
    'drive-page',
    'marketplace',
    'reports',
    'edit-profile',
    'setup',
    'assignment-builder',
    'assessment-presenter',
  ]) {
    const { data } = await ask(`GET /help/findByKeyword?keyword=${keyword}`)
    // The second argument names the page in the message when the check fails.
    expect(data, keyword).toContainEqual(expect.objectContaining({ text: expect.stringMatching(/\.$/) }))
  }
})
