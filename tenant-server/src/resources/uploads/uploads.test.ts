/*
 * Sends files to a test server by three routes, into the drive, to a base and as a copy of a drive
 * resource, and checks the answers and who may download the result. Each test starts a server of
 * its own. Within a test the order of calls counts: a name is taken, or a base has an owner, only
 * once an earlier upload has been awaited.
 */
import { readdirSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { formWith, startTestServer, temporaryFolder } from '../../testServer.ts'
import { COMMUNITY_ID } from '../drive/core/Entry.ts'
import { chime } from './demo.ts'

const PICTURE = '<svg xmlns="http://www.w3.org/2000/svg"/>'
/**
 * Takes `/fundara` out of an answer's address, as `download` is given paths without it.
 */
const addressOf = (answer: object) => String((answer as { url: string }).url).replace('/fundara', '')

// The ending alone lets nothing in: page.png holds HTML and song.mp3 plain text, and both are
// refused like setup.exe. A row without an object type expects the refusal.
test.each([
  ['Moon.SVG', PICTURE, 'SVG'],
  ['chime.wav', chime(), 'WAV'],
  ['page.png', '<html><script></script>', undefined],
  ['song.mp3', 'no sound', undefined],
  ['setup.exe', 'MZ', undefined],
  ['widget.zip', 'PK', undefined],
])('the upload of %s', async (name, content, objectType) => {
  const teacher = await (await startTestServer()).signIn('teacher')
  const { data, errorMsgKeys } = await teacher('POST /resource/upload', formWith(content, name))
  if (objectType) expect(data).toMatchObject({ name, objectType })
  else expect(errorMsgKeys).toEqual(['error.file.type'])
})

test('a file goes only into a folder that takes it, and opens to those who read that', async () => {
  const server = await startTestServer()
  const [teacher, colleague, admin] = await Promise.all((['teacher', 'teacher2', 'admin'] as const).map(server.signIn))
  const idOf = (name: string) => server.db.value<string>('SELECT id FROM drive_entry WHERE name = ?', name)!
  const into = (categoryObjectId: string) => formWith(PICTURE, 'Moon.svg', { categoryObjectId })
  const refused = [
    colleague!('POST /resource/upload', into(idOf('Science'))),
    teacher!('POST /resource/upload', into(idOf('Fractions'))),
    admin!('POST /resource/upload', into(COMMUNITY_ID)),
  ]
  // `Promise.all` keeps the order of the list, so 403 is the colleague's answer for Science, and
  // the two 400 belong to Fractions and `COMMUNITY_ID`.
  expect((await Promise.all(refused)).map(({ status }) => status)).toEqual([403, 400, 400])

  const { objectId } = (await colleague!('POST /resource/upload', into(idOf('Grade 5')))).data as { objectId: string }
  // The same name again in the same folder gets a number before its ending.
  expect((await colleague!('POST /resource/upload', into(idOf('Grade 5')))).data).toMatchObject({
    name: 'Moon (2).svg',
  })
  const address = `/resource/downloadResourceFile?resourceId=${objectId}`
  // The teacher may read what the colleague has put into Grade 5, while being an administrator
  // opens nothing.
  expect([(await teacher!.download(address)).status, (await admin!.download(address)).status]).toEqual([200, 403])
})

test('what keeps the server from storing a file isn’t called the user’s fault, and its log tells of it', async () => {
  const folder = temporaryFolder()
  const server = await startTestServer({ file: join(folder, 'school.sqlite') })
  const teacher = await server.signIn('teacher')
  const incoming = readdirSync(folder, { recursive: true, encoding: 'utf8' }).find((path) => path.endsWith('incoming'))!
  // Without its folder for incoming files the running server can't write the upload, which has to
  // end as 500 and not as a refusal.
  rmSync(join(folder, incoming), { recursive: true })
  expect(await teacher('POST /resource/upload', formWith(PICTURE, 'Moon.svg'))).toMatchObject({ status: 500 })
  expect(server.told.join()).toContain('ENOENT')
})

test('a base belongs to whoever has used it first, and takes what its type allows', async () => {
  const server = await startTestServer()
  const [teacher, student] = [await server.signIn('teacher'), await server.signIn('student1')]
  const form = (baseType = 'USER', content = PICTURE) => {
    const body = formWith(content, 'Moon.svg', { baseId: 'b1', baseType })
    body.append('scaledImage', new Blob(['small']))
    return body
  }
  const stored = await teacher('POST /file?baseId=b1', form())
  expect(stored).toMatchObject({ type: 'image/svg+xml', url: expect.stringContaining(String(stored.id)) })
  const refused = [
    student('POST /file', form()),
    teacher('POST /file', form('toString')),
    teacher('POST /file', form('USER', 'text')),
  ]
  expect((await Promise.all(refused)).map(({ errorMsgKeys: [key] }) => key)).toEqual([
    'error.access.denied',
    'error.invalid.request',
    'error.file.type',
  ])

  // The second question mark belongs to the value of `id`, which carries name, base, file and
  // scale in one.
  const lookUp = `GET /file?id=Moon.svg/b1/${stored.id}?imageScale=small` as const
  expect((await teacher(lookUp)).url).toContain('THUMBNAIL')
  expect([(await student(lookUp)).status, (await student.download(addressOf(stored))).status]).toEqual([403, 403])

  const id = server.db.value<string>("SELECT object_id FROM drive_entry WHERE name = 'The water cycle'")!
  const copy = await teacher(`POST /activitystream/file/copy?resourceId=${id}&baseId=b1`)
  expect([copy.id === id, (await teacher.download(addressOf(copy))).status]).toEqual([false, 200])
  // The student gets a base first, so that the 403 below is about the resource and not about the
  // base.
  await student('POST /file', formWith(PICTURE, 'Moon.svg', { baseId: 'b2', baseType: 'USER' }))
  expect((await student(`POST /activitystream/file/copy?resourceId=${id}&baseId=b2`)).status).toBe(403)
})
