/*
 * Plays one lesson through two presentations and compares the card with what it held before.
 * Changes sent with `played` true are undone when the presentation ends, and those sent with false
 * remain. The first presentation ends by presenting nothing, the second by stopping the session
 * and closing the page's bus.
 */
import { expect, test } from 'vitest'
import { findCardById } from '#lesson/model/findCardById.ts'
import { box } from '#lesson/model/testing/sampleLesson.ts'
import { startClass } from '../../bus/testBus.ts'
import { loadLesson, openEditor, startWithLesson } from './testLessons.ts'

test('what a class has played with lasts as long as its session presents the lesson, and what was edited stays', async () => {
  const { server } = await startWithLesson()
  const { teacher, session } = await startClass(server)
  const { classId } = server.db.one<{ classId: string }>('SELECT class_id AS classId FROM class_session')!
  const prepare = () => teacher('POST /classroom/session/prepareLesson', { id: 'lesson', classId })
  const present = (lessonId?: string) => teacher('POST /classroom/session/present', { lessonId })
  const onCard = async () => findCardById(await loadLesson(teacher), 'a1')!.components
  // Read before any change, so these are the values that must come back.
  const [one, two, ink] = await onCard()
  const move = (left: number) => [{ property: 'left', value: left }]

  await prepare()
  const page = await openEditor(server, teacher)
  await present('lesson')
  await page.send('componentStylesUpdate', { id: 'one', styles: move(700) }, { played: true })
  await page.send(
    'componentUpdate',
    { id: 'one', blob: [{ property: 'content', value: '<p>Typed</p>' }] },
    { played: false },
  )
  // By now left is 700, yet what returns later is the value from before the first move.
  await page.send('componentStylesUpdate', { id: 'one', styles: move(710) }, { played: true })
  await page.send('componentRemove', { id: 'two' }, { played: true })
  await page.send('componentCreate', { cardId: 'a1', component: box('clone') }, { played: true })
  await page.send('componentCreate', { cardId: 'a1', component: box('new') }, { played: false })
  // Played too, but on a component that was added to stay: its left of 5 outlasts the
  // presentation.
  await page.send('componentStylesUpdate', { id: 'new', styles: move(5) }, { played: true })
  const solved = await onCard()
  expect(solved.map(({ id, styles }) => [id, styles.left])).toEqual([
    ['one', 710],
    ['ink', undefined],
    ['clone', 100],
    ['new', 5],
  ])

  // Preparing and presenting the same lesson again, even at once, must not reset it.
  await Promise.all([prepare(), present('lesson')])
  expect(await onCard()).toEqual(solved)
  await present()
  const typed = { ...one, blob: { ...one!.blob, content: '<p>Typed</p>' } }
  // The removed component returns to its old place between the other two, and the played clone is
  // gone.
  const unsolved = [typed, two, ink, { ...box('new'), styles: { ...box('new').styles, left: 5 } }]
  expect(await onCard()).toEqual(unsolved)

  await present('lesson')
  await page.send('componentStylesUpdate', { id: 'one', styles: move(700) }, { played: true })
  await teacher('POST /session/stop', { sessionToken: session })
  expect((await onCard())[0]?.styles.left).toBe(700)
  page.bus.close()
  // The stop alone left 700 in place; the reset follows some time after the connection closes,
  // hence the poll.
  await expect.poll(onCard).toEqual(unsolved)
})
