/*
 * Offers `begin` and `answer` on the window for a caller who times them. `begin` mounts a new card
 * and lets its animations end, so it goes before each series of answers. Both go through `draw`,
 * which puts the activity in the shared store and renders in one go.
 */
import '#ui-kit/styles/index.css'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { lang } from '#foundation/locale/lang.ts'
import { LessonSessionStore } from '#lesson/commands/lessonToolStores.ts'
import { createPollCard } from '#lesson/model/createCards.ts'
import { openCard } from '#lesson/model/storedForm.ts'
import { PollingCard } from '#presenter/polls/card/PollingCard.tsx'
import { POLL_KINDS } from '#presenter/polls/service/pollKinds.ts'
import { root as texts } from '#strings/root.ts'

/** A polling card whose word seed has `?words=` different words of 30 students. `answer` has one more drawn. */

const STUDENTS = 30

Object.assign(lang, texts)
const words = Number(new URLSearchParams(location.search).get('words'))
const root = createRoot(document.getElementById('stage')!)
const model = openCard(createPollCard(1, {}, 'poll'))
const poll = { id: 'poll', status: 'STARTED', activityType: { id: POLL_KINDS['word-seed'].typeId }, startTime: 0 }
const responses = Array.from({ length: words }, (_, index) => respond(index))
let session = 0

/**
 * Index 31 gives `Word 31` from `Student 1`: words and ids stay different while the students
 * repeat.
 */
function respond(index: number) {
  const from = `Student ${index % STUDENTS}`
  return { id: `answer${index}`, from, userName: from, answer: `Word ${index}`, responseTime: index }
}

function draw(count: number): void {
  // `count` is the total beyond the first words, not an increase: with 100 words, `draw(2)` adds
  // indexes 100 and 101 whatever was drawn before.
  const activity = {
    ...poll,
    responses: [...responses, ...Array.from({ length: count }, (_, more) => respond(words + more))],
  }
  // Without `flushSync` React could render later, and `nextFrame` might wait for a frame without
  // the change.
  flushSync(() => {
    LessonSessionStore.setSessionActivity(activity)
    root.render(<PollingCard key={session} model={model} onComponentEvent={() => {}} />)
  })
}

const nextFrame = () => new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)))

Object.assign(window, {
  async begin() {
    // A new key makes React mount a new card instead of updating the old one.
    session += 1
    draw(0)
    await nextFrame()
    await Promise.all(document.getAnimations().map(({ finished }) => finished))
  },
  async answer(count: number) {
    draw(count)
    await nextFrame()
    return document.querySelectorAll('.bubble').length
  },
})
