/*
 * Runs StudentCards on a fake clock against the real lesson stores, with a plain observable in
 * place of the session manager. Each test shows cards for a number of milliseconds and compares
 * the ids that were sent meanwhile.
 */
import { observable, runInAction } from 'mobx'
import { expect, onTestFinished, test, vi } from 'vitest'
import { LessonActiveCardStore, LessonEditStore, LessonSessionStore } from '#lesson/commands/lessonToolStores.ts'
import { findCardById } from '#lesson/model/findCardById.ts'
import type { Card } from '#lesson/model/Lesson.ts'
import { openLesson } from '#lesson/model/openLesson.ts'
import { box } from '#lesson/model/testing/sampleLesson.ts'
import { StudentCards } from './StudentCards.ts'

/** A board that shows card 1. The student cards of 3 and 4 are empty, or not to be sent. */
function startBoard() {
  // Set before StudentCards is created, so that its waiting runs on the fake clock.
  vi.useFakeTimers()
  const track = (id: string, more: object = {}) => ({ id, autoSend: true, components: [box(`box of ${id}`)], ...more })
  const tracks = [[track('s1')], [track('s2')], [track('s3', { components: [] })], [track('s4', { autoSend: false })]]
  const cards = tracks.map((own, index) => ({ id: `${index + 1}`, type: 'TEACHER' as const, tracks: own }))
  // The segment A comes first, so the ids 1 to 4 are not the cards' indexes.
  const lesson = openLesson({ id: 'lesson', cards: [{ id: 'A', type: 'SEGMENT' }, ...cards] })
  const manager = observable({ status: 'ready' as const, activityInProgress: false })
  const sent: string[] = []
  const show = (id: string, milliseconds = 3000) => {
    runInAction(() => LessonActiveCardStore.setCard(lesson, lesson.cards, findCardById(lesson, id)))
    vi.advanceTimersByTime(milliseconds)
    // Empties the list too, so each call returns only what was sent since the one before.
    return sent.splice(0)
  }
  LessonEditStore.setLesson(lesson)
  const studentCards = new StudentCards(manager, (card: Card) => sent.push(card.id))
  onTestFinished(() => {
    studentCards.destroy()
    vi.useRealTimers()
  })
  const ask = (isAsking: boolean) => runInAction(() => Object.assign(manager, { activityInProgress: isAsking }))
  return { studentCards, show, ask }
}

test('a student card goes to the class once its card has been shown for a while, and only once', () => {
  const { show } = startBoard()
  // Card 1 is left 1 ms short of the 3000 and sends nothing, yet it goes on its second showing.
  // Card 2 has been sent by then, so its return yields nothing.
  expect([show('1', 2999), show('2'), show('3'), show('4'), show('1'), show('2')]).toEqual([
    [],
    ['s2'],
    [],
    [],
    ['s1'],
    [],
  ])
})

test('after a poll the next one that the board shows goes again, unless the teacher sends something first', () => {
  const { studentCards, show, ask } = startBoard()
  const askOnACardOfItsOwn = () => {
    ask(true)
    // Card 3 has an empty student card, so nothing could go here anyway.
    expect(show('3')).toEqual([])
    ask(false)
  }
  expect([show('1'), show('2')]).toEqual([['s1'], ['s2']])
  askOnACardOfItsOwn()
  // The poll allows one repeat: s1 uses it up, and s2 stays out.
  expect([show('3'), show('1'), show('2')]).toEqual([[], ['s1'], []])
  askOnACardOfItsOwn()
  // Uses up the repeat that the second poll has allowed, so card 1 sends nothing this time.
  studentCards.leaveOut()
  expect(show('1')).toEqual([])
})

test('it goes neither while the teacher chooses who gets a card, nor on top of what she has sent', () => {
  const { studentCards, show } = startBoard()
  const choose = (isChoosing: boolean) => LessonSessionStore.setIsChoosingReceivers(isChoosing)
  show('1', 2000)
  choose(true)
  expect(show('1', 10_000)).toEqual([])
  choose(false)
  // The wait starts anew after the choice: the 2000 ms from before don't count, and 2999 + 1 are
  // needed.
  expect([show('1', 2999), show('1', 1)]).toEqual([[], ['s1']])
  show('2', 1000)
  choose(true)
  // Card 2 has never been sent, but leaving out covers the card that is on show, so its full wait
  // ends in nothing.
  studentCards.leaveOut()
  choose(false)
  expect(show('2')).toEqual([])
})
