/*
 * Takes documents through a running test server, from the upload to the drawn page, the converted
 * PDF or the reason why there are no pages. Most tests go through upload(), whose result can ask
 * again later, since a count may change between two askings. Small scripts take the place of
 * LibreOffice where a test is about crashes, memory or arguments; two tests need the real program
 * and run where it is found. The converters are handed over as an object that a test may change
 * while its server runs. sheetOf and documentLinking write office files by hand, so that each link
 * and cell format in them is known.
 */
import { readFile, writeFile } from 'node:fs/promises'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { getDocument } from 'pdfjs-dist/legacy/build/pdf.mjs'
import sharp from 'sharp'
import { expect, onTestFinished, test, vi } from 'vitest'
import { downloadPath } from '#drive/services/fileAddresses.ts'
import { CONVERSION_KEYS } from '../../../contract/imports.ts'
import { type Ask, formWith, startTestServer, temporaryFolder } from '../../testServer.ts'
import { workingFor } from '../../work/workingFor.ts'
import { readZip } from '../../zip/readZip.ts'
import { findVariant } from '../files/records.ts'
import { numberedPdf, standInOffice, standInProgram, standInSlides, zipOf } from '../imports/testImports.ts'
import { countPages } from './openPages.ts'
import { type Converters, findOnPath } from './programs.ts'

// Three minutes for each test of this file, as they start servers and programs.
vi.setConfig({ testTimeout: 180_000 })

/**
 * Sends one file and returns its row, along with two functions bound to its objectId. The count is
 * asked for once in here, so convertedPages is what the first asking gave; a test that expects a
 * change has to call why() again.
 */
async function upload(ask: Ask, content: Buffer | string, name: string) {
  const { data } = await ask('POST /resource/upload', formWith(content, name))
  const row = data as { id: string; objectId: string }
  // Asks as the one who uploaded, unless a test passes somebody else to check the rights.
  const page = (query: string, by = ask) =>
    by.download(`/resource/downloadResourcePage?resourceId=${row.objectId}&${query}`)
  const why = async () =>
    (await ask(`GET /resource/pages?resourceId=${row.objectId}`)).data as { convertedPages: number; reason?: string }
  const { convertedPages } = await why()
  return { ...row, convertedPages, page, why }
}

/**
 * Takes the answer before it has arrived, so that calls can be nested. The status isn't looked at:
 * a refusal shows up as an error of sharp once the picture is read.
 */
const pictureOf = async (answer: Promise<Response>) => sharp(Buffer.from(await (await answer).arrayBuffer()))

test('a PDF has its pages, under its own rights and in its own range', async () => {
  const server = await startTestServer()
  const teacher = await server.signIn('teacher')
  const pdf = await upload(teacher, numberedPdf(5), 'Rain.pdf')
  expect(pdf.convertedPages).toBe(5)
  // The last page is asked for first, so a mix-up of numbers that start at 0 and at 1 would be
  // refused here.
  const last = await pictureOf(pdf.page('pageNumber=5'))
  expect(await last.metadata()).toMatchObject({ width: 1357, height: 1920 })
  // Its line of text is drawn, in a font that the file doesn't bring.
  const line = await last.extract({ left: 100, top: 400, width: 900, height: 100 }).png().toBuffer()
  // Of 255 for white, the darkest point must be below 80. A strip in which the text is missing
  // would have no dark point at all.
  expect((await sharp(line).stats()).channels[0]!.min).toBeLessThan(80)
  expect(await (await pictureOf(pdf.page('thumbnail=true'))).metadata()).toMatchObject({ height: 480 })
  // Five pages were counted, yet one has a row: a page is drawn when somebody asks for it, and the
  // small picture isn't kept as a page.
  expect(server.db.all("SELECT kind FROM file_variant WHERE kind LIKE 'PAGE%'")).toEqual([{ kind: 'PAGE 5' }])

  const student = await server.signIn('student1')
  // The first is refused for who asks, the others for the number: 0 and 6 lie outside of 1 to 5,
  // and 1.5 is no whole number. Promise.all keeps this order, whichever answer comes first.
  const refused = [
    pdf.page('pageNumber=5', student),
    pdf.page('pageNumber=0'),
    pdf.page('pageNumber=6'),
    pdf.page('pageNumber=1.5'),
  ]
  expect((await Promise.all(refused)).map(({ status }) => status)).toEqual([403, 400, 400, 400])
  expect((await student(`GET /resource/pages?resourceId=${pdf.objectId}`)).status).toBe(403)

  // The copy has its count in the very answer that creates it, without being asked for its pages.
  const [copy] = (await teacher('POST /drive/copy', { idList: [pdf.id] })).data as object[]
  expect(copy).toMatchObject({ convertedPages: 5 })
})

test('a document that was sent just before its page was closed gets its pages and its small picture', async () => {
  const { db, files } = await startTestServer()
  const file = files.add(numberedPdf(3), { type: 'application/pdf', name: 'Rain.pdf' })
  // No converters are needed here: a PDF is counted without LibreOffice.
  const settings = { sessionIdle: 0, passwordCost: 1, converters: {}, signInProviders: [], driveSources: {} }
  const left = { name: 'teacher', isStaff: true, alsoFor: new Set<never>() }
  // Calls countPages directly, with no request around it. What it would learn from one about the
  // person comes from workingFor, which has to be set before the call starts.
  const counted = workingFor.run(left, () => countPages({ db, files, settings }, file))
  expect(await counted).toEqual({ convertedPages: 3 })
  // Nothing here asks for the small picture, so it has to be there by the time the count has
  // resolved.
  expect(findVariant(db, file, 'THUMBNAIL')).toMatchObject({ type: 'image/webp' })
})

/**
 * Entries for the trailer of a PDF, put in before its /Root. They declare a password; /O and /U
 * have the 32 characters that this kind of lock demands, but are made up.
 */
const LOCK =
  '/Encrypt << /Filter /Standard /V 1 /R 2 /P -4 /O (12345678901234567890123456789012) /U (12345678901234567890123456789012) >> /ID [(a) (a)]'

// The last two are no fault of the file: the reason names the program that the server lacks. A
// damaged and a locked PDF share one reason.
test.each([
  ['a damaged PDF', '%PDF-1.4\nnothing more', 'a.pdf', CONVERSION_KEYS.unreadable],
  [
    'a locked PDF',
    numberedPdf(1).toString('latin1').replace('/Root', `${LOCK} /Root`),
    'a.pdf',
    CONVERSION_KEYS.unreadable,
  ],
  ['a text', 'Dear class', 'a.txt', CONVERSION_KEYS.noOffice],
  ['a flipchart', 'pages', 'a.flipchart', CONVERSION_KEYS.noFlipchartConverter],
])('%s is stored without pages, and says why', async (_, content, name, reason) => {
  // The reason comes from a second asking, so it must still be given after the first one has
  // failed.
  const file = await upload(await (await startTestServer()).signIn('teacher'), content, name)
  expect([file.convertedPages, await file.why()]).toEqual([0, { convertedPages: 0, reason }])
})

test('a document that would take hours to open has no pages after a while, and those of others open', async () => {
  const { signIn } = await startTestServer()
  const [student, teacher] = [await signIn('student1'), await signIn('teacher')]
  // Taken before the spy is set. Otherwise the replacement would call itself without end.
  const within = AbortSignal.timeout.bind(AbortSignal)
  // Each time limit shrinks to a tenth, so that the test needn't wait for the real one.
  const waits = vi.spyOn(AbortSignal, 'timeout').mockImplementation((time) => within(time / 10))
  // Also restores the limits when an expectation fails before the line below does it.
  onTestFinished(() => waits.mockRestore())
  // 200,000 objects that open and don't close, of 10 characters each: about 2 MB that a reader has
  // to work through.
  const endless = await upload(student, `%PDF-1.7\n${'1 0 obj <<'.repeat(200_000)}`, 'a.pdf')
  expect(await endless.why()).toEqual({ convertedPages: 0, reason: CONVERSION_KEYS.unreadable })
  // The teacher's document gets the full time again, so that a slow machine doesn't make it fail.
  waits.mockRestore()
  expect((await upload(teacher, numberedPdf(1), 'Rain.pdf')).convertedPages).toBe(1)
})

test('a document gets its pages once the school has LibreOffice', async () => {
  // The server keeps this very object, so the program that is added to it below counts without a
  // restart.
  const converters: Converters = {}
  const teacher = await (await startTestServer({ converters })).signIn('teacher')
  const slides = await upload(teacher, await standInSlides(), 'Rain.pptx')
  converters.office = await standInOffice(temporaryFolder())
  // The upload came before the program and found 0 pages. Asking again converts the slides and
  // finds 12, without a second upload.
  expect([slides.convertedPages, await slides.why()]).toEqual([0, { convertedPages: 12 }])
  const converted = await teacher.download(
    `/resource/downloadResourceFile?resourceId=${slides.objectId}&resourceFileType=CONVERTED`,
  )
  expect(converted.headers.get('content-type')).toBe('application/pdf')

  // Away from the school its pages are drawn from the same file, and nobody there could count them.
  const blob = { resourceId: slides.objectId, url: downloadPath(slides.objectId) }
  // The smallest lesson that holds the document, as the export gathers files from the cards.
  const cards = [{ type: 'TEACHER', components: [{ type: 'document', blob, resource: { id: slides.objectId } }] }]
  const { data } = await teacher('POST /lesson/saveLesson', { name: 'Rain', cards })
  const exported = await teacher.download(`/lesson/export?lessonId=${(data as { id: string }).id}`)
  const file = join(temporaryFolder(), 'Rain.ovl')
  await writeFile(file, Buffer.from(await exported.arrayBuffer()))
  await readZip(file, async ({ names, bytes }) => {
    // What follows the id in each name is enough to tell the files apart: the original, the PDF
    // made of it, and the picture of its first page.
    const files = names.filter((name) => name.includes('/resource/')).map((name) => name.split(slides.objectId).at(-1))
    expect(files.sort()).toEqual(['.pdf', '.pptx', '_1.png'])
    const lesson = await bytes(names.find((name) => name.endsWith('lesson.json'))!)
    // The count travels in the lesson itself.
    expect(lesson.toString()).toContain('"convertedPages":12')
  })
})

test('a lesson is exported also with a document whose first page can’t be drawn', async () => {
  const { signIn, db } = await startTestServer()
  const teacher = await signIn('teacher')
  const { objectId } = await upload(teacher, '%PDF-1.4\nnothing more', 'Map.pdf')
  // As for a page that was measured, and takes too long.
  db.run('UPDATE document_pages SET count = 1')
  const blob = { resourceId: objectId, url: downloadPath(objectId) }
  const cards = [{ type: 'TEACHER', components: [{ type: 'document', blob, resource: { id: objectId } }] }]
  const { data } = await teacher('POST /lesson/saveLesson', { name: 'Maps', cards })
  const exported = await teacher.download(`/lesson/export?lessonId=${(data as { id: string }).id}`)
  // One picture that can't be made must not cost the teacher the whole lesson.
  expect(exported.status).toBe(200)
})

// The first number of a table's filter is the character code of its separator: 59 is the
// semicolon, 44 the comma. In the first row the commas belong to numbers such as 2,3 and must not
// part the fields.
test.each([
  ['a table with decimal commas', 'Marks.csv', 'Schüler;Note;Klasse\nJörg 1;2,3;7A\n', '(StarCalc):59,34,76'],
  ['an English table', 'Marks.csv', 'Pupil,Mark;Note\nZoë,2.3;7A\n', '(StarCalc):44,34,76'],
  ['a text of an older program', 'Letter.txt', 'Liebe Schüler, schöne Grüße', '(encoded):UTF8'],
  ['rich text that is called a Word file', 'Letter.doc', '{\\rtf1\\ansi Hello}', '=Rich Text Format'],
])(
  '%s is shown as what it holds, by the letters and separators that an import would read',
  async (_, name, text, filter) => {
    const folder = temporaryFolder()
    // Writes down its filter argument and the content of the file that comes last among its
    // arguments. It makes no PDF, so the pages aren't checked here. JSON.stringify keeps the
    // backslashes of a Windows path intact within the script.
    const office = await standInProgram(
      folder,
      'office',
      `fs.writeFileSync(${JSON.stringify(join(folder, 'seen.json'))},
       JSON.stringify([values.find((one) => one.startsWith('--infilter')), fs.readFileSync(values.at(-1), 'utf8')]))`,
    )
    const teacher = await (await startTestServer({ converters: { office } })).signIn('teacher')
    // Sent in Latin-1, where "ü" is one byte, and read by the program as UTF-8. The text can match
    // below only if it was converted in between.
    await upload(teacher, Buffer.from(text, 'latin1'), name)
    const seen = JSON.parse(await readFile(join(folder, 'seen.json'), 'utf8'))
    expect(seen).toEqual([expect.stringContaining(filter), text])
  },
)

test('an interrupted conversion says nothing of the file, and is tried again', async () => {
  const folder = temporaryFolder()
  const office = await standInOffice(folder)
  // Kills itself, which looks to the server like a conversion that was stopped from outside.
  const crashing = await standInProgram(folder, 'crashing', 'process.kill(process.pid, "SIGKILL")')
  const converters: Converters = { office: crashing }
  const teacher = await (await startTestServer({ converters })).signIn('teacher')
  const slides = await upload(teacher, await standInSlides(), 'Rain.pptx')
  // Unlike an unreadable file, this one must not be remembered as hopeless: the same question
  // gives 12 pages below, once the program works.
  expect(await slides.why()).toEqual({ convertedPages: 0, reason: CONVERSION_KEYS.interrupted })
  converters.office = office
  expect(await slides.why()).toEqual({ convertedPages: 12 })
})

test.skipIf(process.platform === 'win32')(
  'a short file that unpacks without end takes no more memory than the school has',
  async () => {
    // 40 times 100,000,000 bytes are 4 GB. Under a limit the script fails while it takes them and
    // ends with an error; without one it gets as far as killing itself, which would be reported as
    // interrupted. The reason below thus tells the two apart.
    const take = 'const taken = Array.from({ length: 40 }, () => new ArrayBuffer(100_000_000))'
    const greedy = await standInProgram(temporaryFolder(), 'greedy', `${take}; process.kill(process.pid, "SIGKILL")`)
    const teacher = await (await startTestServer({ converters: { office: greedy } })).signIn('teacher')
    const slides = await upload(teacher, await standInSlides(), 'Rain.pptx')
    // Not that it was interrupted: it has ended by itself.
    expect(await slides.why()).toEqual({ convertedPages: 0, reason: CONVERSION_KEYS.unreadable })
  },
)

/**
 * Undefined where LibreOffice isn't installed, and the tests that need it are then skipped.
 */
const office = findOnPath('soffice')

test.runIf(office)('LibreOffice prints a document without what it links to, and nothing from a false one', async () => {
  // A black picture on this machine, which would darken the page if a link to it were followed.
  const secret = join(temporaryFolder(), 'secret.png')
  await sharp({ create: { width: 200, height: 200, channels: 3, background: 'black' } }).toFile(secret)
  const asked: unknown[] = []
  // Notes each address that is asked for and answers with nothing, since void turns the result of
  // push into undefined.
  const neighbour = createServer((request, response) => response.end(void asked.push(request.url)))
  // Port 0 lets the system choose a free one, so the address can be read only after the server
  // listens.
  await new Promise<void>((resolve) => neighbour.listen(0, '127.0.0.1', resolve))
  onTestFinished(() => void neighbour.close())
  const links = [pathToFileURL(secret).href, `http://127.0.0.1:${(neighbour.address() as AddressInfo).port}/a.png`]

  const teacher = await (await startTestServer({ converters: { office } })).signIn('teacher')
  const document = await upload(teacher, await documentLinking(links), 'Letter.docx')
  expect(document.convertedPages).toBe(1)
  // The outer document has no links of its own; those of the document within it must go as well.
  const outer = await upload(teacher, await documentLinking([], await documentLinking(links)), 'Letters.docx')
  // A field of rich text that names the picture, followed by the result that was saved with it,
  // "Yours".
  const field = `{\\field{\\*\\fldinst {INCLUDEPICTURE "${links[0]}"}}{\\fldrslt Yours}}`
  const rich = await upload(teacher, `{\\rtf1 Dear parents ${field}}`, 'Field.rtf')
  for (const { page } of [document, outer, rich]) {
    const { channels } = await (await pictureOf(page('pageNumber=1'))).stats()
    // A mean above 245 is a page that is nearly white, so no black picture is on it. A darkest
    // point below 100 shows that the text was printed, and the empty list that nothing was
    // fetched.
    expect([channels[0]!.mean > 245, channels[0]!.min < 100, asked]).toEqual([true, true, []])
  }
  // A drawing that names the file, written in hexadecimal and declared as a PNG. The letter gets
  // no pages at all.
  const drawing = `<svg xmlns="http://www.w3.org/2000/svg"><image href="${links[0]}"/></svg>`
  const hidden = `{\\rtf1 Dear parents {\\pict\\pngblip ${Buffer.from(drawing).toString('hex')}}}`
  expect((await upload(teacher, hidden, 'Letter.rtf')).convertedPages).toBe(0)
  // What is enough for the scripts of the other tests isn't printed by LibreOffice itself.
  expect((await upload(teacher, await standInSlides(), 'False.pptx')).convertedPages).toBe(0)
})

test.runIf(office)('tables are printed as their reader writes dates and numbers, and as a file has them', async () => {
  const teacher = await (await startTestServer({ converters: { office } })).signIn('teacher')
  // An Ask is a function that also has download. This one adds the language to its requests and
  // borrows download as it is.
  const german = Object.assign(((request, body) => teacher(request, body, { 'accept-language': 'de-DE' })) as Ask, {
    download: teacher.download,
  })
  // Uploads as the German reader, then reads the text of the first page from the converted PDF.
  // The pieces are joined with spaces, so the patterns below allow for gaps.
  const textOf = async (content: Buffer | string, name: string) => {
    const { objectId } = await upload(german, content, name)
    const query = `resourceId=${objectId}&resourceFileType=CONVERTED`
    const pdf = await teacher.download(`/resource/downloadResourceFile?${query}`)
    const { items } = await (await (await getDocument(await pdf.arrayBuffer()).promise).getPage(1)).getTextContent()
    return items.map((item) => ('str' in item ? item.str : '')).join(' ')
  }
  // The 10th of April, in the way that a spreadsheet takes where nobody has chosen one.
  expect(await textOf(await sheetOf('<c s="1"><v>46122</v></c><c><v>2.5</v></c>'), 'Marks.xlsx')).toMatch(
    /10\.04\.(20)?26.* 2,5/,
  )
  // The zero in front of 01067 must stay, and 3/4 must not turn into a date.
  const table = await textOf('Code;Mark\n01067;3/4\n', 'Places.csv')
  expect(table).toMatch(/01067 .*3\/4/)
  // Another file of the same content shows the same pages.
  expect(table).not.toContain('Places')
})

/**
 * A workbook with one sheet and one row of the given cells. A cell with s="1" takes the second
 * format, number 14, a date that follows the reader's language: 46122 days become the 10th of
 * April 2026, or 10.04. in German. A cell without it stays a plain number.
 */
function sheetOf(cells: string): Promise<Buffer> {
  const schemas = 'http://schemas.openxmlformats.org'
  const main = `xmlns="${schemas}/spreadsheetml/2006/main"`
  // The type serves as the Id too, which is how r:id="worksheet" in the workbook finds its sheet.
  // Two of the same type in one list would clash.
  const relation = (type: string, target: string) =>
    `<Relationship Id="${type}" Type="${schemas}/officeDocument/2006/relationships/${type}" Target="${target}"/>`
  const relations = (...list: string[]) =>
    `<Relationships xmlns="${schemas}/package/2006/relationships">${list.join('')}</Relationships>`
  const part = (name: string, type: string) =>
    `<Override PartName="/xl/${name}.xml" ContentType="application/vnd.openxmlformats-officedocument.spreadsheetml.${type}+xml"/>`
  return zipOf({
    '[Content_Types].xml': `<Types xmlns="${schemas}/package/2006/content-types">
      <Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/>
      ${part('workbook', 'sheet.main')}${part('sheet', 'worksheet')}${part('styles', 'styles')}</Types>`,
    '_rels/.rels': relations(relation('officeDocument', 'xl/workbook.xml')),
    'xl/_rels/workbook.xml.rels': relations(relation('worksheet', 'sheet.xml'), relation('styles', 'styles.xml')),
    'xl/workbook.xml': `<workbook ${main} xmlns:r="${schemas}/officeDocument/2006/relationships"><sheets><sheet name="A" sheetId="1" r:id="worksheet"/></sheets></workbook>`,
    'xl/styles.xml': `<styleSheet ${main}><cellXfs count="2"><xf/><xf numFmtId="14" applyNumberFormat="1"/></cellXfs></styleSheet>`,
    'xl/sheet.xml': `<worksheet ${main}><cols><col min="1" max="2" width="20"/></cols><sheetData><row>${cells}</row></sheetData></worksheet>`,
  })
}

/**
 * Names the kind of graphic and also the namespace of its elements; the two have to be the same.
 */
const SHAPE = 'http://schemas.microsoft.com/office/word/2010/wordprocessingShape'

/** Each address is that of a picture, and of one that fills a shape. It may hold another document. */
function documentLinking(addresses: string[], inner?: Buffer): Promise<Buffer> {
  const schemas = 'http://schemas.openxmlformats.org'
  const relations = (list: string[]) =>
    `<Relationships xmlns="${schemas}/package/2006/relationships">${list.join('')}</Relationships>`
  const relation = (id: string, type: string, rest: string) =>
    `<Relationship Id="${id}" Type="${schemas}/officeDocument/2006/relationships/${type}" ${rest}/>`
  // In the unit of these files, 360,000 to a centimetre: about 4.2 cm each way.
  const size = 'cx="1500000" cy="1500000"'
  const draw = (
    kind: string,
    content: string,
  ) => `<w:p><w:r><w:drawing><wp:inline><wp:extent ${size}/><wp:docPr id="1" name="p"/>
    <a:graphic><a:graphicData uri="${kind}">${content}</a:graphicData></a:graphic></wp:inline></w:drawing></w:r></w:p>`
  const frame = `<a:xfrm><a:ext ${size}/></a:xfrm><a:prstGeom prst="rect"/>`
  // Two drawings for each address, a picture and a filled shape, that share one link. The number
  // in p0, p1 and so on must match the relations written below.
  const pictures = addresses.flatMap((_, at) => [
    draw(
      `${schemas}/drawingml/2006/picture`,
      `<pic:pic><pic:nvPicPr><pic:cNvPr id="1" name="p"/><pic:cNvPicPr/></pic:nvPicPr>
        <pic:blipFill><a:blip r:link="p${at}"/></pic:blipFill><pic:spPr>${frame}</pic:spPr></pic:pic>`,
    ),
    draw(
      SHAPE,
      `<wps:wsp xmlns:wps="${SHAPE}"><wps:cNvSpPr/><wps:spPr>${frame}
        <a:blipFill><a:blip r:link="p${at}"/><a:stretch/></a:blipFill></wps:spPr><wps:bodyPr/></wps:wsp>`,
    ),
  ])
  // The inner document and the altChunk that prints it are added together, when one is given.
  return zipOf({
    '[Content_Types].xml': `<Types xmlns="${schemas}/package/2006/content-types">
      <Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/>
      <Override PartName="/word/document.xml" ContentType="application/vnd.openxmlformats-officedocument.wordprocessingml.document.main+xml"/></Types>`,
    '_rels/.rels': relations([relation('d', 'officeDocument', 'Target="word/document.xml"')]),
    'word/_rels/document.xml.rels': relations([
      ...addresses.map((one, at) => relation(`p${at}`, 'image', `Target="${one}" TargetMode="External"`)),
      relation('inner', 'aFChunk', 'Target="inner.docx"'),
    ]),
    ...(inner && { 'word/inner.docx': inner }),
    'word/document.xml': `<w:document xmlns:w="${schemas}/wordprocessingml/2006/main" xmlns:r="${schemas}/officeDocument/2006/relationships"
      xmlns:wp="${schemas}/drawingml/2006/wordprocessingDrawing" xmlns:a="${schemas}/drawingml/2006/main" xmlns:pic="${schemas}/drawingml/2006/picture">
      <w:body><w:p><w:r><w:t>Dear parents</w:t></w:r></w:p>${pictures.join('')}${inner ? '<w:altChunk r:id="inner"/>' : ''}</w:body></w:document>`,
  })
}

test('a web page is pictured by its host name alone', async () => {
  const visitor = (await startTestServer()).visitor()
  const tile = await visitor.download(
    `/resource/get/thumbnail?url=${encodeURIComponent('https://www.example.org/<b>')}`,
  )
  expect(await tile.text()).toContain('>example.org</text>')
})
