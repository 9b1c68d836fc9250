/*
 * Checks that `fillComments` takes the list, its order and the cursor from the school's answer,
 * and the texts from the page.
 */
import { expect, test } from 'vitest'
import { FeedPostCommentSchema } from './feedRecords.ts'
import { fillComments } from './fillComments.ts'

test('comments are shown as the school tells them, with the words that the page has', () => {
  const shown = FeedPostCommentSchema({
    comments: [
      { id: 'a', text: 'gone' },
      { id: 'b', text: 'taken back' },
      { id: 'd', text: 'own' },
    ],
  })
  const told = FeedPostCommentSchema({
    comments: [{ id: 'b', retracted: true }, { id: 'c', text: 'new' }, { id: 'd' }],
    cursor: '7',
  })
  const { comments, cursor } = fillComments(told, shown)
  // Brackets mark a retracted comment: b has its mark from the answer and its text from the page,
  // while a is missing from the answer and goes.
  expect(comments.map(({ text, retracted }) => (retracted ? `(${text})` : text))).toEqual([
    '(taken back)',
    'new',
    'own',
  ])
  expect(cursor).toBe('7')
})
