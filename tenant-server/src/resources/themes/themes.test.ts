/*
 * Tests the theme routes through a started server: the two seeded themes and their pictures, the
 * life of a custom theme from saving to deletion, the limit on a page, and the refusal of content
 * that breaks the rules. Rights are checked by asking as different users, and what no route shows
 * is read or written in the database directly.
 */
import { expect, test } from 'vitest'
import { parseTheme } from '#lesson/themes/parseTheme.ts'
import { DEFAULT_THEME_ID, TEMPLATES, type ThemeRecord } from '#lesson/themes/theme.ts'
import { startTestServer } from '../../testServer.ts'
import { actorFor } from '../drive/testDrive.ts'
import { readTheme } from './readTheme.ts'

/**
 * Builds a body for saving a theme with a single template called title. The content is JSON text
 * inside the body, so it is encoded twice on its way.
 */
const own = (template: object) => ({ name: 'Custom', content: JSON.stringify({ content: { title: template } }) })

test('every school has "Light" and "Dark" with all templates, and their pictures load', async () => {
  const { signIn, url } = await startTestServer()
  const student = await signIn('student1')
  const themes = ((await student('GET /theme?pageSize=60')).data as ThemeRecord[]).map(parseTheme)

  expect(themes.map(({ name }) => name).sort()).toEqual(['Dark', 'Light'])
  for (const { templates } of themes) {
    expect(Object.keys(templates).sort()).toEqual(Object.values(TEMPLATES).sort())
    // Cuts "url(" from the front and ")" from the end, which leaves the bare path to fetch.
    const picture = await fetch(url + templates.title!.backgroundImage!.slice(4, -1))
    expect(picture.headers.get('content-type')).toContain('image/svg+xml')
  }
  // A teacher's own background starts from the default theme, so that must pass the check of what is sent.
  const { content } = (await student('POST /theme/findOne', { id: DEFAULT_THEME_ID })).data as ThemeRecord
  expect(await student('PUT /theme', { name: 'Mine', content })).toMatchObject({ status: 200 })
  // A system theme has no owner who could delete it, so even a signed-in user gets 403.
  expect(await student(`DELETE /theme/${DEFAULT_THEME_ID}`)).toMatchObject({ status: 403 })
})

test("a custom theme is its maker's alone, and stays for the lessons that use it", async () => {
  const { signIn, db } = await startTestServer()
  const [teacher, colleague] = [await signIn('teacher'), await signIn('teacher2')]
  const userId = actorFor(db, 'teacher').user.id
  const id = (await teacher('PUT /theme', own({ backgroundColor: '#ff9900' }))).data as string
  const list = `GET /theme?type=CUSTOM&userId=${userId}` as const

  expect((await teacher(list)).data).toMatchObject([{ id, name: 'Custom' }])
  // The colleague sends the teacher's userId and still gets nothing, because the list goes by who
  // is signed in.
  expect((await colleague(list)).data).toEqual([])
  expect(await colleague('POST /theme/findOne', { id })).toMatchObject({ status: 403 })
  expect(await colleague(`DELETE /theme/${id}`)).toMatchObject({ status: 403 })

  await teacher(`DELETE /theme/${id}`)
  expect((await teacher(list)).data).toEqual([])
  // Deletion just marks the row. A theme gone from its maker's list can still be read by id, which
  // is what lessons that use it depend on.
  expect(readTheme(db, id)?.content).toContain('#ff9900')
})

test('a page of themes has a bounded length, whatever is asked', async () => {
  const { signIn, db } = await startTestServer()
  const { id } = actorFor(db, 'student1').user
  const sql =
    "INSERT INTO theme (id, name, type, owner_id, content, created_at) VALUES (?, 'Mine', 'CUSTOM', ?, '{}', 1)"
  // Written straight to the table to get past the limit of 100 quickly; a request for 9999 must
  // then return 100 of the 150.
  for (let index = 0; index < 150; index++) db.run(sql, `mine${index}`, id)
  const { data } = await (await signIn('student1'))('GET /theme?type=CUSTOM&pageSize=9999')
  expect(data).toHaveLength(100)
})

test.each([
  ['no JSON', { name: 'Custom', content: '{' }],
  ['markup in a font', own({ elements: { title: { fontFamily: '"><img src=x>' } } })],
  ['a second declaration in a colour', own({ backgroundColor: 'red;position:fixed' })],
  ['a script as the picture', own({ backgroundImage: 'url(javascript:alert(1))' })],
])('refuses a theme with %s', async (_, body) => {
  // The last three bodies are valid JSON and fail on the patterns for fonts, colours and pictures:
  // a colour can't hold a semicolon, for example, and a url() must start with http, https, a slash
  // or images/.
  const teacher = await (await startTestServer()).signIn('teacher')
  expect(await teacher('PUT /theme', body)).toMatchObject({ status: 400 })
})
