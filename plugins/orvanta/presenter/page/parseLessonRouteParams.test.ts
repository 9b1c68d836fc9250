/*
 * Checks which fields each form of the address yields, for a builder's page and for others.
 */
import { expect, test } from 'vitest'
import { parseLessonRouteParams } from './parseLessonRouteParams.ts'

/**
 * Each row is spread over these, so it names just the flags that differ.
 */
const FLAGS = { isBuilder: false, isPresenter: false, isLocalApp: false, isWhiteboard: false }

test.each([
  ['L/section/C', false, { isJoining: false, lessonId: 'L', paramType: 'section', paramId: 'C' }],
  ['join/section/C', false, { isJoining: true, paramType: 'section', paramId: 'C' }],
  ['join/section', false, { isJoining: true }],
  ['instantwhiteboard', false, { isJoining: false, isWhiteboard: true }],
  ['chooselesson', false, {}],
  ['L/directory/F', true, { isBuilder: true, lessonId: 'L', directoryId: 'F' }],
  ['L/card', true, { isBuilder: true, lessonId: 'L', cardId: 'card' }],
])('%s, as a builder’s: %s', (path, useLessonBuilder, parsed) => {
  // toEqual ignores undefined fields, such as cardId in the directory row.
  expect(parseLessonRouteParams({ params: path.split('/'), useLessonBuilder })).toEqual({ ...FLAGS, ...parsed })
})
