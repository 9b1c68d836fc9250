/*
 * Runs countAnswers on short "student:answer" strings and compares its columns, in order, with
 * strings of label and names. Cases of kind "multiple" pass options and so go through
 * countOptions; the others are grouped by their folded answer.
 */
import { expect, test } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { root } from '#strings/root.ts'
import { countAnswers } from './countAnswers.ts'
import { POLL_KINDS, type PollKind } from './pollKinds.ts'

Object.assign(lang, root)

/**
 * Empty texts make countOptions fall back to the letters A, B and C.
 */
const OPTIONS = ['1', '2', '3'].map((id) => ({ id, optionText: '' }))

test.each<[string, PollKind, string[], string[]]>([
  [
    'the last choice counts, and options without text have letters',
    'multiple',
    ['a:1', 'b:1', 'a:3'],
    ['A b', 'B ', 'C a'],
  ],
  ['an unknown option or student counts for nothing', 'multiple', ['a:2', 'a:9', ':1'], ['A ', 'B a', 'C ']],
  ['numbers stand by their size', 'number', ['a:10', 'b:9', 'c:-1,5', 'd:9.0'], ['-1.5 c', '9 b,d', '10 a']],
  ['a text counts once for each student', 'text', ['a:dog', 'b:Cat', 'a: cat'], ['cat a,b']],
  ['capitals are the same letters, in Turkish too', 'text', ['a:İzmir', 'b:izmir'], ['İzmir a,b']],
  ['every word counts, the most frequent first', 'word-seed', ['a:sun', 'a:Fog', 'b:fog'], ['Fog a,b', 'sun a']],
])('%s', (_, kind, said, columns) => {
  // The answer is also set as the option id, so one shape of response serves both paths. ":1"
  // yields an empty student.
  const responses = said.map((one) => {
    const [from, answer] = one.split(':')
    return { from, answer, optionAnswers: [{ activityOptionId: answer ?? '', id: '', letter: '' }] }
  })
  const activityOptions = kind === 'multiple' ? OPTIONS : []
  const counted = countAnswers({
    id: 'poll',
    activityType: { id: POLL_KINDS[kind].typeId },
    activityOptions,
    responses,
  })
  // The template joins names with commas, and a column without names keeps its trailing space, as
  // in "C ".
  expect(counted.map(({ label, names }) => `${label} ${names}`)).toEqual(columns)
})
