import { expect, onTestFinished, test } from 'vitest'
import { startTestServer } from '../../testServer.ts'
import { startStandInCloud } from '../drive/outside/standInCloud.ts'
import { readLesson } from '../lessons/records.ts'

async function open() {
  const cloud = await startStandInCloud()
  onTestFinished(cloud.close)
  const server = await startTestServer({ driveSources: cloud.sources, privateHosts: ['127.0.0.1'] })
  return { cloud, server, maya: server.visitor() }
}

test('any origin learns whether a school has the app, but nothing else', async () => {
  const ask = ({ url }: { url: string }, path = '/config/gdriveapp/enabled') =>
    fetch(`${url}/fundara${path}`, { headers: { Origin: 'https://other.example' } })
  const { server } = await open()
  const [without, withIt] = [await ask(await startTestServer()), await ask(server)]
  expect([await without.json(), await withIt.json()]).toMatchObject([{ data: false }, { data: true }])
  // With '*' and no credentials header, browsers keep the answer from a page that asked with
  // cookies.
  expect(['origin', 'credentials'].map((name) => withIt.headers.get(`access-control-allow-${name}`))).toEqual([
    '*',
    null,
  ])
  // This route is public as well, but it isn't opened to other origins.
  expect((await ask(server, '/drive/google/landing')).status).toBe(403)
})

test('a teacher signs in from Google, and her new lesson gets a shortcut in her folder there', async () => {
  const { cloud, server, maya } = await open()
  const signIn = (code: string) => maya('POST /resource/gdriveapp/callback', { code, callbackUrl: server.url })
  expect((await maya('POST /login/oauth/key', { oauthProvider: 'googledrive', usageType: 'GDRIVEAPP' })).data).toBe(
    'school',
  )
  // A good code isn't enough while no account is linked to that Google identity; the row inserted
  // next makes the link.
  expect((await signIn('given')).errorMsgKeys).toEqual(['oauth.registration.disabled'])
  server.db.run(
    "INSERT INTO provider_identity (provider, subject, account_id) SELECT 'Google', 'maya-at-google', id FROM account WHERE login = 'teacher'",
  )
  expect((await signIn('forged')).status).toBe(400)
  expect((await signIn('given')).infoMsgKeys).toEqual(['success.oauth.existing.user.logged.in'])
  expect((await maya('GET /drive/google/file/types')).data).toEqual(expect.arrayContaining(['LESSON', 'ASSESSMENT']))

  const create = (googleFolderId: string, objectType = 'LESSON') =>
    maya('POST /drive/google/create', { objectType, name: 'Tides', googleFolderId })
  // A folder that Google doesn't know is the user's mistake and gets its own message.
  expect((await create('gone')).errorMsgKeys).toEqual(['error.google.folder.not.found'])
  // Refused by type, although the folder exists.
  expect((await create('id:maths', 'RUBRIC')).status).toBe(403)
  const { objectId } = (await create('id:maths')).data as { objectId: string }
  // The lengths must match too, so the two refused tries have left no file in the cloud. The count
  // of entries below shows the same for this server.
  expect(cloud.created).toMatchObject([{ name: 'Tides', parents: ['id:maths'], appProperties: { objectId } }])
  expect(server.db.all("SELECT 1 FROM drive_entry WHERE name = 'Tides'")).toHaveLength(1)
  expect(readLesson(server.db, objectId)?.cards).toHaveLength(2)

  const isValid = async () => (await maya('GET /drive/gdriveapp/accesstoken/valid')).data
  expect(await isValid()).toBe(true)
  cloud.revoke()
  // A withdrawn consent is an ordinary answer here, not an error.
  expect(await isValid()).toBe(false)
})

test('only a window that goes there signs the browser out, not a picture or a frame that others have written', async () => {
  const teacher = await (await startTestServer()).signIn('teacher')
  // The last one sends no `Sec-Fetch-Dest`, so only its `Accept` shows that a picture is wanted.
  // The frame does accept HTML and must be refused by its destination.
  const asked: Record<string, string>[] = [
    { 'Sec-Fetch-Dest': 'image' },
    { 'Sec-Fetch-Dest': 'iframe', Accept: 'text/html' },
    { Accept: 'image/webp,*/*' },
  ]
  for (const headers of asked) expect((await teacher.download('/drive/google/logout', headers)).status).toBe(403)
  // The session has outlived all three tries, so the 401 at the end comes from the real
  // navigation.
  expect((await teacher('GET /profile/')).status).toBe(200)
  await teacher.download('/drive/google/logout', { 'Sec-Fetch-Dest': 'document' })
  expect((await teacher('GET /profile/')).status).toBe(401)
})
