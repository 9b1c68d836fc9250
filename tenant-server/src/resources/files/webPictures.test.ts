/*
 * Runs a school's server beside a small local site and follows a picture's address from a
 * student's card to the bytes that a reader gets. `startWithSite` sets up both: `add` saves a card
 * and returns the school's address for the picture, `look` downloads from there, and `asked`
 * records what reached the site. Nothing is fetched before the first look, so a test can change
 * `pages` or the clock between the two. The tests cover how addresses are rewritten in cards and
 * themes, that a picture is fetched once and kept, what is refused, how readers wait, and whose
 * allowance is charged.
 */
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import sharp from 'sharp'
import { expect, onTestFinished, test } from 'vitest'
import type { Card, NewCard } from '#lesson/model/Lesson.ts'
import { spendOnFiles } from '../../http/DailyAllowance.ts'
import { type Ask, startTestServer } from '../../testServer.ts'
import { loadLesson, openEditor } from '../lessons/testLessons.ts'

const MINUTE = 60_000
const SHOWN = { Accept: 'image/webp,*/*' }

/** Ten to the eighth circles. */
const BOMB = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 9 9"><defs><circle id="a0" r="1"/>${Array.from(
  { length: 8 },
  (_, depth) => `<g id="a${depth + 1}">${`<use href="#a${depth}"/>`.repeat(10)}</g>`,
).join('')}</defs><use href="#a8"/></svg>`

/**
 * Made anew at each call, so `hugePicture` may overwrite its bytes. Equal input gives equal bytes,
 * which lets tests compare a download with a second call.
 */
const photo = () =>
  sharp({ create: { width: 40, height: 30, channels: 3, background: 'green' } })
    .png()
    .toBuffer()

/** A small file that says that it is a picture of 23,000 x 23,000 pixels. */
async function hugePicture(): Promise<Buffer> {
  const picture = await photo()
  // In a PNG the width stands at byte 16, after 8 of signature, 4 of length and 4 of chunk name,
  // and the height follows at 20. The header then claims 529 million pixels, though the data holds
  // 1,200.
  picture.writeUInt32BE(23_000, 16)
  picture.writeUInt32BE(23_000, 20)
  return picture
}

/** A school beside a site of the web, which answers with what lies in `pages` by now. */
async function startWithSite(pages: Record<string, Buffer | string | Promise<Buffer>>) {
  const asked: string[] = []
  const site = createServer(async (request, response) => {
    // Noted before the page is awaited, so a request that is still open counts too.
    asked.push(request.url!)
    // Looked up at each request: a test may add or replace a page later, or give a promise to hold
    // the answer back. A name without a page gets a 503.
    const page = await pages[request.url!.slice(1)]
    response.writeHead(page === undefined ? 503 : 200).end(page)
  })
  await new Promise<void>((resolve) => site.listen(0, '127.0.0.1', resolve))
  // Connections that are kept alive would delay the end of `close`, so they are cut at once.
  onTestFinished(() => new Promise<void>((resolve) => site.close(() => resolve()).closeAllConnections()))
  const server = await startTestServer({ privateHosts: ['127.0.0.1'] })
  const [student, teacher] = [await server.signIn('student1'), await server.signIn('teacher')]
  // The system picks the port, as the site listens on 0, so an address can only be built once it
  // is listening.
  const urlOf = (name: string) => `http://127.0.0.1:${(site.address() as AddressInfo).port}/${name}`
  const save = async (card: NewCard, id = 'own'): Promise<Card> => {
    // Saves a lesson of one card and returns that card as the server has stored it, with its
    // addresses rewritten. In the loaded lesson it is the second.
    await student('POST /lesson/saveLesson', { id, cards: [{ type: 'TEACHER', ...card }] })
    return (await loadLesson(student, id)).cards[1]!
  }
  /** Where pages find a picture that the student has put on a card. */
  const add = async (name: string) => {
    // Each name has a lesson of its own, so adding another picture doesn't take the first off its
    // card. The same name gives the same address again, since the file's id is a hash of learner
    // and URL.
    const card = await save({ components: [{ type: 'image', blob: { url: urlOf(name) } }] }, `lesson-${name}`)
    return card.components[0]!.blob.url!
  }
  /** Again when it was redirected too often, as to a busy machine's picture. */
  const look = (ask: Ask, address: string): Promise<Response> =>
    ask.download(address.replace('/fundara', ''), SHOWN).catch(() => look(ask, address))
  return { ...server, student, teacher, asked, urlOf, save, add, look }
}

const OF_SCHOOL = expect.stringMatching(/^\/fundara\/resource\/downloadResourceFile\?resourceId=web-\w+$/)

test('wherever a student’s card draws a picture of the web, it is one of the school', async () => {
  const { student, urlOf, save, ...server } = await startWithSite({})
  // The `&` shows whether an address survives being written into HTML, where it becomes `&amp;`.
  const url = urlOf('a.png?b=1&c')
  const html = `<p>Look: <a href="${url}">here</a> <img src="${url}"></p>`
  const template = { backgroundImage: `url(${url})` }
  const card = await save({
    styles: { backgroundImage: `url('${url}')` },
    notes: html,
    components: [
      { type: 'image', blob: { url, thumbnail: url } },
      { type: 'text', blob: { content: html } },
      { type: 'webpage', blob: { url, isLink: true } },
      { type: 'poll_bubble', blob: { bubbleContent: { url } } },
    ],
  })
  const [image] = card.components
  // One address serves for all places below, as the same learner shows the same URL in each.
  const drawn = image!.blob.url!
  // Only the `src` is exchanged; the link beside it still leads to the web. Escaping comes first,
  // so that it touches the original addresses alone.
  const mended = html.replaceAll('&', '&amp;').replace(/src="[^"]*"/, `src="${drawn}"`)
  expect(card).toMatchObject({
    styles: { backgroundImage: `url("${drawn}")` },
    notes: mended,
    components: [
      { blob: { url: OF_SCHOOL, thumbnail: drawn } },
      { blob: { content: mended } },
      { blob: { url } },
      { blob: { bubbleContent: { url: drawn } } },
    ],
  })

  // The same rule has to hold for every message by which an open editor changes a lesson, not just
  // for a whole lesson that is saved.
  const editor = await openEditor(server, student, 'own')
  const changed = (property: string) => ({ blob: [{ property, value: url }] })
  expect(await editor.send('componentUpdate', { id: image!.id, ...changed('url') })).toMatchObject({
    data: { blob: [{ value: drawn }] },
  })
  // Here the nested field is named by a path with a dot, and the answer must use the same key.
  const bubble = { id: card.components[3]!.id, blob: { 'bubbleContent.url': url } }
  expect(await editor.send('componentBatchUpdate', { components: [bubble] })).toMatchObject({
    data: { components: [{ blob: { 'bubbleContent.url': drawn } }] },
  })
  const link = { id: 'link', type: 'webpage', blob: { url } }
  // The bubble's own `url` is drawn and changes, while that of the web page on its inner card is a
  // link and stays. The content goes in as a JSON string and is expected back as an object.
  const answer = { url, card: { components: [link] } }
  const created = [
    { id: 'new', type: 'image', blob: { url } },
    { id: 'answer', type: 'poll_bubble', blob: { bubbleContent: JSON.stringify(answer) } },
  ]
  expect(await editor.send('componentBatchCreate', { cardId: card.id, components: created })).toMatchObject({
    data: { components: [{ blob: { url: drawn } }, { blob: { bubbleContent: { ...answer, url: drawn } } }] },
  })
  const theme = { name: 'Mine', content: JSON.stringify({ BLANK: template }) }
  const { data: themeId } = await student('PUT /theme', theme)
  // Once with the id of the theme just stored, once with an id that nothing here has stored.
  for (const id of [themeId, 'brought'])
    expect(await editor.send('lessonThemeUpdate', { themeId: id, theme: { id, ...theme } })).toMatchObject({
      data: { theme: { content: { BLANK: { backgroundImage: `url("${drawn}")` } } } },
    })
  const properties = { notes: html }
  expect(await editor.send('lessonMetaUpdate', { properties })).toMatchObject({
    data: { properties: { notes: mended } },
  })
})

test('a picture of the web that a student was given stays as it is while they go on writing beside it', async () => {
  const { student, save, db, ...server } = await startWithSite({})
  const text = (words: string, name = 'a.png') => `<p><img src="https://web.test/${name}"> ${words}</p>`
  const card = await save({ components: [{ id: 'text', type: 'text', blob: { content: '<p>Given</p>' } }] })
  // Written straight into the database, since saving it as the student would have exchanged the
  // address.
  db.run(
    'UPDATE component SET content = ? WHERE card_id = ?',
    JSON.stringify({ blob: { content: text('Given') } }),
    card.id,
  )
  // No save has counted the revision up for that change, so it is done by hand.
  db.run("UPDATE lesson SET revision = revision + 1 WHERE id = 'own'")
  const editor = await openEditor({ db, ...server }, student, 'own')
  const write = (value: string) =>
    editor.send('componentUpdate', { id: 'text', blob: [{ property: 'content', value }] })
  // The picture was in the text before, so its address comes back untouched. In the next message
  // `b.png` is new and becomes one of the school, while `a.png` beside it remains.
  const written = text('Given and written')
  expect(await write(written)).toMatchObject({ data: { blob: [{ value: written }] } })
  expect(await write(written + text('', 'b.png'))).toMatchObject({
    data: { blob: [{ value: expect.stringMatching(/a\.png.*resourceId=web-/) }] },
  })
})

test('the school fetches a photo once for all who look, and keeps it whatever its site shows later', async () => {
  const pages: Record<string, Buffer | string> = { photo: await photo() }
  const { student, teacher, asked, add, look, files, visitor, ...server } = await startWithSite(pages)
  const address = await add('photo')
  // Three looks at the same moment, two of them by one person, share the one fetch that is
  // running.
  const first = await Promise.all([student, teacher, student].map((ask) => look(ask, address)))
  expect(asked).toEqual(['/photo'])
  // From now on a second fetch would bring the bomb, so equal bytes prove that the stored copy was
  // used.
  pages.photo = BOMB
  for (const answer of [...first, await look(teacher, address), await look(visitor(), await add('photo'))])
    expect(Buffer.from(await answer.arrayBuffer())).toEqual(await photo())

  // The card still names the picture, so neither sixteen days nor two sweeps may remove it, and
  // the site must not be asked again.
  server.wait(8 * 24 * 60 * MINUTE)
  await files.sweep()
  server.wait(8 * 24 * 60 * MINUTE)
  await files.sweep()
  expect((await look(await server.signIn('teacher'), address)).status).toBe(200)
  expect(asked).toEqual(['/photo'])
})

test('of a heavy picture the school keeps its pixels alone', async () => {
  // The blur makes this small drawing too heavy to pass on as it is, so it is drawn, and the WebP
  // takes its place in the file's row. The name remains that of the address.
  const blurred = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 4 3">
    <filter id="f"><feGaussianBlur stdDeviation="1"/></filter><circle r="2" filter="url(#f)"/></svg>`
  const { teacher, add, look, db } = await startWithSite({ blurred })
  expect((await look(teacher, await add('blurred'))).headers.get('Content-Type')).toBe('image/webp')
  expect(db.all("SELECT type, name FROM resource_file WHERE id LIKE 'web-%'")).toEqual([
    { type: 'image/webp', name: 'blurred' },
  ])
})

test.each([
  ['a drawing that would take a browser hours', async () => BOMB],
  ['a picture of half a billion pixels', hugePicture],
  ['a page', async () => '<html><script>alert(1)</script></html>'],
])('%s is missing', { timeout: 60_000 }, async (_, make) => {
  // All three end in a 400 by different ways: the page fails the check of its type after it was
  // received, while the other two are images of which `shownPicture` gives nothing.
  const { teacher, add, look } = await startWithSite({ picture: await make() })
  expect((await look(teacher, await add('picture'))).status).toBe(400)
})

test('whoever looks at a picture that is long in coming waits in steps, so that the page’s other requests have their turn', async () => {
  let send = (_: Buffer) => {}
  // The executor runs at once, so `send` is already the promise's `resolve` when the server
  // starts.
  const coming = new Promise<Buffer>((resolve) => {
    send = resolve
  })
  const { teacher, asked, add, look, url } = await startWithSite({ photo: coming })
  const address = `${await add('photo')}&resourceFileType=THUMBNAIL`
  // Followed by hand, to see the single step. No other fetch of this learner is running, so the
  // step is the longest, one second, and then the answer redirects to the very same address, with
  // its `resourceFileType` kept.
  const first = await fetch(url + address, { redirect: 'manual' })
  expect([first.status, new URL(first.headers.get('Location')!, first.url).href]).toEqual([302, first.url])
  // Sent only after the redirect was seen; any earlier, the first request could have been answered
  // with the picture.
  send(await photo())
  expect((await look(teacher, address)).status).toBe(200)
  expect(asked).toEqual(['/photo'])
})

test('what didn’t come is asked for again after a while', async () => {
  // With no page the site answers 503, and the file's id is held as given up for a minute.
  const pages: Record<string, Buffer> = {}
  const { teacher, asked, add, look, wait } = await startWithSite(pages)
  const address = await add('photo')
  expect((await look(teacher, address)).status).toBe(400)
  pages.photo = await photo()
  // The site has the photo by now, but within that minute the school refuses without asking it.
  expect((await look(teacher, address)).status).toBe(400)
  expect(asked).toHaveLength(1)
  wait(11 * MINUTE)
  expect((await look(teacher, address)).status).toBe(200)
})

test('what comes from a site counts as sent by its learner, also when it is no picture', async () => {
  // Three million bytes that are no image: they are charged piece by piece as they arrive, before
  // the type is known.
  const { db, now, teacher, add, look } = await startWithSite({ page: 'a'.repeat(3_000_000) })
  const id = db.value<string>("SELECT id FROM account WHERE login = 'student1'")!
  expect((await look(teacher, await add('page'))).status).toBe(400)
  // Returns a function, as `toThrow` has to make the call itself.
  const spend = (bytes: number) => () => spendOnFiles({ db, user: { id, type: 'STUDENT' }, now: now() }, bytes)
  // Fills up the rest: 1,073,741,824 less 3,000,000 is 1,070,741,824. Had the page not been
  // counted, there would be room left and the next call would pass.
  spend(1024 ** 3 - 3_000_000)()
  expect(spend(0)).toThrow('error.too.much.sent')
})

test('the web’s pictures of a learner who has sent too much wait for another day, and come for others', async () => {
  const { db, now, signIn, teacher, add, look, urlOf } = await startWithSite({ photo: await photo() })
  const address = await add('photo')
  const id = db.value<string>("SELECT id FROM account WHERE login = 'student1'")!
  // The address was made before, so the allowance is met only when the teacher looks and the bytes
  // are fetched.
  spendOnFiles({ db, user: { id, type: 'STUDENT' }, now: now() }, 1024 ** 3)
  expect((await look(teacher, address)).status).toBe(403)

  // The same URL on another learner's card has a file and an id of its own, so neither the spent
  // allowance nor the failed fetch of the first touches it.
  const components = [{ type: 'image', blob: { url: urlOf('photo') } }]
  const other = await signIn('student2')
  await other('POST /lesson/saveLesson', { id: 'second', cards: [{ type: 'TEACHER', components }] })
  const { cards } = await loadLesson(other, 'second')
  expect((await look(teacher, cards[1]!.components[0]!.blob.url!)).status).toBe(200)
})
