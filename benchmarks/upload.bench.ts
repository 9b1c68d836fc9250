/*
 * Measures how fast the server answers one teacher while another uploads the largest allowed file,
 * and how much its memory grows, then reports both beside the idle time and the file size. It
 * starts a server, takes the idle figures first, and times requests for as long as the upload
 * runs. Before reporting, it checks a stretch of the stored bytes, the refusal of another
 * teacher's download and of a file one byte too large, and that the incoming folder is empty.
 */
import { strict as assert } from 'node:assert'
import { randomBytes } from 'node:crypto'
import { mkdtempSync, readdirSync } from 'node:fs'
import { rm } from 'node:fs/promises'
import { request } from 'node:http'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { json } from 'node:stream/consumers'
import { pipeline } from 'node:stream/promises'
import { LARGEST_UPLOAD } from '#tenant-server/contract/paths.ts'
import { median, report } from './support/compare.ts'
import { cookiesOf } from './support/cookiesOf.ts'
import { PASSWORD, startServer } from './support/startServer.ts'

/** Whether anybody notices the largest upload: how fast the server answers meanwhile, and how much memory it takes. */

const MB = 1024 * 1024
const PIECE = randomBytes(64 * 1024)

const folder = mkdtempSync(join(tmpdir(), 'orvanta-upload-'))
process.env.SCHOOL_DATA = folder
const school = await startServer(['scripts/run-typescript.mjs', 'tenant-server/src/testProgram.ts'])
try {
  const [teacher, stranger] = [await signIn('teacher'), await signIn('teacher2')]
  await upload(teacher, MB)
  let asked = 0
  const idle = await timeAnswers(stranger, () => asked++ < 2000)

  // The first reading is thrown away; the second is the baseline.
  await post('/test/memory', teacher)
  const before = Number((await post('/test/memory', teacher)).data)
  let isUploading = true
  // Left running while answers are timed. The flag falls on failure too, or the timing loop would
  // go on without end.
  const uploaded = upload(teacher, LARGEST_UPLOAD).finally(() => {
    isUploading = false
  })
  const busy = await timeAnswers(stranger, () => isUploading)
  const address = `${school.url}/fundara/resource/downloadResourceFile?resourceId=${(await uploaded).data}`
  // Both ends of a range are included, so this asks for 100 bytes. 50 MB is exactly 800 pieces of
  // 64 KB, so they must equal the start of a piece.
  const middle = await fetch(address, { headers: { cookie: teacher, range: `bytes=${50 * MB}-${50 * MB + 99}` } })
  const grown = Number((await post('/test/memory', teacher)).data) - before

  assert.deepEqual(Buffer.from(await middle.arrayBuffer()), PIECE.subarray(0, 100))
  assert.equal((await fetch(address, { headers: { cookie: stranger } })).status, 403)
  assert.deepEqual((await upload(teacher, LARGEST_UPLOAD + 1)).errorMsgKeys, ['error.file.size'])
  assert.deepEqual(readdirSync(join(folder, 'files', 'incoming')), [])
  report('login/user during an upload of 100 MB, beside its idle time', { ours: busy, bare: idle }, 3)
  // A sixth to a third is what has passed through and wasn't collected yet; who held the file would have all of it.
  report('memory for it, beside the file', { ours: grown / MB, bare: LARGEST_UPLOAD / MB }, 1 / 2, 'MB')
} finally {
  school.stop()
  await rm(folder, { recursive: true, force: true, maxRetries: 10 })
}

interface Answer {
  data: unknown
  errorMsgKeys: string[]
}

async function signIn(userId: string): Promise<string> {
  const body = JSON.stringify({ userId, password: PASSWORD })
  return cookiesOf(await fetch(`${school.url}/fundara/login/submit`, { method: 'POST', body }))
}

function post(path: string, cookie: string, body: Iterable<Buffer | string> = [], type = 'application/json') {
  return new Promise<Answer>((resolve, reject) => {
    const options = { method: 'POST', headers: { cookie, 'Content-Type': type } }
    // Settles with the answer's body as soon as the answer begins, even if the server replies
    // before taking the whole upload; a sending error after that changes nothing.
    const sent = request(`${school.url}/fundara${path}`, options, (answer) => resolve(json(answer) as Promise<Answer>))
    pipeline(body, sent).catch(reject)
  })
}

function upload(cookie: string, size: number): Promise<Answer> {
  function* form() {
    yield '--film\r\nContent-Disposition: form-data; name="file"; filename="film.mp4"\r\n\r\n'
    // The last piece is cut to what is left: 1 MB and one byte gives 16 full pieces and one of a
    // single byte. The pieces are views of the same buffer, so a large upload needs no buffer of
    // its own size here.
    for (let left = size; left > 0; left -= PIECE.length) yield PIECE.subarray(0, left)
    yield '\r\n--film--\r\n'
  }
  return post('/test/upload', cookie, form(), 'multipart/form-data; boundary=film')
}

async function timeAnswers(cookie: string, goesOn: () => boolean): Promise<number> {
  const times: number[] = []
  while (goesOn()) {
    const start = performance.now()
    await post('/login/user', cookie)
    times.push(performance.now() - start)
  }
  return median(times)
}
