/*
 * Starts the built server, signs the demo teacher in and measures two things. First it times
 * `showFirstPage`, from the upload of a PDF to the download of a page, for 200 pages and for 2.
 * Then it lists a folder again and again while a long document is being worked on, and compares
 * that with the same request when no upload is running.
 */
import { join } from 'node:path'
import { plainPdf } from '#tenant-server/src/resources/conversions/plainPdf.ts'
import { buildFolder } from '../scripts/folders.mjs'
import { median, report, timeInTurns } from './support/compare.ts'
import { cookiesOf } from './support/cookiesOf.ts'
import { PASSWORD, startServer } from './support/startServer.ts'

/** From the upload of a PDF to its first page, 200 pages beside 2; and a folder's list meanwhile, beside an idle server. */

const server = await startServer([join(buildFolder, 'tenant-server/main.js'), '--seed-demo'])
const root = `${server.url}/fundara`
const post = (path: string, body: FormData | string, Cookie = '') =>
  fetch(root + path, { method: 'POST', body, headers: { Cookie } })
let cookie = ''
let serial = 0

try {
  const signedIn = await post('/login/submit', JSON.stringify({ userId: 'teacher', password: PASSWORD }))
  cookie = cookiesOf(signedIn)
  // An upload that isn't counted, so that the first timed one doesn't pay for what the server does
  // just once.
  await showFirstPage(2)
  report(
    'page 1 of 200',
    await timeInTurns(
      9,
      () => showFirstPage(200),
      () => showFirstPage(2),
    ),
    2,
  )

  const [busy, idle]: [number[], number[]] = [[], []]
  for (let round = 0; round < 5; round++) {
    let isShown = false
    // `finally` sets the flag on failure too, so the loop below ends in any case; awaiting
    // `showing` afterwards then throws the error.
    const showing = showFirstPage(200).finally(() => (isShown = true))
    // The lists run one after another, so their number depends on how long the document takes,
    // while the idle side gets 40 a round.
    while (!isShown) busy.push(await timeList())
    await showing
    for (let turn = 0; turn < 40; turn++) idle.push(await timeList())
  }
  report('a folder meanwhile', { ours: median(busy), bare: median(idle) }, 3)
} finally {
  server.stop()
}

/** Each document is another, since the server draws the same bytes only once. */
async function showFirstPage(count: number): Promise<void> {
  const lines = Array.from({ length: 9 }, () => 'Water rises, cools and falls again as rain.')
  // `serial` goes up with each page and not with each document: a PDF of 200 pages uses 200
  // numbers, and no two pages have the same heading.
  const pdf = plainPdf(Array.from({ length: count }, (_, page) => [`Sheet ${serial++}, page ${page + 1}`, ...lines]))
  const form = new FormData()
  form.append('file', new Blob([new Uint8Array(pdf)]), 'Rain.pdf')
  const { data } = await (await post('/resource/upload', form, cookie)).json()
  const get = (path: string) =>
    fetch(`${root}/resource/${path}?resourceId=${data.objectId}`, { headers: { Cookie: cookie } })
  const pages = await (await get('pages')).json()
  const page = await get('downloadResourcePage')
  // Without this check a refused page or a document with too few converted pages would count as a
  // fast one.
  if (!page.ok || pages.data.convertedPages !== count) throw new Error('The page was not drawn')
  await page.arrayBuffer()
}

async function timeList(): Promise<number> {
  const start = performance.now()
  const { data } = await (await post('/drive/list', '{}', cookie)).json()
  if (!data?.length) throw new Error('The list is empty')
  return performance.now() - start
}
