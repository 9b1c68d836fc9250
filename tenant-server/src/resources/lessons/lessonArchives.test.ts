/*
 * Sends lesson files to a test server and looks at what becomes of them. `editingForm` makes a
 * lesson full of references between its parts, and `pack` zips it with its files as an upload. The
 * tests then check that ids and addresses are renewed together, that broken files leave nothing
 * behind, where the limits of size lie for teachers and students, and that an exported lesson
 * comes back with its questions.
 */
import { buffer } from 'node:stream/consumers'
import sharp from 'sharp'
import { expect, test } from 'vitest'
import { encodeComponentTypes } from '#common/entities/encodeComponentTypes.ts'
import { formatLessonForUpload } from '#common/entities/formatLessonForUpload.ts'
import type { LessonDocument } from '#common/entities/LessonDocument.ts'
import { zipStream } from '#common/files/zipStream.ts'
import { SUBJECTS } from '#foundation/constants/SUBJECTS.ts'
import type { Lesson } from '#lesson/model/Lesson.ts'
import { LARGEST_UPLOAD, MESSAGE_KEYS } from '../../../contract/paths.ts'
import { formWith, startTestServer } from '../../testServer.ts'
import { dataOf, loadAssessment, saveQuestion } from '../assessments/testAssessments.ts'
import { loadLesson } from './testLessons.ts'

const picture = await sharp({ create: { width: 2, height: 2, channels: 3, background: 'red' } })
  .png()
  .toBuffer()
/**
 * Where a file lies on the computer of its writer. The folder has the first five characters of the
 * id, as in `pack`: photo/photo111.png.
 */
const local = (id: string) => `file:///home/ada/lessons/l/resource/${id.slice(0, 5)}/${id}.png`
const address = (id: string) => `/fundara/resource/downloadResourceFile?resourceId=${id}`

/**
 * Ids here point at one another: the group at its members, cards at their segments, the student
 * card at its teacher card, the cover at a card. The foreign assessment, the folder and the script
 * in the text are there to be dropped.
 */
function editingForm(): LessonDocument {
  const sound = { sound: address('sound111'), _localPath: local('sound111') }
  // Both name one sound, once by its download address and once by its local path. They have to end
  // up at the same file.
  const actions = {
    builder: { dragAndDrop: { success: sound } },
    trigger: { success: [{ type: 'playSound', url: local('sound111') }] },
  }
  const components = [
    { id: 'p', type: 'image', resource: { id: 'photo111' }, blob: { url: local('photo111'), resourceId: 'photo111' } },
    { id: 't', type: 'text', blob: { content: '<p onclick="steal()">Rain</p>', actions } },
    { id: 'g', type: 'group', blob: { components: ['p', 't'] } },
  ]
  // `first` is no id of a card, so it has to come through unchanged.
  const styles = { backgroundImage: local('behind11'), targetId: 'first' }
  const tracks = [{ id: 'student', teacherCard: { id: 'a' } }]
  return {
    id: 'l',
    name: 'Water',
    lessonContainerFolder: 'l',
    assessment: { id: 'somebody-elses' },
    coverCard: { id: 'b' },
    cards: [
      { id: 's', type: 'SEGMENT' },
      {
        id: 'a',
        segment: { id: 's' },
        isTeacherCard: true,
        styles,
        _bgLocalPath: local('behind11'),
        components,
        tracks,
      },
      { id: 's2', type: 'SEGMENT' },
      { id: 'b', segment: { id: 's2' }, isTeacherCard: true },
    ],
  }
}

/**
 * The list of resources names three files whatever `fileIds` says. Leaving one out of `fileIds`
 * thus makes an archive that promises a file it lacks.
 */
function pack(lesson: unknown, fileIds = ['photo111', 'behind11', 'sound111'], content = picture): Promise<Buffer> {
  // A buffer goes in as it is, so a test can send JSON text that would be costly or impossible to
  // build as an object.
  const json = (value: unknown) => (Buffer.isBuffer(value) ? value : Buffer.from(JSON.stringify(value)))
  // These paths have backslashes, while the entries of the archive have slashes: the import has to
  // match the two.
  const resources = ['photo111', 'behind11', 'sound111'].map((id) => ({ id, path: `${id.slice(0, 5)}\\${id}.png` }))
  const entries = new Map<string, Buffer>([
    ['Root/metadata.json', json([{ id: 'l', type: 'LESSON' }])],
    ['Root/l/json/lesson.json', json(lesson)],
    ['Root/l/json/resources.json', json(resources)],
    ...fileIds.map((id) => [`Root/l/resource/${id.slice(0, 5)}/${id}.png`, content] as const),
  ])
  return buffer(zipStream(entries))
}

test.each([
  ['editing form', editingForm()],
  ['form for schools', formatLessonForUpload(editingForm())],
])('a file in the %s becomes a lesson of the sender’s, as often as it is sent', async (_, form) => {
  const server = await startTestServer()
  const teacher = await server.signIn('teacher')
  const file = await pack(encodeComponentTypes(form))
  await teacher('POST /import/lesson', formWith(file, 'Water.ovl'))
  // The second upload is the one looked at: it must get ids and a name of its own beside the
  // first.
  const { data } = await teacher('POST /import/lesson', formWith(file, 'Water.ovl'))
  const lesson = await loadLesson(teacher, (data as { objectId: string }).objectId)

  const [segment, first, secondSegment, cover] = lesson.cards
  const [photo, text, group] = first!.components
  // The first one has the name.
  expect(lesson).toMatchObject({ name: 'Water (2)', coverCard: { id: cover!.id } })
  // Both references must follow their segments to the new ids. With two segments, mixing them up
  // would show.
  expect([first!.segment?.id, cover!.segment?.id]).toEqual([segment!.id, secondSegment!.id])
  expect(first).toMatchObject({ styles: { targetId: 'first' }, tracks: [{ teacherCard: { id: first!.id } }] })
  expect(group!.blob.components).toEqual([photo!.id, text!.id])
  expect(text!.blob.content).toBe('<p>Rain</p>')
  // No old id, local path or foreign assessment may be left anywhere, not even in a field that the
  // test doesn't name.
  expect(JSON.stringify(lesson)).not.toMatch(
    /file:|photo111|sound111|behind|ContainerFolder|somebody-elses|clonedSource/,
  )

  const { builder, trigger } = text!.blob.actions!
  expect(trigger!.success![0]!.url).toBe(builder!.dragAndDrop!.success!.sound)
  expect(photo!.blob.url).toBe(address(photo!.resource!.id))
  // The background was sent as a bare address and comes back inside `url(…)`, which is taken off
  // to download it.
  const background = /^url\((.*)\)$/.exec(first!.styles.backgroundImage!)![1]!
  const colleague = await server.signIn('teacher2')
  for (const used of [photo!.blob.url!, background, trigger!.success![0]!.url!]) {
    const path = used.replace('/fundara', '')
    // The files belong to the sender: another teacher who knows the address is still refused.
    expect([(await teacher.download(path)).status, (await colleague.download(path)).status]).toEqual([200, 403])
  }
})

// Cut off after 600 bytes, the archive loses the directory that a zip has at its end. The last
// large case is about 68 MB of text, 34 million times two characters, which shrinks to little in
// the zip.
test.each<[string, () => Promise<Buffer>]>([
  ['is cut off', async () => (await pack(editingForm())).subarray(0, 600)],
  ['lacks a picture', () => pack(editingForm(), ['photo111'])],
  ['holds no lesson', () => pack('lesson')],
  ['holds no cards', () => pack({ cards: [null] })],
  ['is nested too deeply', () => pack(Buffer.from(`{"cards":[],"x":${'['.repeat(100_000)}${']'.repeat(100_000)}}`))],
  ['holds millions of empty records', () => pack(Buffer.from(`{"cards":[],"x":[${'{},'.repeat(2_000_000)}{}]}`))],
  ['holds more numbers than memory', () => pack(Buffer.from(`{"cards":[],"x":[${'0,'.repeat(34_000_000)}0]}`))],
  [
    'holds a component without a type',
    () => pack({ ...editingForm(), cards: [{ components: [{ blob: { url: local('photo111') } }] }] }),
  ],
])('a file that %s is refused, and nothing of it stays', async (_, make) => {
  const server = await startTestServer()
  const teacher = await server.signIn('teacher')
  // Counts lessons and files alike, since a refusal halfway could leave files without a lesson.
  const count = () => server.db.one('SELECT (SELECT count(*) FROM lesson), (SELECT count(*) FROM resource_file)')
  const before = count()
  expect(await teacher('POST /import/lesson', formWith(await make(), 'Water.ovl'))).toMatchObject({ status: 400 })
  expect(count()).toEqual(before)
})

test('a teacher’s lesson with many films comes back, though they are more than one file may hold', async () => {
  const server = await startTestServer()
  // Three files of a third and one byte each are together three bytes more than the largest
  // upload. `undefined` keeps the usual three files.
  const file = await pack(editingForm(), undefined, Buffer.alloc(LARGEST_UPLOAD / 3 + 1))
  const [teacher, student] = [await server.signIn('teacher'), await server.signIn('student1')]
  expect(await teacher('POST /import/lesson', formWith(file, 'Water.ovl'))).toMatchObject({ status: 200 })
  const refused = { status: 400, errorMsgKeys: [MESSAGE_KEYS.fileTooLarge] }
  expect(await student('POST /import/lesson', formWith(file, 'Water.ovl'))).toMatchObject(refused)
})

test('a teacher’s lesson comes back with many pictures inside its texts', async () => {
  // Noise hardly compresses, so the picture stays near its raw 600 × 600 × 3 bytes, about a
  // megabyte. Base64 adds a third, and four texts hold it.
  const noise = { type: 'gaussian', mean: 128, sigma: 60 } as const
  const photo = await sharp({ create: { width: 600, height: 600, channels: 3, background: 'red', noise } })
    .png()
    .toBuffer()
  const content = `<p>Rain<img src="data:image/png;base64,${photo.toString('base64')}"></p>`
  const components = Array.from({ length: 4 }, () => ({ type: 'text', blob: { content } }))
  const teacher = await (await startTestServer()).signIn('teacher')
  const file = await pack({ cards: [{ components }] }, [])
  const { objectId } = await dataOf<{ objectId: string }>(teacher, 'POST /import/lesson', formWith(file, 'Water.ovl'))
  const { cards } = await loadLesson(teacher, objectId)
  expect(cards.flatMap((card) => card.components).map(({ blob }) => blob.content)).toEqual(Array(4).fill(content))
})

// Each stroke has a million characters, so the lessons hold about 35 and 29 MB of ink.
test.each([['teacher', 35] as const, ['student1', 29] as const])(
  'a lesson of %s comes back with all its handwriting',
  async (login, count) => {
    const stroke = { type: 'scribble', blob: { __groups: [{ fill: 'blue', angles: 'a'.repeat(1_000_000) }] } }
    const sender = await (await startTestServer()).signIn(login)
    const file = await pack({ cards: [{ components: Array(count).fill(stroke) }] }, [])
    const { objectId } = await dataOf<{ objectId: string }>(sender, 'POST /import/lesson', formWith(file, 'Water.ovl'))
    // The last card is the one sent, even if a segment was put before it.
    expect((await loadLesson(sender, objectId)).cards.at(-1)!.components).toHaveLength(count)
  },
)

// Here the number counts, not the bytes: these components are nearly empty, 13,000 for the student
// and 23 × 4500 = 103,500 for the teacher.
test.each([['student1', 1, 13_000] as const, ['teacher', 23, 4500] as const])(
  'from %s a lesson of more components than there is room for is called too large: %i cards with %i',
  async (login, cards, count) => {
    const components = Array(count).fill({ type: 'scribble' })
    const file = await pack({ cards: Array(cards).fill({ components }) })
    const sender = await (await startTestServer()).signIn(login)
    const refused = { status: 400, errorMsgKeys: [MESSAGE_KEYS.fileTooLarge] }
    expect(await sender('POST /import/lesson', formWith(file, 'Water.ovl'))).toMatchObject(refused)
  },
)

// The section goes to the last of three cards, so that a copy which ties it to the first teacher
// card would fail.
test('a lesson’s file takes its subject and its questions along, each to its card, and back', async () => {
  const server = await startTestServer()
  const teacher = await server.signIn('teacher')
  const { id: lessonId, cards } = await dataOf<Lesson>(teacher, 'POST /lesson/saveLesson', {
    name: 'Water',
    subject: { id: SUBJECTS.SCIENCE.ID },
    cards: [{ type: 'SEGMENT' }, { type: 'TEACHER' }, { type: 'TEACHER' }],
  })
  const { id: assessmentId } = await dataOf(teacher, 'POST /assessment/saveProperties', { lessonId })
  const section = await dataOf(teacher, 'POST /assessmentSection/saveProperties', {
    assessmentId,
    cardId: cards[2]!.id,
  })
  await saveQuestion(teacher, section.id, 'Is it wet?', { metadata: { resourceUrl: '' } })

  const file = await (await teacher.download(`/lesson/export?lessonId=${lessonId}`)).arrayBuffer()
  const imported = await teacher('POST /import/lesson', formWith(Buffer.from(file), 'Water.ovl'))
  expect(JSON.stringify(imported)).toContain('"hasAssessment":true')
  const copy = await loadLesson(teacher, (imported.data as { objectId: string }).objectId)
  expect(copy.subject?.id).toBe(SUBJECTS.SCIENCE.ID)
  // The copy needs an assessment of its own, or changes to its questions would reach the original
  // lesson.
  expect(copy.assessment!.id).not.toBe(assessmentId)
  const { assessmentSections } = await loadAssessment(teacher, copy.assessment!.id)
  expect(assessmentSections).toMatchObject([
    { cardId: copy.cards[2]!.id, activities: [{ instructions: 'Is it wet?' }] },
  ])
  // The link is checked from both sides: the section names the new card, and the card names the
  // new section.
  expect(copy.cards[2]!.assessmentSection!.id).toBe(assessmentSections[0]!.id)
})
