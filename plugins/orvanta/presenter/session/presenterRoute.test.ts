/*
 * Checks which route a further device gets: an assessment goes before a lesson unless `isLBA` is
 * set, a temporary lesson is joined without its id, and without any lesson there is no route.
 */
import { expect, test } from 'vitest'
import { findPresentationRoute } from './presenterRoute.ts'

test.each([
  [{ assessmentId: 'A', sectionId: 'S', bluePrintLessonId: 'L' }, '#/assessmentPresenter/A/section/S'],
  [{ tempLessonId: 'T', bluePrintLessonId: 'L' }, '#/presenter/join'],
  [{ assessmentId: 'A', isLBA: true, bluePrintLessonId: 'L', sectionId: 'S' }, '#/presenter/L/section/S'],
  [{ assessmentId: 'A', isLBA: true }, undefined],
])('a session with %o is joined at %s', (session, route) => {
  expect(findPresentationRoute(session)).toBe(route)
})
