/*
 * Checks the way of a lesson into the form for schools and back. One fixed lesson covers segments,
 * a cover card, a track, a picture and a poll; the last test builds its own for files that are
 * named in less obvious places. Since toMatchObject compares just the fields it is given, a field
 * that must be absent needs a check of its own.
 */
import { expect, test } from 'vitest'
import { encodeComponentTypes } from '#common/entities/encodeComponentTypes.ts'
import { formatLessonForUpload } from '#common/entities/formatLessonForUpload.ts'
import type { LessonDocument } from '#common/entities/LessonDocument.ts'
import { restoreLesson } from '#common/entities/restoreLesson.ts'

const address = (id: string) => `/fundara/resource/downloadResourceFile?resourceId=${id}`
const image = '99f1569f061245df91409a7ca210b35d'

/**
 * Each call builds a new lesson, so changes made to it in one test can't reach another. The
 * picture's file is named r1 like its resource, while the shape's address "x" belongs to no
 * resource and must stay as it is.
 */
function createLesson(): LessonDocument {
  const picture = { id: 'p', type: 'image', group: 'g', resource: { id: 'r1' }, blob: { url: 'file:///old/ab/r1.png' } }
  return {
    id: 'l',
    coverCard: { id: 'b' },
    cards: [
      { id: 'a' },
      { id: 'b', segment: { id: 'a' }, isTeacherCard: true, components: [picture], tracks: [{ id: 'student' }] },
      { id: 'c' },
      { id: 'd', type: 'POLL', segment: { id: 'c' }, components: [{ id: 's', type: 'shape', blob: { url: 'x' } }] },
    ],
  }
}

test('the form for schools has no ids of its own, but hints that link its cards', () => {
  const lesson = encodeComponentTypes(formatLessonForUpload(createLesson()))
  expect(lesson).not.toHaveProperty('coverCard')
  expect(lesson).toMatchObject({
    id: null,
    sourceCoverCardId: 'b',
    cards: [
      { id: null, transientId: 'a', clonedSourceCardId: 'a', type: 'SEGMENT' },
      {
        id: null,
        type: 'TEACHER',
        segment: { id: 'a' },
        components: [{ id: null, group: null, type: image, blob: { url: address('r1'), thumbnail: address('r1') } }],
        tracks: [{ id: null, transientId: 'student', type: 'STUDENT', segment: null, teacherCard: { id: null } }],
      },
      { transientId: 'c' },
      { type: 'POLL', segment: { id: 'c' }, components: [{ blob: { url: 'x' } }] },
    ],
  })
})

test('from that form the lesson gets its ids, links and files back', () => {
  const files = { url: 'file:///new/ab/r1.png', thumbnail: 'file:///new/ab/r1.thumbnail.png' }
  // The form has lost the lesson's own id, so "l" is handed in again.
  const restored = restoreLesson(formatLessonForUpload(createLesson()), 'l', new Map([['r1', files]]))
  // The picture's id became null on the way, so any new string will do; the cards must get their
  // old ids back.
  expect(restored).toMatchObject({
    id: 'l',
    coverCard: { id: 'b' },
    cards: [
      { id: 'a' },
      {
        id: 'b',
        segment: { id: 'a' },
        components: [{ id: expect.any(String), blob: files }],
        tracks: [{ id: 'student' }],
      },
      { id: 'c' },
      { id: 'd', segment: { id: 'c' } },
    ],
  })
  // What is there already stays.
  expect(restoreLesson(structuredClone(restored), 'other')).toEqual(restored)
})

test('cards that name their segment by its second id belong to it too', () => {
  const cards = [
    { id: 's', transientId: 't', type: 'SEGMENT' },
    { id: 'x', segment: { id: 't' } },
  ]
  // The segment is known as "s" and as "t". The link by "t" must end up at "s", the id that stays.
  expect(restoreLesson({ id: 'l', cards }, 'l').cards![1]!.segment).toEqual({ id: 's' })
})

test('backgrounds, sounds, groups and activities travel without this computer’s paths, and find the next one’s', () => {
  // Builds the same lesson as it looks on a given computer: "old" is what is sent, "new" is what
  // must come out.
  const on = (computer: string): LessonDocument => {
    const [behind, bell] = [`file:///${computer}/be/behind.png`, `file:///${computer}/be/bell.mp3`]
    // One sound has a school address beside its local path, the other nothing but the local path;
    // both must be found again.
    const actions = {
      builder: { dragAndDrop: { success: { sound: address('bell'), _localPath: bell } } },
      trigger: { success: [{ url: bell }] },
    }
    const components = [
      { id: 'star', type: 'shape', blob: { actions } },
      { id: 'group', type: 'group', blob: { components: ['star'] } },
      { id: 'game', type: 'learningActivity', blob: { learningActivityId: 'a', desktopLessonFolder: computer } },
    ]
    const card = { id: 'c', styles: { backgroundImage: `url(${behind})` }, _bgLocalPath: behind, components }
    return { id: 'l', cards: [card] }
  }
  const sent = formatLessonForUpload(on('old'))
  // The word "old" is searched for as well, because the activity's folder is a bare name without
  // "file:".
  expect(JSON.stringify(sent)).not.toMatch(/file:|old/)
  // Cutting four characters turns "bell.mp3" into "bell", the resource id that the file is named
  // after.
  const files = new Map(
    ['behind.png', 'bell.mp3'].map((name) => [name.slice(0, -4), { url: `file:///new/be/${name}`, thumbnail: '' }]),
  )
  // The activity's folder is no resource, so it comes from lessonContainerFolder and not from the
  // map.
  expect(restoreLesson({ ...sent, lessonContainerFolder: 'new' }, 'l', files)).toMatchObject(on('new'))
})
