/*
 * Checks which history step `planStep` chooses, given the present place, the wanted one and the
 * one that lies a step back.
 */
import { expect, test } from 'vitest'
import { type Place, planStep } from './steps.ts'

/**
 * `Roster/more` gives the node `Roster` with the part `more`, and `Feed` a node with an empty
 * part. `undefined` means that no earlier place is known.
 */
const at = (text?: string) => {
  if (text === undefined) return undefined
  const [node = '', part = ''] = text.split('/')
  return { node, part } as Place
}

// The last row can't be "back", since `Lessons` isn't the place before, and the open part `more`
// makes it "replace" instead of "push".
test.each([
  ['the first node takes the place of the bare address', '', 'Overview', undefined, 'replace'],
  ['each further node is a step', 'Overview', 'Maths', undefined, 'push'],
  ['as is the way back to a node that was left', 'Maths', 'Overview', 'Overview', 'push'],
  ['on a phone the tree is a step too', 'Feed', 'Feed/tree', undefined, 'push'],
  ['and a node that was opened from it leads back to it', 'Maths', 'Maths/tree', 'Feed/tree', 'back'],
  ['closing details undoes their step', 'Roster/more', 'Roster', 'Roster', 'back'],
  ['a node that is chosen beside them takes their place', 'Roster/more', 'Lessons', 'Roster', 'replace'],
])('%s', (_, from, to, before, step) => {
  expect(planStep(at(from)!, at(to)!, at(before))).toBe(step)
})
