import { join } from 'node:path'
import { expect, test, vi } from 'vitest'
import type { Question } from '#assessment/model/Question.ts'
import { validateQuestion } from '#question-types/rules/validateQuestion.ts'
import { CONVERSION_KEYS } from '../../../contract/imports.ts'
import { LARGEST_UPLOAD } from '../../../contract/paths.ts'
import { start } from '../../server.ts'
import { type Ask, formWith, startTestServer, type TestServer, temporaryFolder } from '../../testServer.ts'
import { readZip } from '../../zip/readZip.ts'
import { findEntry } from '../drive/core/findEntry.ts'
import { actorFor } from '../drive/testDrive.ts'
import { findJob } from '../jobs/jobStatus.ts'
import { readLesson } from '../lessons/records.ts'
import { storeLesson } from '../lessons/storeLesson.ts'
import { numberedPdf, standInOffice, standInProgram, standInSlides, zipOf } from './testImports.ts'

// Holds for the tests that set no limit of their own, as the one with the endless manifest does.
vi.setConfig({ testTimeout: 120_000 })

type Row = { id: string; objectId: string; objectType: string; name: string; categoryId: string }

/**
 * Starts an import and gives its end. The status is asked only when the queue is idle, or it could
 * still be that of a waiting job.
 */
async function follow(server: TestServer, ask: Ask, path: `/${string}`, body: unknown) {
  // The Finnish header is what the title 'Osio 1' of a first card comes from.
  const started = await ask(`POST /import${path}`, body, { 'Accept-Language': 'fi' })
  expect(started.errorMsgKeys).toEqual([])
  await server.jobs.whenIdle()
  // The status itself is the `data` of the answer, while `reasons` and `item` stand beside it.
  const { data: status, reasons, item } = await ask('POST /import/status', { id: started.data })
  return { id: started.data, status, reasons, item: item as Row | undefined }
}

/**
 * Without an office the server has no converters at all, which is how the tests reach the refusal
 * for a missing one.
 */
async function open(withOffice = false) {
  const server = await startTestServer({
    converters: withOffice ? { office: await standInOffice(temporaryFolder()) } : {},
  })
  const teacher = await server.signIn('teacher')
  const send = (path: `/${string}`, content: Buffer | string, name: string, fields?: Record<string, string>) =>
    follow(server, teacher, path, formWith(content, name, fields))
  // An assessment is loaded by the `objectId` of its row, not by the id of its entry in the drive.
  const questionsOf = async (item?: Row) => {
    const { data } = await teacher('POST /assessment/fullyLoaded', { id: item?.objectId })
    return (data as { assessmentSections: { activities: Question[] }[] }).assessmentSections[0]!.activities
  }
  // Counts through the whole drive, which holds lessons from the start, so a test has to compare
  // with a count taken before.
  const count = (type: string) => server.db.all('SELECT 1 FROM drive_entry WHERE object_type = ?', type).length
  return { server, teacher, send, questionsOf, count }
}

/**
 * The texts of the right options, in their order. A question without options, such as an essay,
 * gives an empty list.
 */
const keysOf = ({ activityOptions = [] }: Question) =>
  activityOptions.filter(({ correct }) => correct).map(({ optionText }) => optionText)

test('slides become a lesson of picture cards in the chosen folder, whose status only its owner reads', async () => {
  const { server, teacher, send } = await open(true)
  const folder = (await teacher('POST /drive/createFolder', { name: 'Talks' })).data as Row
  const slides = await standInSlides()
  // Only the last ending goes: 'Rain 2.0.pptx' becomes 'Rain 2.0', because the dot in the number
  // belongs to the name.
  const { id, status, item } = await send('/powerpoint', slides, 'Rain 2.0.pptx', { categoryObjectId: folder.id })
  expect([status, item]).toMatchObject(['completed', { name: 'Rain 2.0', objectType: 'LESSON', categoryId: folder.id }])

  const { cards, styles } = readLesson(server.db, item!.objectId)!
  // Twelve slides make thirteen cards, since a titled card stands before them. It has no picture,
  // so the next line leaves it out.
  expect([cards.length, cards[0]!.name, styles?.cardAspectRatio]).toEqual([13, 'Osio 1', '16:9'])
  const pictures = cards.slice(1).map(({ components }) => components[0]!)
  expect(pictures[11]).toMatchObject({ type: 'image', styles: { width: 1280, height: 720 } })
  // Twelve different addresses prove that no page was drawn twice in the place of another.
  expect(new Set(pictures.map(({ blob }) => blob.url)).size).toBe(12)

  const colleague = await server.signIn('teacher2')
  // The addresses in a lesson begin with a prefix that the test server's `download` does without.
  const address = pictures[0]!.blob.url!.replace('/fundara', '')
  expect([(await teacher.download(address)).status, (await colleague.download(address)).status]).toEqual([200, 403])
  expect((await colleague('POST /import/status', { id })).status).toBe(403)
  // The colleague may not put anything into this folder, and hears so from the request itself,
  // before a job exists.
  const intoHers = formWith(slides, 'a.pptx', { categoryObjectId: folder.id })
  expect((await colleague('POST /import/powerpoint', intoHers)).status).toBe(403)
  // The content is a good presentation, so it is the ending of the name alone that is refused.
  expect((await teacher('POST /import/powerpoint', formWith(slides, 'a.docx'))).errorMsgKeys).toEqual([
    'error.file.type',
  ])
})

// Each row gives a title, whether there is an office, the route, the file name, what makes the
// content, and the reason expected. In all of them the request is accepted and the job fails
// later. The last row has an office, to show that it doesn't stand in for the flipchart converter.
test.each([
  ['without LibreOffice', false, '/powerpoint', 'a.pptx', standInSlides, CONVERSION_KEYS.noOffice],
  [
    'that is a text',
    true,
    '/powerpoint',
    'a.pptx',
    async (): Promise<string> => 'Dear class',
    CONVERSION_KEYS.unreadable,
  ],
  ['that yields no PDF', true, '/powerpoint', 'a.pptx', () => zipOf({ broken: '' }), CONVERSION_KEYS.unreadable],
  [
    'without the converter',
    true,
    '/flipchart',
    'a.flp',
    async (): Promise<string> => 'pages',
    CONVERSION_KEYS.noFlipchartConverter,
  ],
] as const)(
  'an import %s says why, makes no lesson and leaves the file',
  async (_, hasOffice, path, name, make, key) => {
    const { teacher, send, count } = await open(hasOffice)
    // Both are settled before the import, so that the count can show that no lesson was added.
    const [lessons, content] = [count('LESSON'), await make()]
    const { status, reasons, item } = await send(path, content, name)
    // The kept file bears its full name, ending included, whereas a lesson would have lost the
    // ending.
    expect([status, reasons, item?.name, count('LESSON')]).toEqual(['failed', [{ key }], name, lessons])
    const file = await teacher.download(`/resource/downloadResourceFile?resourceId=${item?.objectId}`)
    // Compares the bytes, since a file that is kept must come back unchanged.
    expect(Buffer.from(await file.arrayBuffer())).toEqual(Buffer.from(content))
  },
)

test('a stored presentation is converted beside itself, but not by who may not copy it', async () => {
  const { server, teacher } = await open(true)
  const folder = (await teacher('POST /drive/createFolder', { name: 'Talks' })).data as Row
  const form = formWith(await standInSlides(), 'Rain.pptx', { categoryObjectId: folder.id })
  const file = (await teacher('POST /resource/upload', form)).data as Row
  expect(file).toMatchObject({ objectType: 'PPTX' })
  // Converting asks for the right to copy, which the colleague lacks for a file in the teacher's
  // folder.
  expect((await (await server.signIn('teacher2'))('POST /import/convert', { id: file.id })).status).toBe(403)
  const { item } = await follow(server, teacher, '/convert', { id: file.id })
  // The body names no folder, so the lesson's place comes from the parent of the file.
  expect(item).toMatchObject({ name: 'Rain', objectType: 'LESSON', categoryId: folder.id })
  // The presentation stays in the drive after its conversion.
  expect(findEntry(server.db, file.id)).toBeDefined()
})

test('a flipchart becomes a lesson with its pictures by the converter program, or stays when that fails', async () => {
  const folder = temporaryFolder()
  const picture = { type: '99f1569f061245df91409a7ca210b35d', blob: { url: '/download?resourceId=r1' } }
  // What the converter leaves behind: a lesson, a list that leads from the id 'r1' to a path, and
  // the files under that path. The picture's own address has to be replaced by one that the server
  // can answer.
  const output = await zipOf({
    'made/lesson/json/lesson.json': JSON.stringify({
      name: 'file',
      cards: [{ type: 'SEGMENT' }, { type: 'TEACHER', segment: {}, components: [picture] }],
    }),
    'made/lesson/json/resources.json': JSON.stringify([{ id: 'r1', url: '/ab/r1.svg' }]),
    'made/lesson/resource/ab/r1.svg': '<svg xmlns="http://www.w3.org/2000/svg"/>',
    // Old flipcharts are full of sounds and bitmaps, which shrink in their file.
    'made/lesson/resource/ab/r2.wav': Buffer.alloc(LARGEST_UPLOAD),
  })
  // Plays the converter: it reads the file named after one option and writes the archive to the
  // path after the other. Any content but 'pages' ends it with code 4, which is how the second
  // upload below fails.
  const script = `const after = (name) => values[values.indexOf(name) + 1]
    if (fs.readFileSync(after('--flipchart'), 'utf8') !== 'pages') process.exit(4)
    fs.writeFileSync(after('--orvanta'), Buffer.from('${output.toString('hex')}', 'hex'))`
  const server = await startTestServer({ converters: { flipchart: await standInProgram(folder, 'converter', script) } })
  const teacher = await server.signIn('teacher')
  // The name begins like an option of a program, and must still come through as a plain name.
  const { item } = await follow(server, teacher, '/flipchart', formWith('pages', '--Angles.flipchart'))
  expect(item).toMatchObject({ name: '--Angles', objectType: 'LESSON' })
  const card = readLesson(server.db, item!.objectId)!.cards[1]!
  // The card came without a size, so this one was given to it by the import.
  expect(card.styles).toMatchObject({ width: 1280, height: 720 })
  const shown = await teacher.download(card.components[0]!.blob.url!.replace('/fundara', ''))
  expect(shown.headers.get('content-type')).toBe('image/svg+xml')
  const failed = await follow(server, teacher, '/flipchart', formWith('torn', 'Torn.flp'))
  expect(failed).toMatchObject({
    status: 'failed',
    reasons: [{ key: CONVERSION_KEYS.unreadable }],
    item: { objectType: 'FLIPCHART' },
  })
})

test('an exported lesson holds its files and their pages, and comes back the same; a protected one is its author’s', async () => {
  const { server, teacher } = await open()
  const { objectId: resourceId } = (await teacher('POST /resource/upload', formWith(numberedPdf(2), 'Rain.pdf')))
    .data as Row
  // Finds lessons that the test server has from the start, by name. The type is asked for as well,
  // as other entries may share the name.
  const idOf = (name: string) =>
    server.db.one<Row>("SELECT object_id AS id FROM drive_entry WHERE name = ? AND object_type = 'LESSON'", name)!.id
  const original = readLesson(server.db, idOf('Fractions'))!
  const document = {
    type: 'document',
    blob: { url: `/fundara/resource/downloadResourceFile?resourceId=${resourceId}`, resourceId },
  }
  const exported = async (lessonId: string, by = teacher) =>
    by.download(`/lesson/export?lessonId=${lessonId}&forceSave=true&version=3`)
  const withDocument = storeLesson(actorFor(server.db, 'teacher'), {
    name: 'Rain',
    cards: [{ type: 'TEACHER', components: [document] }],
  })
  // readZip wants a path, so the exported bytes are first received as a file.
  const archive = await server.files.receive(
    Buffer.from(await (await exported(withDocument.objectId)).arrayBuffer()),
    'Rain.ovl',
  )
  // Keeps what follows '/resource/', writes R for the changing id and cuts the six characters of
  // folders before it. Names without that part give nothing.
  const files = await readZip(archive.path, ({ names }) =>
    names.flatMap((name) => name.split('/resource/')[1]?.replaceAll(resourceId, 'R').slice(6) ?? []),
  )
  // The PDF has two pages, but only the picture of the first travels with it.
  expect(files, 'the shell draws further pages').toEqual(['R.pdf', 'R/R_1.png'])

  const colleague = await server.signIn('teacher2')
  const bytes = Buffer.from(await (await exported(original.id)).arrayBuffer())
  const { objectId } = (await colleague('POST /import/lesson', formWith(bytes, 'Fractions.ovl'))).data as Row
  const back = readLesson(server.db, objectId)!
  // Leaves out ids and addresses, which may differ in a lesson that has come back, and compares
  // styles, types, notes and the order of cards and components.
  const outline = ({ cards, styles }: typeof back) => [
    styles,
    cards.map((card) => [card.type, card.notes, card.components.map(({ type, styles }) => [type, styles])]),
  ]
  expect(outline(back)).toEqual(outline(original))
  const picture = back.cards[1]!.components.find(({ type }) => type === 'image')!
  // It isn't enough that the card looks the same: the colleague must be able to load its picture
  // too.
  expect((await colleague.download(picture.blob.url!.replace('/fundara', ''))).status).toBe(200)

  const locked = idOf('Angles around us')
  // In order: the author of a protected lesson, another teacher asking for it, a colleague asking
  // for a lesson not shared with her, and a student. Only the first gets the file.
  const answers = [
    exported(locked, colleague),
    exported(locked),
    exported(withDocument.objectId, colleague),
    exported(original.id, await server.signIn('student1')),
  ]
  expect((await Promise.all(answers)).map(({ status }) => status)).toEqual([200, 403, 403, 403])
})

test('a notebook file is stored as it is', async () => {
  const { send } = await open()
  // Here the kept file is the aim, hence 'completed', where lessonImport says 'failed' for a file
  // that it could only keep.
  expect(await send('/notebook', 'pages', 'Maps.notebook')).toMatchObject({
    status: 'completed',
    item: { objectType: 'SMART_NOTEBOOK' },
  })
})

test('an import that a restart has interrupted goes on, and makes one lesson', async () => {
  const folder = temporaryFolder()
  // Both servers get these same options, so the second opens the database in which the first has
  // noted the job.
  const options = { file: join(folder, 'school.sqlite'), converters: { office: await standInOffice(folder) } }
  const first = await startTestServer(options)
  const { data } = await (await first.signIn('teacher'))(
    'POST /import/powerpoint',
    formWith(await standInSlides(), 'Rain.pptx'),
  )
  // Closes without whenIdle, so nothing waits for the job to end first.
  await first.close()
  const second = await start(options)
  await second.jobs.whenIdle()
  // The pattern would find a kept 'Rain.pptx' as well as a second lesson, so a single row rules
  // out both.
  const made = second.db.all("SELECT object_type AS type FROM drive_entry WHERE name LIKE 'Rain%'")
  expect([findJob(second.db, String(data))?.status, made]).toEqual(['completed', [{ type: 'LESSON' }]])
  await second.close()
})

test('a table with semicolons gives its usable questions, and names the rest', async () => {
  const { send, questionsOf } = await open()
  // The byte order mark must not become part of the first heading. The blank line gives neither a
  // question nor a reason. In the last row B is empty, yet C still means the third column, 'là'.
  const table = [
    '\ufeffQuestion;Correct;A;B;C',
    'Which is a mammal, really?;b;Shark;Whale;Trout',
    '"Which are even; which not?";A, C;2;3;4',
    'Which has no key?;;x;y;z',
    '',
    'Is 1 <b> 2?;A;<img src=x onerror=alert(1)>;No;',
    'Où est-il ?;C;ici;;là',
  ].join('\r\n')
  const { status, reasons, item } = await send('/importQuestions', table, 'Quiz.csv', {
    questionType: 'MULTIPLE_CHOICE',
  })
  // Rows are counted from 1 with the headings among them, so the question without a key is row 4.
  // The others still make an assessment.
  expect([status, reasons, item?.name]).toEqual([
    'completed_with_errors',
    [{ key: 'error.import.row.no.correct', at: 4 }],
    'Quiz',
  ])
  const questions = await questionsOf(item)
  // The key 'b' finds Whale although it is a small letter, and 'A, C' marks two answers. Markup in
  // a cell comes out as text.
  expect(questions.map(keysOf)).toEqual([
    ['<p>Whale</p>'],
    ['<p>2</p>', '<p>4</p>'],
    ['<p>&lt;img src=x onerror=alert(1)&gt;</p>'],
    ['<p>là</p>'],
  ])
  expect(questions[2]?.instructions).toBe('<p>Is 1 &lt;b&gt; 2?</p>')
  expect(questions.flatMap(validateQuestion)).toEqual([])
})

// Each row holds the question type, the table, the right answers expected (undefined where the
// whole import fails) and the reasons. With numbers, the other rows decide what a comma means:
// beside '1.500,5' it is the decimal sign, so '1,250' is 1.250, while beside '2.5' it parts
// thousands, so '12,000' is 12000. If '3.142' and '12,000' stand without such a witness, both are
// refused.
test.each([
  [
    'SHORT_TEXT',
    'question,answer\nCapital?,Rome,Roma\n,Paris\nEmpty?',
    [['Rome', 'Roma']],
    ['row.no.question', 'row.no.answer'],
  ],
  [
    'NUMBER',
    'question;answer\nHalf of 5?;2,5\nColour?;red\nMany?;1.000',
    [['2.5']],
    ['row.no.number', 'row.no.number'],
  ],
  ['NUMBER', 'question,answer\nLitres?,"1,250"\nGrams?,"1.500,5"', [['1.250'], ['1500.5']], []],
  ['NUMBER', 'question,answer\nRound pi.,3.142\nHalf of 5?,2.5\nMany?,"12,000"', [['3.142'], ['2.5'], ['12000']], []],
  ['NUMBER', 'question,answer\nRound pi.,3.142', [['3.142']], []],
  ['NUMBER', 'question,answer\nRound pi.,3.142\nMany?,"12,000"\nTwo?,2', [['2']], ['row.no.number', 'row.no.number']],
  ['MATH', 'question,answer\nSquare x.,x^2', [['x^2']], []],
  ['MULTIPLE_CHOICE', 'question,correct,A,B\nOne?,A,x\nWhich?,D,x,y', undefined, ['row.options', 'row.no.correct']],
  ['MULTIPLE_CHOICE', 'question,correct,A,B,C,\nWhere?,B,Paris, France,Oslo,Rome', undefined, ['row.cells']],
  ['MULTIPLE_CHOICE', 'question,answer\nCapital?,Rome', undefined, ['table.columns']],
  ['SHORT_TEXT', 'question,answer\n', undefined, ['no.questions']],
  ['SHORT_TEXT', Buffer.from('question,answer\nOù?,là', 'latin1'), [['là']], []],
  ['SHORT_TEXT', 'question,answer\n"Où?,là', undefined, ['table.unreadable']],
])('a table of %s: %j', async (questionType, table, keys, why) => {
  // In the row about Paris the unquoted comma shifts the cells: 'Rome' lands in the sixth column,
  // which has no heading, and the row is refused instead of being read with wrong answers.
  const { send, questionsOf, count } = await open()
  const before = count('ASSESSMENT')
  const { status, reasons, item } = await send('/importQuestions', table, 'Quiz.csv', { questionType })
  // Row numbers are left out of the comparison, but the reasons must agree in number and order.
  expect(reasons).toMatchObject(why.map((key) => ({ key: `error.import.${key}` })))
  // Without expected answers there must be no assessment either, not even an empty one.
  if (keys) expect((await questionsOf(item)).map(keysOf)).toEqual(keys)
  else expect([status, count('ASSESSMENT')]).toEqual(['failed', before])
})

test.each([
  ['imsqti_xmlv1p2', 'qti.version'],
  ['imsqti_item_xmlv3p0', 'qti.version3'],
  ['webcontent', 'no.questions'],
])('a package of %s is refused as %s', async (type, key) => {
  const { send } = await open()
  // The file it names is empty, so the answer can rest only on the type given in the manifest.
  const manifest = `<manifest><resources><resource type="${type}" href="quiz.xml"/></resources></manifest>`
  const { reasons } = await send('/qti', await zipOf({ 'imsmanifest.xml': manifest, 'quiz.xml': '' }), 'Quiz.zip')
  expect(reasons).toEqual([{ key: `error.import.${key}` }])
})

test('a table with more answers than a school has the memory for is refused', async () => {
  const { send } = await open()
  // About 120 kB, far below the 5 MB that the route takes, so it is the job that refuses it, for
  // its number of answers.
  const table = `question,answer\nMany?${',1'.repeat(60_000)}`
  const { status, reasons } = await send('/importQuestions', table, 'Quiz.csv', { questionType: 'SHORT_TEXT' })
  expect([status, reasons]).toEqual(['failed', [{ key: 'error.file.size' }]])
})

test('a manifest of one endless type keeps nobody waiting', { timeout: 10_000 }, async () => {
  const { send } = await open()
  // 420,000 characters that keep starting like a type and never reach a resource. A search that
  // began anew at each repeat could overrun the short limit of this test.
  const archive = await zipOf({ 'imsmanifest.xml': `<manifest>${'imsqti_'.repeat(60_000)}</manifest>` })
  expect(await send('/qti', archive, 'Quiz.zip')).toMatchObject({ reasons: [{ key: 'error.import.no.questions' }] })
})

test('a QTI package gives its choices and texts in the order of its test, with their pictures', async () => {
  const { server, teacher, send, questionsOf } = await open()
  const item = (title: string, body: string, declared = '') =>
    `<?xml version="1.0"?><assessmentItem xmlns="http://www.imsglobal.org/xsd/imsqti_v2p1" title="${title}">
     <responseDeclaration identifier="R">${declared}</responseDeclaration><itemBody>${body}</itemBody></assessmentItem>`
  // Holds a coded question mark that must be decoded, and feedback inside a choice that must not
  // become part of its text.
  const choices = `<choiceInteraction responseIdentifier="R"><prompt>Which &amp; why&#63;</prompt>
    <simpleChoice identifier="a">Sun<feedbackInline>Wrong!</feedbackInline></simpleChoice>
    <simpleChoice identifier="b">Moon</simpleChoice></choiceInteraction>`
  const key = (value: string) => `<correctResponse><value>${value}</value></correctResponse>`
  // Each item brings one case: no key, a picture by a relative and encoded path, several accepted
  // answers, an unsupported interaction, a picture that the package doesn't hold, and XML that
  // breaks off.
  const items = {
    essay: item(
      'Essay',
      '<extendedTextInteraction responseIdentifier="R"><prompt>Why?</prompt></extendedTextInteraction>',
    ),
    choice: item(
      'Sky',
      `<p><img src="../my%20pictures/moon.svg" onerror="x()"/></p><script>x()</script>${choices}`,
      key('b'),
    ),
    entry: item(
      'Gap',
      '<p>It is <textEntryInteraction responseIdentifier="R"/>.</p>',
      `${key('York')}<mapping><mapEntry mapKey="York" mappedValue="2"/><mapEntry mapKey="york" mappedValue="1"/></mapping>`,
    ),
    order: item('Order', '<orderInteraction responseIdentifier="R"/>'),
    lost: item('Lost', `<img src="../../../etc/passwd"/>${choices}`, key('a')),
    torn: '<assessmentItem><itemBody>',
  }
  // The manifest lists the essay first, whereas the test file names only the choice and the entry.
  // The order expected below can therefore come only from the test file, with the essay after
  // them.
  const resources = Object.keys(items).map((name) => `<resource type="imsqti_item_xmlv2p1" href="items/${name}.xml"/>`)
  const archive = await zipOf({
    'imsmanifest.xml': `<manifest><resources>${resources.join('')}<resource type="imsqti_test_xmlv2p1" href="test.xml"/></resources></manifest>`,
    'test.xml':
      '<assessmentTest><assessmentItemRef href="items/choice.xml"/><assessmentItemRef href="items/entry.xml"/></assessmentTest>',
    'my pictures/moon.svg': '<svg xmlns="http://www.w3.org/2000/svg"/>',
    ...Object.fromEntries(Object.entries(items).map(([name, xml]) => [`items/${name}.xml`, xml])),
  })
  const { reasons, item: made } = await send('/qti', archive, 'Sky.zip')
  // A reason names its item by title, or by file name where the XML can't be read for one.
  expect(reasons).toEqual([
    { key: 'error.import.item.unsupported', at: 'Order' },
    { key: 'error.import.item.no.picture', at: 'Lost' },
    { key: 'error.import.item.unreadable', at: 'torn.xml' },
  ])
  const questions = await questionsOf(made)
  expect(questions.map(keysOf)).toEqual([['Moon'], ['York', 'york'], []])
  // Points are shares of the best answer: 2 of 2 gives 1, and 1 of 2 gives 0.5.
  expect(questions[1]!.activityOptions?.map(({ correctOptionScore }) => correctOptionScore)).toEqual([1, 0.5])
  // The picture has an address of the server, the prompt follows the text of the body, and the gap
  // shows as a line.
  expect(questions.map(({ instructions }) => instructions)).toEqual([
    expect.stringMatching(/^<p><img src="\/fundara[^"]+"[^>]*><\/p><p>Which &amp; why\?<\/p>$/),
    '<p>It is ______.</p>',
    '<p>Why?</p>',
  ])
  expect(JSON.stringify(questions)).not.toMatch(/x\(\)|Wrong/)
  const picture = /\/resource[^"]+/.exec(questions[0]!.instructions!)![0]
  // The picture is held by the entry of the assessment, which `made.id` names.
  expect(server.db.all('SELECT 1 FROM drive_file WHERE entry_id = ?', made!.id)).toHaveLength(1)
  expect((await teacher.download(picture)).status).toBe(200)
})

test('a number from a QTI package keeps how far an answer may lie from it', async () => {
  const { send, questionsOf } = await open()
  // An absolute tolerance gives its two bounds as they are, a relative one is in per cent, and the
  // last item has none.
  const rules = ['toleranceMode="absolute" tolerance="0.05 0.05"', 'toleranceMode="relative" tolerance="10"', '']
  const items = rules.map((rule, index) => [
    `${index}.xml`,
    `<assessmentItem><responseDeclaration identifier="R" baseType="float">
       <correctResponse><value>2.5</value></correctResponse></responseDeclaration>
     <itemBody><p>Half of 5? <textEntryInteraction responseIdentifier="R"/></p></itemBody>
     <responseProcessing><responseCondition><responseIf>
       <equal ${rule}><variable identifier="R"/><correct identifier="R"/></equal>
     </responseIf></responseCondition></responseProcessing></assessmentItem>`,
  ])
  const resources = items.map(([name]) => `<resource type="imsqti_item_xmlv2p1" href="${name}"/>`)
  const manifest = `<manifest><resources>${resources.join('')}</resources></manifest>`
  const { item } = await send(
    '/qti',
    await zipOf({ 'imsmanifest.xml': manifest, ...Object.fromEntries(items) }),
    'Q.zip',
  )
  // A missing tolerance counts as 0. The relative one is 10 % of 2.5, hence 0.25.
  const tolerances = (await questionsOf(item)).map(({ activityOptions }) => activityOptions?.[0]?.tolerance ?? 0)
  expect(tolerances).toEqual([0.05, 0.25, 0])
})
