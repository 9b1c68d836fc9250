/*
 * Checks that ownPartOf drops the leading parts a folder shares with the others.
 */
import { expect, test, vi } from 'vitest'

vi.mock('../host.ts', () => import('../testing/host.ts'))

import '../host.ts'
import { ownPartOf } from './fileName.ts'

// The last path splits into '', 'media' and 'stick' and first differs at index 1. In the third row
// no part differs, so the last one, the name, is kept.
test.each([
  ['/home/maya/Documents/7b', ['/home/maya/Documents/8a'], '7b'],
  ['/home/maya/Documents/7b/Spring', ['/home/maya/Documents/8a/Spring'], '7b/Spring'],
  ['/home/maya/Documents', ['/home/maya/Documents/8a'], 'Documents'],
  ['/media/stick', ['/home/maya'], 'media/stick'],
])('of %s a row shows what %s doesn’t share', (folder, others, shown) => {
  // The folder stands in its own list too; it never differs from itself, so it can't change the
  // result.
  expect(ownPartOf(folder, [folder, ...others])).toBe(shown)
})
