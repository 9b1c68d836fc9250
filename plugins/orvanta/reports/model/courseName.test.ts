// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { Localization } from '#foundation/locale/Localization.ts'
import { courseName } from './courseName.ts'

test('a course is named in the language of the page', async () => {
  document.documentElement.lang = 'de'
  await Localization.initialize('de')
  // "History" has no grade, so nothing may trail its translation; the last name starts with no
  // known subject and comes back unchanged.
  const names = ['Mathematics 5', 'World History Higher Education', 'History', 'Our own course']
  expect(names.map(courseName)).toEqual(['Mathematik 5', 'Weltgeschichte Hochschule', 'Geschichte', 'Our own course'])
})
