/*
 * Checks when a unit counts as lying outside the course, by its source and the first element of
 * each path.
 */
import { expect, test } from 'vitest'
import { isExternalUnit } from './isExternalUnit.ts'

const drive = { id: 'drive', objectType: 'CATEGORY' }
const team = { id: 'team', objectType: 'MICRO_COMMUNITY' }

// The second row has equal roots, so only the source type can make that unit external.
test.each([
  ['in the same drive', 'user_drive', drive, drive, false],
  ['in the community', 'user_community', drive, drive, true],
  ['in a shared folder, for a course in the drive', 'shared_category', team, drive, true],
  ['in the same shared folder', 'shared_category', team, team, false],
  ['in another shared folder', 'shared_category', { ...team, id: 'other' }, team, true],
])('a unit %s', (_, sourceType, unitRoot, courseRoot, isExternal) => {
  expect(isExternalUnit({ sourceType, path: [unitRoot] }, { drivePath: [courseRoot] })).toBe(isExternal)
})
