// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { openTestPage } from '#foundation/rest/testPage.ts'
import { LessonThemeService } from './LessonThemeService.ts'
import { THEME_TYPES } from './theme.ts'

test('a teacher finds all her own themes, however many she has made', async () => {
  const { signIn } = await openTestPage()
  await signIn()
  // One more than the 60 records that a page holds by default, so the last theme is found only if
  // a second page is read. The expected order also needs "Theme 2" to sort before "Theme 10".
  const names = Array.from({ length: 61 }, (_, index) => `Theme ${index + 1}`)
  const content = { content: { title: { backgroundColor: '#ff9900' } } }
  for (const name of names) await LessonThemeService.createTheme(name, content)

  const listed = await LessonThemeService.getThemesByUserId('', THEME_TYPES.CUSTOM)
  expect(listed.map(({ name }) => name)).toEqual(names)
})
