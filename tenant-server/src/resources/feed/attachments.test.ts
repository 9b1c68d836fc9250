/*
 * Checks how attaching something to a post changes access to it: who may attach it, what the
 * post's readers can then open or copy, and what ends that. Most tests post as a teacher and then
 * ask as a student or a colleague, judging by the status or the data returned. The link previews
 * use a small web server on the local machine, which the school's server reaches only if the test
 * lists its host in privateHosts.
 */
import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { describe, expect, onTestFinished, test } from 'vitest'
import { FEED_REFUSALS } from '../../../contract/feed.ts'
import type { Ask } from '../../testServer.ts'
import { DENIED, dataOf, idOf } from '../classes/testClasses.ts'
import pizza from '../lessons/pizza.svg?raw'
import { feedOf, openFeed, postBody, upload, write } from './testFeed.ts'

const DAY = 24 * 60 * 60_000

describe('files', () => {
  test("a post takes only its author's uploads for it, of known kinds, and ten at most", async () => {
    const { science, teacher, teacher2 } = await openFeed()
    const link = (id: number) => ({ id: String(id), type: 'URL', url: 'https://example.org' })
    // Each row gives the attachments, the post's correlationId and the expected status. An upload
    // must come from the author and carry the same correlationId: the first row matches in id but
    // not in author, the second in author but not in id. A file name's ending doesn't settle the
    // kind, as 'words.png' fails while 'Dr. Moon' with a picture inside passes. Ten links are
    // accepted, eleven are not.
    const cases = [
      [[await upload(teacher2, 'theirs')], 'theirs', 403],
      [[await upload(teacher, 'other')], 'own', 403],
      [[await upload(teacher, 'own', 'run.exe')], 'own', 400],
      [[await upload(teacher, 'own', 'words.png')], 'own', 400],
      [[await upload(teacher, 'own', 'Dr. Moon', pizza)], 'own', 200],
      [[{ ...link(1), url: 'javascript:alert(1)' }], '', 400],
      [Array.from({ length: 11 }, (_, id) => link(id)), '', 400],
      [Array.from({ length: 10 }, (_, id) => link(id)), '', 200],
    ] as const
    for (const [attachments, correlationId, status] of cases) {
      const answer = await teacher('POST /feed/createPost', postBody([science], '', { attachments, correlationId }))
      expect(answer.status, JSON.stringify(attachments[0])).toBe(status)
    }
  })

  test('an upload that is not posted stays closed and goes after the holidays; the posted one and its copy stay', async () => {
    const { server, db, maths, teacher, amara } = await openFeed()
    // Both uploads carry the post's correlationId, but only the first is listed as an attachment,
    // so the second belongs to no post.
    const [posted, left] = [await upload(teacher, 'own'), await upload(teacher, 'own')]
    const post = await write(teacher, [maths], '', { attachments: [posted], correlationId: 'own' })
    expect((await amara.download(left.path)).status).toBe(403)
    const wish = { baseId: post.id, fileId: posted.id }
    const copy = await dataOf<{ objectId: string; name: string }>(amara, 'POST /feed/addToResources', wish)

    const isKept = (id: string) => Boolean(db.one('SELECT 1 FROM resource_file WHERE id = ?', id))
    // The waits add up: after 30 days all three files are kept, and after 31 the upload that was
    // never posted is swept away.
    for (const isStillNeeded of [true, false]) {
      server.wait((isStillNeeded ? 30 : 1) * DAY)
      await server.files.sweep()
      expect([posted.id, copy.objectId, left.id].map(isKept)).toEqual([true, true, isStillNeeded])
    }
  })
})

describe('lessons', () => {
  test('readers get a lesson without notes, to copy unless it is protected, and only while it is posted', async () => {
    const { db, maths, lessonId, teacher, amara } = await openFeed()
    const id = lessonId('Fractions')
    await teacher('POST /drive/updateMetaData', { idList: [id], notes: 'For my eyes' })
    expect((await amara('POST /lesson/findById', { id })).status).toBe(403)
    const post = await write(teacher, [maths], '', { attachments: [{ id, type: 'LESSON' }] })

    const lesson = await dataOf<{ editAccess: boolean }>(amara, 'POST /lesson/findById', { id })
    expect(lesson.editAccess).toBe(false)
    expect(JSON.stringify(lesson)).not.toContain('For my eyes')
    const copy = () => amara('POST /feed/addToResources', { baseId: post.id, fileId: id })
    expect((await copy()).status).toBe(200)
    // The post still lists the lesson and it can still be read; the protection alone now stops the
    // copying.
    db.run('UPDATE drive_entry SET protected = 1 WHERE object_id = ?', id)
    expect(await copy()).toMatchObject(DENIED)

    // An update without attachments takes the lesson off the post, and with it the students'
    // access.
    await teacher('POST /feed/updatePost', { id: post.id, content: 'No lesson today' })
    expect((await amara('POST /lesson/findById', { id })).status).toBe(403)
  })

  test("a colleague's lesson is not opened, neither as an attachment nor by a link under its id", async () => {
    const { db, maths, lessonId, teacher, amara } = await openFeed()
    const id = lessonId('Angles around us')
    const refused = await teacher(
      'POST /feed/createPost',
      postBody([maths], '', { attachments: [{ id, type: 'LESSON' }] }),
    )
    expect(refused.errorMsgKeys).toEqual([FEED_REFUSALS.notShareable])
    // A link may carry any id, here that of a lesson. Only an attachment of type LESSON may open a
    // lesson, otherwise a student could reach one by knowing its id.
    await write(amara, [idOf(db, 'teacher')], '', { attachments: [{ id, type: 'URL', url: 'https://example.org' }] })
    expect((await amara('POST /lesson/findById', { id })).status).toBe(403)
  })

  test("a colleague's lesson goes back to her with its folder, and stays open to the class", async () => {
    const { db, maths, lessonId, teacher, teacher2, amara } = await openFeed()
    const id = lessonId('Fractions')
    await write(teacher, [maths], '', { attachments: [{ id, type: 'LESSON' }] })
    const team = db.one<{ id: string }>("SELECT id FROM drive_entry WHERE name = 'Mathematics team'")!
    const folder = await dataOf<{ id: string }>(teacher, 'POST /drive/createFolder', {
      name: 'Plans',
      parentId: team.id,
    })
    await dataOf(teacher, 'POST /drive/move', [{ id, categoryId: folder.id }])
    // No readers are named because deleting the folder takes the lesson from nobody in the class,
    // as the last check shows.
    expect(await dataOf(teacher2, 'POST /drive/findUses', { idList: [folder.id] })).toMatchObject({ readers: [] })
    await dataOf(teacher2, 'POST /drive/delete', [{ id: folder.id }])
    expect((await amara('POST /lesson/findById', { id })).status).toBe(200)
  })

  test.each([
    ['', []],
    [', though a course keeps it', ['Numbers in autumn']],
  ])('a deleted lesson is marked, and closed to the class%s', async (_, keepers) => {
    const { db, maths, lessonId, teacher, amara } = await openFeed()
    const id = lessonId('Fractions')
    await write(teacher, [maths], '', { attachments: [{ id, type: 'LESSON' }] })
    // Without the entries that link to others, no course holds the lesson any more, which makes
    // the case with no keepers.
    if (keepers.length === 0) db.run('DELETE FROM drive_entry WHERE link_to IS NOT NULL')
    const uses = { audiences: [], readers: ['Maths 5B'], keepers }
    expect((await teacher('POST /drive/findUses', { idList: [id] })).data).toEqual(uses)
    await teacher('POST /drive/delete', [{ id }])
    expect((await feedOf(amara))[0]?.attachments.attachmentList).toMatchObject([{ title: 'Fractions', deleted: true }])
    const canOpen = async (ask: Ask) => {
      const { status, data } = await ask('POST /lesson/findById', { id })
      // A deleted lesson may still be answered with status 200 and a mark, so the status alone
      // doesn't tell whether it is open.
      return status === 200 && !(data as { deleted?: boolean }).deleted
    }
    // The class is shut out in both cases; the teacher can go on opening the lesson as long as a
    // course keeps it.
    expect([await canOpen(amara), await canOpen(teacher)]).toEqual([false, keepers.length > 0])
  })
})

describe('link previews', () => {
  // Offers rival values on purpose: two plain titles beside the og:title, an escaped ampersand,
  // and a canonical address on another host. The preview must take the og:title, decode it, and
  // keep the address that was asked for.
  const PAGE = `<title>Plain</title><meta property="og:title" content="Pizza &amp; parts">
    <meta name="description" content="Cut it"><link rel="canonical" href="https://elsewhere.example/">
    <meta property="og:image" content="/pizza.svg"><body><title>Late</title>`

  async function startSite(page = PAGE) {
    const asked: unknown[] = []
    const site = createServer(({ url }, response) => {
      // Notes each request, so that a test can prove that none was made.
      asked.push(url)
      response.setHeader('Content-Type', url === '/' ? 'text/html' : 'image/svg+xml').end(url === '/' ? page : pizza)
    }).listen(0, '127.0.0.1')
    // Port 0 lets the system choose a free port, which is known only once the server listens.
    await once(site, 'listening')
    onTestFinished(() => void site.close())
    return { asked, url: `http://127.0.0.1:${(site.address() as AddressInfo).port}/` }
  }

  test("tell the page's own words, and keep its picture at the school for the post's readers", async () => {
    const { url } = await startSite()
    const { maths, teacher, amara } = await openFeed({ privateHosts: ['127.0.0.1'] })
    type Preview = { meta: object; links: [{ thumbnail: [{ href: string }] }] }
    const { meta, links } = await dataOf<Preview>(teacher, 'POST /feed/getIframe', { url })
    expect(meta).toEqual({ title: 'Pizza & parts', description: 'Cut it', canonical: url })

    const thumbnailUrl = links[0].thumbnail[0].href
    await write(teacher, [maths], '', { attachments: [{ id: '1', type: 'URL', url, thumbnailUrl }] })
    // The site serves its picture as SVG, but readers get WebP from the school's server, so what
    // they load is a converted copy and not the site's own file.
    expect((await amara.download(thumbnailUrl.replace('/fundara', ''))).headers.get('Content-Type')).toBe('image/webp')
  })

  test('of a page with tags without end keep nobody waiting', async () => {
    // None of the 120,000 closing tags matches any of the 160,000 open ones. A parser that
    // searched all open tags for each closing one would take about 19 billion steps, far beyond a
    // test's time limit.
    const { url } = await startSite(`<title>Plain</title>${'<i>'.repeat(160_000)}${'</b>'.repeat(120_000)}`)
    const { amara } = await openFeed({ privateHosts: ['127.0.0.1'] })
    expect(await dataOf(amara, 'POST /feed/getIframe', { url })).toMatchObject({ meta: { title: 'Plain' } })
  })

  test("fetch nothing from the school's own network, and call such a page by its host", async () => {
    const { url, asked } = await startSite()
    const { teacher } = await openFeed()
    const preview = await dataOf(teacher, 'POST /feed/getIframe', { url })
    // The title falls back to the host with its port, since nothing of the page was read.
    expect(preview).toMatchObject({ meta: { title: new URL(url).host, canonical: url }, links: [] })
    expect(asked).toEqual([])
  })
})
