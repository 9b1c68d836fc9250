/*
 * Tests the profile routes over a started test server, with a fresh one for each test. Requests go
 * through an Ask that belongs to one signed-in user or a visitor, and results are read back
 * through the routes or straight from the database. Besides what works, the tests pin down which
 * status a refusal has, and that a refused request leaves no trace.
 */
import sharp from 'sharp'
import { expect, test } from 'vitest'
import { DEFAULT_COUNTRY_ID } from '#foundation/constants/REFERENCE_TYPES.ts'
import type { RoutePath } from '../../http/resource.ts'
import { type Ask, formWith, startTestServer } from '../../testServer.ts'
import { statesOf } from '../referenceData/countries.ts'
import { STOCK_AVATARS } from './STOCK_AVATARS.ts'

const readOwn = async (ask: Ask) => (await ask('GET /profile/')).data as Record<string, unknown>

// The id in the path may be left out, but if it is there, it must be the caller's own. The
// student's request fails on that check.
test("users read their own profile, with or without its id, and nobody else's", async () => {
  const { signIn } = await startTestServer()
  const [teacher, student] = [await signIn('teacher'), await signIn('student1')]
  const { data } = await teacher('GET /profile/')
  expect(data).toMatchObject({ firstName: 'Maya', editable: true })
  const { globalId } = data as { globalId: string }
  expect((await teacher(`GET /profile/${globalId}`)).data).toEqual(data)
  expect(await student(`GET /profile/${globalId}`)).toMatchObject({ errorMsgKeys: ['error.access.denied'] })
})

/**
 * Draws a picture of one colour. With a palette the PNG stays small even at thousands of pixels,
 * so its data address keeps within the length limit of the route.
 */
const pictureOf = async (width: number, height: number) => {
  const picture = sharp({ create: { width, height, channels: 3, background: 'teal' } }).png({ palette: true })
  return `data:image/png;base64,${(await picture.toBuffer()).toString('base64')}`
}

test('users set and remove their own picture, which must be one', async () => {
  const { signIn } = await startTestServer()
  const ask = await signIn('teacher')
  // The longer side is brought down to 512 pixels and the shape is kept: 6000 by 3000 becomes 512
  // by 256.
  const picture = await pictureOf(6000, 3000)
  const avatarPath = async () => ((await ask('GET /profile/')).data as { avatarPath: string }).avatarPath
  expect((await ask('PUT /profile/avatar/custom/', picture)).status).toBe(200)
  const stored = Buffer.from((await avatarPath()).split(',')[1]!, 'base64')
  expect(await sharp(stored).metadata()).toMatchObject({ format: 'webp', width: 512, height: 256 })
  // This address has the right form, but its six bytes are no whole picture, so it is refused only
  // when it is scaled. The SVG below already fails on its type.
  expect((await ask('PUT /profile/avatar/custom/', 'data:image/jpeg;base64,/9j/4AAQ')).status).toBe(400)
  expect((await ask('PUT /profile/avatar/custom/', 'data:image/svg+xml;base64,PHN2Zz4=')).status).toBe(400)
  // The foreign id is refused before the picture is looked at, hence 403 although the picture is
  // good.
  expect((await ask('PUT /profile/avatar/custom/somebody', picture)).status).toBe(403)
  await ask('DELETE /profile/avatar/')
  // A removed picture is null in the database and reads as the empty text.
  expect(await avatarPath()).toBe('')
})

// The body is compared with the list as it stands, so an address elsewhere never becomes an avatar
// that other people's browsers would fetch.
test('only the address of a stock picture can be taken', async () => {
  const { signIn } = await startTestServer()
  const ask = await signIn('teacher')
  expect((await ask('PUT /profile/avatar/', STOCK_AVATARS[0])).status).toBe(200)
  expect((await ask('PUT /profile/avatar/', 'https://tracker.example/pixel.png')).status).toBe(400)
  expect((await readOwn(ask)).avatarPath).toBe(STOCK_AVATARS[0])
})

test("a save changes the caller's listed fields, and nothing else of anybody", async () => {
  const { signIn, db } = await startTestServer()
  const [teacher, student, publisher] = [await signIn('teacher'), await signIn('student1'), await signIn('publisher')]
  const [before, ofPublisher] = [await readOwn(teacher), await readOwn(publisher)]
  // Each row is a caller, a change and the status expected. 403 stands for a field or a profile
  // that is not the caller's to change, 400 for a value that breaks a rule. The blank last name is
  // trimmed to nothing first, and the state is refused because no country comes with it.
  const refused: [Ask, object, number][] = [
    [teacher, { globalId: ofPublisher.globalId }, 403],
    [student, {}, 403],
    [teacher, { companyName: 'Maya Ltd' }, 403],
    [teacher, { bannerPath: '' }, 403],
    [teacher, { lastName: ' ' }, 400],
    [teacher, { displayName: 'Maya' }, 400],
    [teacher, { subjects: [{ id: 'alchemy' }] }, 400],
    [teacher, { location: { state: { id: statesOf(DEFAULT_COUNTRY_ID)[0]!.id } } }, 400],
    [publisher, { websiteUrl: 'javascript:alert(1)' }, 400],
    [publisher, { bannerColor: 'red;background:url(x)' }, 400],
    [publisher, { bannerPath: 'https://tracker.example/pixel.png' }, 400],
  ]
  // A valid first name goes along with every change, so a save that was carried out in part would
  // show in the account table. The change is compared together with the status so that a failure
  // tells which row it was.
  for (const [ask, change, status] of refused)
    expect([change, (await ask('POST /profile/save', { firstName: 'Changed', ...change })).status]).toEqual([
      change,
      status,
    ])
  expect(db.all("SELECT 1 FROM account WHERE first_name = 'Changed'")).toEqual([])
  // The publisher check comes before the picture is read; otherwise these bytes would give 400.
  expect((await teacher('PUT /profile/logo', { logo: 'data:image/png;base64,AAAA' })).status).toBe(403)

  const user = (await teacher('POST /login/user')).data
  // None of these names is in PROFILE_FIELDS. The save succeeds without them, and the profile and
  // the signed-in user must come out as they were.
  const more = {
    email: 'x@example.org',
    userName: 'x',
    permissions: ['USER_MANAGE'],
    userIsPublisher: true,
    avatarPath: 'x',
  }
  await teacher('POST /profile/save', { bio: '', location: { city: 'Dale' }, ...more })
  // Apart from the two fields that were sent, all is equal to the first reading, so a save must
  // keep the details it isn't told about.
  expect(await readOwn(teacher)).toEqual({ ...before, bio: '', location: { city: 'Dale' } })
  expect((await teacher('POST /login/user')).data).toEqual(user)
})

// The form sends the last name back as it got it. An empty one breaks the rule, but passes because
// it equals what the account already holds.
test('a name that the school has left empty hinders no other change', async () => {
  const { signIn, db } = await startTestServer()
  db.run("UPDATE account SET last_name = '' WHERE login = 'teacher'")
  expect((await (await signIn('teacher'))('POST /profile/save', { lastName: '', bio: 'Hello' })).status).toBe(200)
})

test('visitors get what the public page shows, and nothing of students', async () => {
  const { signIn, visitor, db } = await startTestServer()
  const [teacher, publisher] = [await signIn('teacher'), await signIn('publisher')]
  const ownPage = async (ask: Ask) => `GET /profile/public/${(await readOwn(ask)).globalId}` as const
  const [ofTeacher, ofPublisher] = [await ownPage(teacher), await ownPage(publisher)]
  const read = async (ask: Ask, page: RoutePath) => ((await ask(page)).data as { profile: string }).profile
  await teacher('POST /profile/save', { location: { city: 'Hidden Dale' } })
  // Rich text is cleaned when it is saved, so the public page gets the paragraph without its
  // handler and without the script.
  await publisher('POST /profile/save', { description: '<p onclick="steal()">Hello</p><script>steal()</script>' })

  expect(JSON.parse(await read(visitor(), ofPublisher))).toMatchObject({ description: '<p>Hello</p>' })
  // Neither a visitor nor another member of staff gets the address, the user name or the city. The
  // city is in the teacher's profile, but not among the public fields.
  for (const ask of [visitor(), publisher]) expect(await read(ask, ofTeacher)).not.toMatch(/@|Hidden Dale|username/)
  for (const ask of [teacher, await signIn('admin')]) expect(await read(ask, ofTeacher)).toContain('teacher@')

  const ofStudent = await ownPage(await signIn('student1'))
  // An account that is no longer active loses its public page.
  db.run("UPDATE account SET is_active = 0 WHERE login = 'teacher'")
  const unknown = await visitor()('GET /profile/public/nobody')
  expect(unknown.status).toBe(403)
  // A student, an inactive teacher and an unknown id must give equal answers down to the message,
  // or the answer would tell which ids exist.
  expect([await visitor()(ofStudent), await visitor()(ofTeacher)]).toEqual([unknown, unknown])
})

// Follows a banner from upload to sweep. Only publishers may upload one, a file of somebody else
// can't be saved as one, and a visitor can read it only once the profile names it.
test("a banner is its publisher's own picture, open to visitors and kept for as long as it is saved", async () => {
  const { signIn, visitor, wait, files } = await startTestServer()
  const [teacher, publisher] = [await signIn('teacher'), await signIn('publisher')]
  const upload = (ask: Ask, baseType: string, baseId: string) =>
    ask(
      'POST /activitystream/file/upload',
      formWith('<svg xmlns="http://www.w3.org/2000/svg"/>', 'a.svg', { baseType, baseId }),
    )
  // The stored address begins with a prefix that the test's download doesn't take.
  const statusOf = async (ask: Ask, url: unknown) => (await ask.download(String(url).replace('/fundara', ''))).status
  expect((await upload(teacher, 'PUBLISHER_BANNER', 'a')).status).toBe(403)
  const foreign = await upload(teacher, 'USER', 'b')
  expect((await publisher('POST /profile/save', { bannerPath: foreign.url })).status).toBe(400)

  const [saved, dropped] = [
    await upload(publisher, 'PUBLISHER_BANNER', 'c'),
    await upload(publisher, 'PUBLISHER_BANNER', 'd'),
  ]
  expect(await statusOf(visitor(), saved.url)).toBe(403)
  await publisher('POST /profile/save', { bannerPath: saved.url })
  // The clock moves on 31 days before the sweep. By then the upload that no profile names is gone
  // and gives 400, while the saved one is still served.
  wait(31 * 24 * 60 * 60_000)
  await files.sweep()
  expect([await statusOf(visitor(), saved.url), await statusOf(visitor(), dropped.url)]).toEqual([200, 400])
})

// Asking again gives the same code, even after a save in between, because the code has its own
// column that saving the details doesn't touch. Once removed, it reads as null.
test('a connect code stays until it is removed', async () => {
  const ask = await (await startTestServer()).signIn('teacher')
  const { data: code } = await ask('POST /profile/connect/code')
  expect(code).toMatch(/^\w{8}$/)
  await ask('POST /profile/save', { bio: 'Hello' })
  expect((await ask('POST /profile/connect/code')).data).toBe(code)
  await ask('DELETE /profile/connect/code')
  expect((await ask('GET /profile/connect/code')).data).toBeNull()
})
