/*
 * Follows files from their upload to their removal: who may read them, which type they get, in
 * which form pages show them, whose turn it is to have something made, and when their bytes leave
 * the disk. Each test starts a server of its own, so that none sees another's files, but the last
 * needs only a store. Most go over HTTP through `startSchool`, whose `upload`, `download` and
 * `onDisk` act as the teacher and look into the folder of the bytes. Time passes only as the tests
 * move the server's clock with `wait`.
 */
import { mkdirSync, readdirSync, rmdirSync, rmSync, writeFileSync } from 'node:fs'
import { connect } from 'node:net'
import { dirname } from 'node:path'
import { setImmediate } from 'node:timers/promises'
import sharp from 'sharp'
import { expect, test } from 'vitest'
import { line } from '../../http/fields.ts'
import { refusal } from '../../http/refusal.ts'
import { resource } from '../../http/resource.ts'
import { Store } from '../../store/Store.ts'
import { formWith, startTestServer } from '../../testServer.ts'
import { workingFor } from '../../work/workingFor.ts'
import { idOf } from '../classes/testClasses.ts'
import { inTurnWithFolder } from '../conversions/programs.ts'
import { forgetUnusedFiles } from './forgetUnusedFiles.ts'
import { copyFile, type StoredFile } from './records.ts'
import { besideOwn } from './shownPicture.ts'

const WEEK = 7 * 24 * 60 * 60_000

/**
 * Uploads without the rules of a real resource. The title "taken" is refused when the file has
 * already arrived, so that there is something to clean up; the second route takes nothing but
 * pictures.
 */
const uploads = resource({
  'POST /test/upload': {
    access: 'public',
    upload: { limit: 200_000 },
    body: { title: line.optional() },
    answer: ({ files, file, user, body }) => {
      if (body.title === 'taken') throw refusal(409, 'error.name.taken')
      return files.keep(file, { ownerId: user?.id, name: body.title })
    },
  },
  'POST /test/picture': { access: 'public', upload: { types: /^image\// }, answer: () => true },
})

async function startSchool() {
  const school = await startTestServer({ moreResources: [uploads] })
  const teacher = await school.signIn('teacher')
  const upload = async (content: Buffer | string, name = 'file') =>
    (await teacher('POST /test/upload', formWith(content, name))).data as StoredFile
  const download = (file: StoredFile, more = '', headers = {}) =>
    teacher.download(`/resource/downloadResourceFile?resourceId=${file.id}${more}`, headers)
  // `pathOf` only joins a hash to the folder, so any hash leads there. The list goes into
  // `incoming` too, where bytes lie before they are whole, and is sorted so that two of them can
  // be compared.
  const onDisk = () => readdirSync(dirname(school.files.pathOf({ hash: 'a', type: '' })), { recursive: true }).sort()
  return { ...school, teacher, upload, download, onDisk }
}

const picture = (width: number, height: number) => sharp({ create: { width, height, channels: 3, background: 'teal' } })

test('its uploader reads a file whole, in part or not again, and nobody else does', async () => {
  const { upload, download, signIn, visitor } = await startSchool()
  const file = await upload('0123456789', 'Zoë’s "notes".txt')
  const whole = await download(file)
  expect(await whole.text()).toBe('0123456789')
  // The name is sent as percent-encoded UTF-8: ë is the two bytes C3 AB, and the curly apostrophe
  // the three bytes E2 80 99.
  expect(whole.headers.get('content-disposition')).toContain("''Zo%C3%AB%E2%80%99s")
  // Nor does the browser's cache show it to who sits there next.
  expect(whole.headers.get('vary')).toBe('Origin, Cookie')
  // Both ends of a range belong to it, so 4-6 gives three bytes. One that starts at 40 lies behind
  // all ten, and is refused.
  const part = await download(file, '', { Range: 'bytes=4-6' })
  expect([part.status, await part.text()]).toEqual([206, '456'])
  expect((await download(file, '', { Range: 'bytes=40-' })).status).toBe(416)
  // `fetch` adds `no-cache` to a conditional request that has no Cache-Control of its own, and
  // that would ask for the whole file again.
  const known = { 'If-None-Match': whole.headers.get('etag'), 'Cache-Control': 'max-age=0' }
  expect((await download(file, '', known)).status).toBe(304)
  for (const stranger of [await signIn('admin'), visitor()]) {
    expect((await stranger(`GET /resource/downloadResourceFile?resourceId=${file.id}`)).status).toBe(403)
  }
})

test('a file is what it holds, whatever it is called, and never acts as a page of the school', async () => {
  const { upload, download } = await startSchool()
  // Most names contradict the content. "BMI" begins with the two letters that open a bitmap, but
  // is a table all the same, and UTF-16 has a zero byte in each plain letter without being binary.
  // Bytes of no known kind don't become a film by their name.
  const cases: [content: Buffer | string, name: string, type: string][] = [
    [await picture(2, 2).png().toBuffer(), 'a.csv', 'image/png'],
    ['<!DOCTYPE html><script>alert(1)</script>', 'a.png', 'text/html'],
    ['<?xml version="1.0"?><!-- a --><svg onload="alert(1)"/>', 'a.jpg', 'image/svg+xml'],
    ['BMI;name\n21;Ben', 'a.csv', 'text/csv'],
    [Buffer.from('\ufeffName;かな', 'utf16le'), 'a.csv', 'text/csv'],
    ['%PDF-1.4\n', 'a', 'application/pdf'],
    [Buffer.from([0, 1, 2, 3]), 'a.mp4', 'application/octet-stream'],
    ['', 'a', 'text/plain'],
  ]
  for (const [content, name, type] of cases) {
    const { headers } = await download(await upload(content, name))
    expect(headers.get('content-type'), name).toBe(type)
    // Checked for every case, also the harmless ones: a browser saves the file instead of opening
    // it, and if it is opened after all, the sandbox keeps its scripts from running.
    expect(headers.get('content-disposition')).toMatch(/^attachment/)
    expect(headers.get('content-security-policy')).toMatch(/sandbox$/)
  }
})

test('an upload that is refused or breaks off leaves nothing', async () => {
  const { teacher, upload, onDisk, url, told } = await startSchool()
  // Exactly the limit is still accepted, and one byte more is refused below. This file is kept, so
  // it belongs to what is there `before`.
  expect(await upload(Buffer.alloc(200_000))).toMatchObject({ size: 200_000 })
  const before = onDisk()
  const twice = formWith('a', 'a')
  twice.append('file', new Blob(['b']), 'b')
  // The form must have exactly one file: `twice` has two, the empty form none, and the plain
  // object is no form at all.
  const cases: [path: 'upload' | 'picture', body: unknown, key: string][] = [
    ['upload', formWith(Buffer.alloc(200_001), 'a'), 'error.file.size'],
    ['upload', formWith(Buffer.alloc(9_000_000), 'a'), 'error.file.size'],
    ['upload', formWith('a', 'a', { title: 'taken' }), 'error.name.taken'],
    ['upload', formWith('a', 'a', { title: 'a'.repeat(501) }), 'error.request.too.large'],
    ['upload', twice, 'error.invalid.request'],
    ['upload', new FormData(), 'error.invalid.request'],
    ['upload', { file: 'a' }, 'error.invalid.request'],
    ['picture', formWith('a', 'a.png'), 'error.file.type'],
  ]
  for (const [path, body, key] of cases) {
    expect((await teacher(`POST /test/${path}`, body)).errorMsgKeys).toEqual([key])
    // Compared after each case and not once at the end, so that a leftover shows up with the
    // request that left it.
    expect(onDisk()).toEqual(before)
  }
  // The part begins, but no closing boundary follows. Sent as a whole request, it is refused as a
  // broken form.
  const start = '--b\r\nContent-Disposition: form-data; name="file"; filename="a"\r\n\r\nhalf of it'
  const form = 'multipart/form-data; boundary=b'
  expect((await teacher('POST /test/upload', start, { 'Content-Type': form })).status).toBe(400)

  // Only a bare socket can promise 999 bytes and hang up after fewer.
  const socket = connect(Number(new URL(url).port), '127.0.0.1')
  socket.write(`POST /fundara/test/upload HTTP/1.1\r\nHost: a\r\nContent-Type: ${form}\r\nContent-Length: 999\r\n\r\n`)
  socket.write(start)
  // Waits until the half file is on the disk. Without this, the comparison after `destroy` could
  // pass before anything had arrived.
  await expect.poll(onDisk, { timeout: 10_000 }).not.toEqual(before)
  socket.destroy()
  await expect.poll(onDisk, { timeout: 10_000 }).toEqual(before)
  expect(told).toEqual([])
})

test('a thumbnail stands as the photo was taken, and shows what there is of one that was cut off', async () => {
  const { upload, download } = await startSchool()
  const thumbnail = async (content: Buffer | string) => download(await upload(content), '&resourceFileType=THUMBNAIL')
  // Orientation 6 asks viewers to turn the picture by a quarter. Stored as 1200 × 600, it stands
  // as 600 × 1200, and 240 × 480 has that shape; without the turn the thumbnail would lie on its
  // side.
  const photo = await picture(1200, 600).withMetadata({ orientation: 6 }).jpeg().toBuffer()
  for (const content of [photo, photo.subarray(0, photo.length / 2)]) {
    const small = await thumbnail(content)
    expect(await sharp(Buffer.from(await small.arrayBuffer())).metadata()).toMatchObject({ width: 240, height: 480 })
  }

  // Nothing here draws these, so that browsers get them as they are.
  const bitmap = (side: number) => {
    // Two letters and sixteen numbers of four bytes make 66 bytes for any `side`. Only the claimed
    // width and height grow, so the second bitmap below is refused for its claim of 121 million
    // pixels and not for its length.
    const fields = Uint32Array.of(66, 0, 62, 40, side, side, 0x1_0001, ...Array.from({ length: 9 }, () => 0))
    return Buffer.concat([Buffer.from('BM'), Buffer.from(fields.buffer)])
  }
  expect((await thumbnail(bitmap(1))).status).toBe(200)
  expect((await thumbnail(bitmap(11_000))).status).toBe(400)

  // What claims too many pixels or is no picture has none.
  const huge = await picture(16, 16).jpeg().toBuffer()
  // FF C0 opens the frame of a baseline JPEG, and its height and width follow five bytes further
  // on, two bytes each. Both become 0x4000, which is 16,384, while the data still holds 16 × 16
  // pixels.
  const frame = huge.indexOf(Buffer.from([0xff, 0xc0]))
  huge.writeUInt32BE(0x4000_4000, frame + 5)
  expect((await thumbnail(huge)).status).toBe(400)
  expect((await thumbnail('words')).status).toBe(400)
})

test("a learner's long animation stands still, a teacher's goes on", async () => {
  const { teacher, upload, download, signIn, wait } = await startSchool()
  const student = await signIn('student1')
  // Thirty frames, each in one shade of grey from 0 to 232, so that no two are alike. Together
  // they have 120 million pixels, though the GIF itself stays small.
  const frames = Array.from({ length: 30 }, (_, at) => Buffer.alloc(2000 * 2000, at * 8))
  // `sharp` takes an animation as one tall picture: 60,000 rows, cut into frames every 2000 rows.
  const raw = { width: 2000, height: 2000 * frames.length, channels: 1, pageHeight: 2000 } as const
  const film = await sharp(Buffer.concat(frames), { raw }).gif({ effort: 1 }).toBuffer()
  const asked = { Accept: 'image/avif,image/webp,*/*;q=0.8' }
  const countPages = async (answer: Response) =>
    (await sharp(Buffer.from(await answer.arrayBuffer()), { animated: true }).metadata()).pages ?? 1
  const own = await upload(film)
  expect(await countPages(await download(own, '', asked))).toBe(30)
  // A byte behind the end of the GIF changes its hash but not its pictures. So this file can't be
  // answered with what was made for the first one.
  const inDrive = await teacher('POST /resource/upload', formWith(Buffer.concat([film, Buffer.of(1)]), 'a.gif'))
  const { objectId: id } = inDrive.data as { objectId: string }
  expect(await countPages(await teacher.download(`/resource/downloadResourceFile?resourceId=${id}`, asked))).toBe(30)
  wait(1)
  // The same bytes as the teacher's own file, now a student's as well. That must not make hers
  // stand still.
  await student('POST /test/upload', formWith(film, 'a.gif'))
  expect(await countPages(await download(own, '', asked))).toBe(30)
  // Again one more byte, a different one, so that no teacher has a file with this hash and the
  // student's rules apply.
  const theirs = (await student('POST /test/upload', formWith(Buffer.concat([film, Buffer.of(0)]), 'a.gif'))).data
  const path = `/resource/downloadResourceFile?resourceId=${(theirs as StoredFile).id}`
  expect(await countPages(await student.download(path, asked))).toBe(1)
  // Too long for any page, it still has its first picture.
  const dots = { width: 2, height: 4004, channels: 1, pageHeight: 4 } as const
  // 8008 bytes are 2 × 4004 pixels, and pages of 4 rows make 1001 frames of them. `Buffer.from`
  // keeps only the lowest eight bits of each number, so the shades start anew after 255.
  const longest = await sharp(Buffer.from(Array.from({ length: 8008 }, (_, at) => at)), { raw: dots })
    .gif()
    .toBuffer()
  expect(await countPages(await download(await upload(longest), '', asked))).toBe(1)
})

const drawing = (content: string) => `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 50">${content}</svg>`
/**
 * Each group draws the one before it ten times, so `a8` draws the circle `a0` 10 to the power of 8
 * times: a hundred million circles from a few lines of text.
 */
const groups = Array.from(
  { length: 8 },
  (_, at) => `<g id="a${at + 1}">${`<use href="#a${at}" x="1"/>`.repeat(10)}</g>`,
)

test('pages show a picture of bounded size, and its file stays as it is', async () => {
  const { upload, download, signIn } = await startSchool()
  const student = await signIn('student1')
  const uploadAsStudent = async (content: string) =>
    (await student('POST /test/upload', formWith(content, 'a.svg'))).data as StoredFile
  // Asks as the `img` of a page does, with an Accept that names WebP. It gives the status of a
  // refusal, "svg" for a drawing that is sent as such, or else format and width.
  const show = async (file: StoredFile, ask = download) => {
    const answer = await ask(file, '', { Accept: 'image/avif,image/webp,*/*;q=0.8' })
    if (answer.status !== 200) return answer.status
    if (answer.headers.get('content-type') === 'image/svg+xml') return 'svg'
    const { format, width } = await sharp(Buffer.from(await answer.arrayBuffer())).metadata()
    return `${format} ${width}`
  }
  const own = (file: StoredFile, more = '', headers = {}) =>
    student.download(`/resource/downloadResourceFile?resourceId=${file.id}${more}`, headers)

  const huge = await upload(await picture(8000, 5000).png({ palette: true }).toBuffer())
  expect(await show(huge)).toBe('webp 4096')
  expect(await show(huge, (file, _, headers) => download(file, '&forceSave=true', headers))).toBe('webp 4096')
  // Without an Accept that names kinds of pictures, the file itself comes in its full width of
  // 8000.
  expect((await sharp(Buffer.from(await (await download(huge)).arrayBuffer())).metadata()).width).toBe(8000)
  expect(await show(await upload(await picture(40, 30).png().toBuffer()))).toBe('png 40')

  // What says that it is a text or of another kind is a picture for browsers all the same.
  const photo = await picture(16, 16).jpeg().toBuffer()
  // The frame now claims 6000 × 6000 pixels (0x1770 each), more than the 4096 that a page gets, so
  // the answer shows whether the file was recognised as a picture.
  photo.writeUInt32BE(0x1770_1770, photo.indexOf(Buffer.from([0xff, 0xc0])) + 5)
  // A JPEG comment whose length is written as two spaces, 0x2020. That counts its own two bytes,
  // so 0x201e letters follow. The start marker is already here, which is why the photo goes on
  // from its third byte.
  const note = Buffer.concat([Buffer.from('\xff\xd8\xff\xfe  ', 'latin1'), Buffer.alloc(0x201e, 'a')])
  expect(await show(await upload(Buffer.concat([note, photo.subarray(2)])))).toBe('webp 4096')
  const renamed = await picture(40, 30).avif({ effort: 0 }).toBuffer()
  // The brand at byte 8 says which kind of file it is. `mif1` is the general one for HEIF
  // pictures, and takes the place of the one for AVIF.
  renamed.write('mif1', 8)
  expect(await show(await upload(renamed))).toBe('webp 40')

  const simple = await uploadAsStudent(drawing('<rect width="9" height="9"/>'))
  expect(await show(simple, own)).toBe('svg')
  // A filter costs the browser work that the length of the file doesn't show. A student's drawing
  // with one is therefore sent as pixels, while a teacher's stays an SVG, even with a view box of
  // 40,000 × 20,000.
  const blurred =
    '<filter id="f"><feGaussianBlur stdDeviation="1"/></filter><rect width="9" height="9" filter="url(#f)"/>'
  expect(await show(await uploadAsStudent(drawing(blurred)), own)).toBe('webp 2048')
  expect(await show(await upload(drawing(`${blurred}<g/>`).replace('100 50', '40000 20000')))).toBe('svg')
  // The same costs in disguise: `&#102;` is an "f" for the XML parser, and `\69` an "i" for the
  // CSS parser, so both say "filter". The third has no filter, but 21 transparent groups inside
  // each other. A search for the plain word would miss all three.
  const hidden = [
    '<rect width="9" height="9" style="&#102;ilter:blur(1px)"/>',
    String.raw`<rect width="9" height="9" style="f\69lter:blur(1px)"/>`,
    `${'<g opacity=".9">'.repeat(21)}<rect width="9" height="9"/>${'</g>'.repeat(21)}`,
  ]
  for (const content of hidden) expect(await show(await uploadAsStudent(drawing(content)), own)).toBe('webp 2048')
  const nested = drawing(`<defs><circle id="a0" r="9"/>${groups.join('')}</defs><use href="#a8"/>`)
  // Nobody gets this one shown, not even its teacher. The student's is refused as a picture and as
  // a thumbnail, but can still be downloaded as the file it is.
  expect(await show(await upload(nested))).toBe(400)
  const bomb = await uploadAsStudent(nested)
  expect(await show(bomb, own)).toBe(400)
  expect((await own(bomb, '&resourceFileType=THUMBNAIL')).status).toBe(400)
  expect((await own(bomb)).status).toBe(200)
}, 120_000)

test('a phone gets a large picture in the size of its screen, also while a board loads it', async () => {
  const { upload, download } = await startSchool()
  const show = async (file: StoredFile, device: string, accept = 'image/avif,image/webp,*/*;q=0.8') => {
    const answer = await download(file, '', {
      Accept: accept,
      'User-Agent': `Mozilla/5.0 (Linux; Android 10; K) ${device}`,
    })
    const { width, height, pages = 1 } = await sharp(Buffer.from(await answer.arrayBuffer())).metadata()
    return [width, height, pages]
  }
  // The two differ only in the word "Mobile".
  const [phone, board] = ['Chrome/126.0.0.0 Mobile Safari/537.36', 'Chrome/126.0.0.0 Safari/537.36']
  const pixels = (width: number, height: number) => picture(width, height).png({ palette: true }).toBuffer()
  const photo = await upload(await pixels(3000, 4000))
  // Both ask at the same moment for the same file, so a form that is being made for one must not
  // be handed to the other. The phone's shorter side becomes 960, which makes 3000 × 4000 into 960
  // × 1280.
  expect(await Promise.all([show(photo, phone), show(photo, board)])).toEqual([
    [960, 1280, 1],
    [3000, 4000, 1],
  ])
  expect(await show(photo, phone, '*/*')).toEqual([3000, 4000, 1])
  const huge = await upload(await pixels(8000, 5000))
  expect(await Promise.all([show(huge, phone), show(huge, board)])).toEqual([
    [1536, 960, 1],
    [4096, 2560, 1],
  ])
  // Stored lying, it stands as 1500 × 6000, and 960 for the shorter side gives 3840 for the
  // longer. The infographic would get 4800 that way, so there the bound of 4096 decides: 1000 ×
  // 4096 / 5000 is 819.
  const turned = await upload(await picture(6000, 1500).jpeg().withMetadata({ orientation: 6 }).toBuffer())
  const infographic = await upload(await pixels(1000, 5000))
  expect(await Promise.all([show(turned, phone), show(infographic, phone)])).toEqual([
    [960, 3840, 1],
    [819, 4096, 1],
  ])
  // The shorter side is below 960 already, and nothing is enlarged.
  expect(await show(await upload(await pixels(1200, 800)), phone)).toEqual([1200, 800, 1])
  // Two frames of 1500 × 1500, one above the other. A phone gets the animation with both frames
  // and in its full size.
  const raw = { width: 1500, height: 3000, channels: 1, pageHeight: 1500 } as const
  const frames = Buffer.concat([Buffer.alloc(1500 * 1500), Buffer.alloc(1500 * 1500, 99)])
  expect(await show(await upload(await sharp(frames, { raw }).gif({ effort: 1 }).toBuffer()), phone)).toEqual([
    1500, 1500, 2,
  ])
})

test('what a teacher opens of a student’s doesn’t hold up her own documents', async () => {
  const { files, db } = await startTestServer()
  const turnFor = (login: string) => {
    const file = files.add(login, { type: 'application/pdf', name: 'a.pdf', ownerId: idOf(db, login) })
    // The name in `workingFor` says in whose turn work is done, so it is enough to return it
    // instead of converting anything.
    const look = () => besideOwn(db, file, () => workingFor.getStore()?.name)
    return workingFor.run({ name: 'maya', isStaff: true }, look)
  }
  expect(turnFor('teacher')).toBe('maya')
  // Three different names: each student's files have a turn of their own, and neither is the
  // teacher's.
  expect(new Set([turnFor('student1'), turnFor('student2'), 'maya']).size).toBe(3)
})

test('a teacher’s own office file waits for one of a student’s, not for all that she has opened', async () => {
  const { files, db } = await startTestServer()
  const done: string[] = []
  const open = (login: string) => {
    const file = files.add(login, { type: 'application/msword', name: 'a.doc', ownerId: idOf(db, login) })
    // Writes down the owner when the turn comes, so that `done` has the order in which the work
    // was let in.
    const convert = () => inTurnWithFolder(async () => void done.push(login))
    return workingFor.run({ name: idOf(db, 'teacher'), isStaff: true }, () => besideOwn(db, file, convert))
  }
  await Promise.all(['student1', 'student1', 'student1', 'teacher'].map(open))
  // The first begins at once, as nobody is before it. The teacher asked last, but goes before the
  // student's other two, since those wait behind their own first one.
  expect(done).toEqual(['student1', 'teacher', 'student1', 'student1'])
})

test('what is being made for a class is made once, no teacher waits for it, and the class gets hers', async () => {
  const { files } = await startTestServer()
  const file = files.add('a', { type: 'application/pdf', name: 'a.pdf' })
  const page = { bytes: Buffer.from('page'), type: 'image/webp' }
  // Never settles, like a turn that doesn't come. The students can get their page only from what
  // the teacher has made.
  const learnersTurn = new Promise<void>(() => {})
  const made: string[] = []
  const open = (name: string, isStaff: boolean, turn?: Promise<void>) =>
    workingFor.run({ name, isStaff }, () =>
      files.variant(file, 'PAGE 1', async () => {
        made.push(name)
        await turn
        return page
      }),
    )
  // Both students share one key in `beingMade`, so the second joins the first. The teacher's key
  // differs, and she begins anew; when hers is done, `makeVariant` ends the making of the class
  // with the same content.
  const ofClass = ['student1', 'student2'].map((name) => open(name, false, learnersTurn))
  const ofTeacher = await open('teacher', true)
  expect(ofTeacher).toMatchObject({ type: page.type })
  expect(await Promise.all(ofClass)).toEqual([ofTeacher, ofTeacher])
  // The second student is missing because `make` was never called for that request.
  expect(made).toEqual(['student1', 'teacher'])
})

test('copies share their bytes, which go with all that was made of them once nothing has used them for a week', async () => {
  const { db, files, upload, download, onDisk, wait, signIn } = await startSchool()
  const before = onDisk()
  const file = await upload('a slide')
  // A row of its own for the same hash. With the next upload there are three rows, but still one
  // file of bytes.
  const copy = copyFile(db, file.id, { id: 'copy', ownerId: file.ownerId })
  await upload('a slide')
  await files.variant(file, 'CONVERTED', async () => ({ bytes: Buffer.from('%PDF'), type: 'application/pdf' }))
  expect(await (await download(copy, '&resourceFileType=CONVERTED')).text()).toBe('%PDF')
  // Two more names in the folder: one for the slide, shared by its three rows, and one for the
  // PDF.
  expect(onDisk()).toHaveLength(before.length + 2)

  // A table that the server doesn't know, to show that any reference to `resource_file` keeps a
  // file. The row with NULL refers to none, and must not stop the others from being removed.
  db.run('CREATE TABLE poster (file_id TEXT REFERENCES resource_file)')
  db.run("INSERT INTO poster VALUES ('copy'), (NULL)")
  // The first sweep notes what is unused, and with that its week begins. The second, after the
  // clock has moved, removes what has had its week by then.
  const statusAfter = async (time: number) => {
    await files.sweep()
    wait(time)
    await files.sweep()
    const teacher = await signIn('teacher')
    const ask = ({ id }: StoredFile) => teacher.download(`/resource/downloadResourceFile?resourceId=${id}`)
    return [(await ask(file)).status, (await ask(copy)).status]
  }
  expect(await statusAfter(WEEK - 1)).toEqual([200, 200])
  // One more millisecond completes the week. The original goes, but its bytes must stay for the
  // copy, which the poster still uses.
  expect(await statusAfter(1)).toEqual([400, 200])
  db.run('DELETE FROM poster')
  // The copy's week begins with the first sweep that finds it unused, not when it was made, so it
  // is still there after a week less one millisecond.
  expect(await statusAfter(WEEK - 1)).toEqual([400, 200])
  expect(await statusAfter(1)).toEqual([400, 400])
  // With the last row gone, the slide's bytes go, and so does the PDF that was made of them.
  expect(onDisk()).toEqual(before)
})

test('one file that can’t be removed doesn’t keep the others on the disk', async () => {
  const { files, onDisk } = await startSchool()
  // Clears away beforehand what a sweep would remove anyway, so that `before` holds only what
  // stays.
  await files.sweep()
  const before = onDisk()
  // Names of 64 hexadecimal digits, as `hashes` passes over all others. No row knows them, so each
  // is to be removed.
  const hashes = ['0', '5', 'a', 'f'].map((digit) => digit.repeat(64))
  const paths = hashes.map((hash) => files.pathOf({ hash, type: '' }))
  for (const path of paths) writeFileSync(path, 'unused')
  // As one that is still open can't be on Windows.
  rmSync(paths[1]!)
  // `rmSync` without `recursive` fails on a folder even with `force`, so this name can't be
  // removed on any system.
  mkdirSync(paths[1]!)
  await expect(files.sweep()).rejects.toThrow('1 of the files')
  expect(onDisk()).toEqual([...before, hashes[1]!].sort())
  rmdirSync(paths[1]!)
  await files.sweep()
  expect(onDisk()).toEqual(before)
})

test('others get their turn while many unused files are looked for', async () => {
  const db = new Store()
  const start = 1_000_000_000_000
  // Adds 10,001 files that nothing refers to.
  db.run(
    `INSERT INTO resource_file (id, hash, type, size, name, created_at)
     WITH RECURSIVE number (i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM number WHERE i < 10001)
     SELECT 'file ' || i, '', '', 0, '', 0 FROM number`,
  )
  const count = (where: string) => db.value<number>(`SELECT count(*) FROM resource_file ${where}`)!
  const seen = new Set<number>()
  // Counts again and again how many rows are marked as unused so far, and lets other work go on in
  // between. It ends only when all are marked.
  const look = async () => {
    while (!seen.has(10_001)) {
      seen.add(count('WHERE unused_since = 1000000000000'))
      await setImmediate()
    }
  }
  await Promise.all([forgetUnusedFiles(db, start), look()])
  // Marking them in one go would show two counts at most, 0 and 10,001. A third one proves that
  // `look` had its turn in the middle.
  expect(seen.size).toBeGreaterThan(2)
  // The marks carry the time `start`, so exactly a week later all rows are due at once.
  await forgetUnusedFiles(db, start + WEEK)
  expect(count('')).toBe(0)
})
