/*
 * Uploads a widget to a test server and follows it through listing, opening, deletion and the end
 * of its key. Refused uploads come first, so the check that no source is listed yet covers them
 * too.
 */
import { expect, test } from 'vitest'
import { formWith, startTestServer } from '../../testServer.ts'
import { zipOf } from '../imports/testImports.ts'

test('a widget is offered to the school, and its files open for a while by a key and to no origin’s cookies', async () => {
  const server = await startTestServer()
  const [admin, teacher] = [await server.signIn('admin'), await server.signIn('teacher')]
  // Both files lie below `dice/`, which unpacking drops: `dice/js/roll.js` is later fetched as
  // `js/roll.js`.
  const archive = await zipOf({ 'dice/index.html': '<script src="js/roll.js"></script>', 'dice/js/roll.js': 'roll()' })
  const sources = async () => JSON.stringify((await teacher('POST /drive/providers', {})).data)
  expect((await teacher('POST /resource/upload', formWith(archive, 'Dice.zip'))).errorMsgKeys).toEqual([
    'error.file.type',
  ])
  const withoutStart = formWith(await zipOf({ 'a.html': '' }), 'Dice.zip')
  expect((await admin('POST /resource/upload', withoutStart)).errorMsgKeys).toEqual(['error.widget.no.start.page'])
  expect(await sources()).not.toContain('widgets')

  const { id, objectId } = (await admin('POST /resource/upload', formWith(archive, 'Dice.zip'))).data as Record<
    string,
    string
  >
  const list = () => teacher('POST /drive/list', { sourceType: 'widgets', categoryObjectId: 'widgets' })
  expect(await sources()).toContain('widgets')
  expect((await list()).data).toMatchObject([{ name: 'Dice', objectType: 'WIDGET', rights: { edit: false } }])
  expect((await server.visitor().download(`/resource/${objectId}/index.html`)).status).toBe(403)

  const page = await teacher.download(`/resource/${objectId}/index.html`)
  expect(page.headers.get('content-security-policy')).toBe('sandbox allow-scripts')
  // `page.url` is the address after the redirect, key included, so relative paths resolve beside
  // the page. A sandboxed page sends `null` as its origin.
  const fetchAsWidget = (path: string) => fetch(new URL(path, page.url), { headers: { Origin: 'null' } })
  const script = await fetchAsWidget('js/roll.js')
  expect([
    await script.text(),
    script.headers.get('content-type'),
    script.headers.get('access-control-allow-origin'),
  ]).toEqual(['roll()', 'text/javascript', '*'])
  // The first path lies outside the widget and the second has a forged key. The third has a good
  // key but names no unpacked file, hence 400 instead of 403.
  const refused = ['/fundara/login/user', '/fundara/widget/forged/index.html', 'missing.js'].map(fetchAsWidget)
  expect((await Promise.all(refused)).map(({ status }) => status)).toEqual([403, 403, 400])

  await admin('POST /drive/delete', [{ id }])
  expect([(await list()).data, (await sources()).includes('widgets')]).toEqual([[], false])
  // A key lasts 60 minutes, so 61 is just past its end. It is read before the file is looked up,
  // hence 403 and not 400.
  server.wait(61 * 60_000)
  expect((await fetchAsWidget('js/roll.js')).status).toBe(403)
})
