// @vitest-environment jsdom
import { expect, test } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { root } from '#strings/root.ts'
import { describeMembers } from './assignmentParts.tsx'

// The root strings are copied into lang first, as the expected text is built from them. Chloe's 12
// equals the group's 12 and leaves a bare name; Amara's 14 differs and is written out.
test('a member whose score is another than the group’s is listed with it', () => {
  Object.assign(lang, root)
  const turnedIn = { status: 'COMPLETED' as const, late: false, isToScore: false }
  const row = (name: string, totalScore: number) => ({ ...turnedIn, id: name, name, totalScore })
  const group = { ...row('Blue table', 12), members: [row('Amara Novak', 14), row('Chloe Tanaka', 12)] }
  expect(describeMembers(group, 15)).toBe('Amara Novak: 14 of 15, Chloe Tanaka')
})
