import { Parser } from 'htmlparser2'
import { downloadPath } from '#drive/services/fileAddresses.ts'
import { tidy } from '#question-types/rules/plainText.ts'
import { spendOnFiles } from '../../http/DailyAllowance.ts'
import { Refusal } from '../../http/refusal.ts'
import type { Call } from '../../http/resource.ts'
import type { OutsideAnswer } from '../../outside/fetchOutside.ts'
import type { Asking } from '../classes/rights.ts'
import { drawDrawing } from '../files/drawDrawing.ts'
import { DRAWING } from '../files/isLight.ts'
import { scalePicture } from '../files/scalePicture.ts'

const PICTURE = { longer: 320 }
/** No page's head has as many. The parser looks through those that are open for each end. */
const MOST_TAGS = 2000

interface PageFacts {
  title?: string
  description?: string
  canonical?: string
  picture?: string
}

/** What a web page says of itself. One that can't be read is called by its host, so that links work without a network. */
export async function previewLink(call: Call & Asking, url: string) {
  const { title, description = '', canonical = url, picture } = (await unlessRefused(readPage(call, url))) ?? {}
  const href = picture && (await unlessRefused(keepPicture(call, picture)))
  return {
    url,
    meta: { title: title?.slice(0, 200) || new URL(url).host, description: description.slice(0, 500), canonical },
    links: href ? [{ thumbnail: [{ href }] }] : [],
  }
}

async function readPage({ fetchOutside }: Call, url: string): Promise<PageFacts> {
  const page = await fetchOutside(url, { headers: { Accept: 'text/html' } })
  const isPage = page.status === 200 && /html/i.test(page.headers['content-type'] ?? '')
  const tags = await readHead(page, isPage)
  const resolve = (address?: string) => (address ? URL.parse(address, page.url) : null)
  const canonical = resolve(tags.get('og:url') ?? tags.get('canonical'))
  return {
    title: tags.get('og:title') ?? tags.get('title'),
    description: tags.get('og:description') ?? tags.get('description'),
    // A page doesn't get to send its readers to another site.
    canonical: canonical?.origin === new URL(page.url).origin ? canonical.href : undefined,
    picture: resolve(tags.get('og:image'))?.href,
  }
}

/** The first value of each name in the page's head. The rest of the page isn't fetched. */
async function readHead({ headers, pieces }: OutsideAnswer, isPage: boolean): Promise<Map<string, string>> {
  const tags = new Map<string, string>()
  const note = (name = '', value = '') => {
    if (tidy(value) && !tags.has(name.toLowerCase())) tags.set(name.toLowerCase(), tidy(value))
  }
  let title: string | undefined
  let isOver = !isPage
  let count = 0
  const parser = new Parser({
    onopentag(name, attributes) {
      if (name === 'meta') note(attributes.property ?? attributes.name, attributes.content)
      if (name === 'link' && attributes.rel === 'canonical') note('canonical', attributes.href)
      if (name === 'title') title = ''
      isOver ||= name === 'body' || ++count === MOST_TAGS
    },
    ontext(text) {
      if (title !== undefined) title += text
    },
    onclosetag(name) {
      if (name === 'title') note('title', title)
      title = undefined
    },
  })
  const decoder = decoderFor(headers['content-type'])
  for await (const piece of pieces) {
    if (!isOver) parser.write(decoder.decode(piece, { stream: true }))
    if (isOver) break
  }
  return tags
}

function decoderFor(contentType = ''): TextDecoder {
  try {
    return new TextDecoder(/charset="?([\w-]+)/i.exec(contentType)?.[1])
  } catch {
    return new TextDecoder()
  }
}

/** Stored here, so that the readers' browsers call no other site. It goes after a week unless it is posted. */
async function keepPicture(call: Call & Asking, url: string): Promise<string | undefined> {
  const { fetchOutside, files, user } = call
  const received = await files.receive(await (await fetchOutside(url)).bytes(), 'preview')
  try {
    const { path, type } = received
    const small = await (type === DRAWING ? drawDrawing(path, PICTURE.longer) : scalePicture(path, PICTURE))
    if (small) spendOnFiles(call, small.bytes.length)
    return (
      small && downloadPath(files.add(small.bytes, { type: small.type, name: 'preview.webp', ownerId: user.id }).id)
    )
  } finally {
    await files.discard(received)
  }
}

function unlessRefused<Result>(work: Promise<Result>): Promise<Result | undefined> {
  return work.catch((error: unknown) => (error instanceof Refusal ? undefined : Promise.reject(error)))
}
