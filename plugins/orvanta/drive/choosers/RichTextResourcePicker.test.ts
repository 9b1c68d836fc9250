// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { lang } from '#foundation/locale/lang.ts'
import { openTestPage } from '#foundation/rest/testPage.ts'
import { UserContext } from '#foundation/users/UserContext.ts'
import { root } from '#strings/root.ts'
import { loadSources } from '../search/sources.ts'
import { RichTextResourcePicker } from './RichTextResourcePicker.ts'

Object.assign(lang, root)

// The result holds one source although a student's picker asks for five: `loadSources` narrows the
// filters further, and the absence of the web source is what matters here.
test('a student’s text is offered no pictures from the web, which its readers would not see', async () => {
  const { signIn } = await openTestPage('#!/drive', { driveSources: { searchUrl: 'https://search.example' } })
  await signIn('student1')
  // This has to come before the picker is constructed, because `init` asks for the role once,
  // while it puts `providerFilters` together.
  vi.spyOn(UserContext, 'isStudent').mockReturnValue(true)
  const sources = await loadSources(new RichTextResourcePicker().providerFilters)
  expect(sources.map(({ sourceType }) => sourceType)).toEqual([SOURCE_TYPES.USER_DRIVE])
})
