/*
 * Checks that a platform type is matched by its exact spelling, so lower-case 'lesson' and a
 * missing type both end as 'unsupported'.
 */
import { expect, test } from 'vitest'
import { ObjectTypeLabels } from './ObjectTypeLabels.tsx'

test.each([
  ['LEARNINGPACK', 'learning-pack'],
  ['MP4', 'audio-file'],
  ['VIDEO', 'video-file'],
  ['lesson', 'unsupported'],
  [undefined, 'unsupported'],
])('%s is labelled %s', (type, label) => {
  expect(ObjectTypeLabels.platformTypeToLabelName(type)).toBe(label)
})
