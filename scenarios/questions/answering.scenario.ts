/*
 * Answers questions in the gallery's student view and checks that what was entered is still there
 * after leaving and returning. `ANSWERS` pairs a question's id with an `Answering` and the status
 * expected afterwards. An `Answering` gets the question and a `Hands`, so the same steps run by
 * touch and by keyboard. The first story walks that table on one page; the others open a single
 * question each, for drags, the grip, a marker's place and a drawing.
 */
import type { Locator, Page } from 'playwright-core'
import { expect, findBarriers, story, takePicture } from '../support/galleryHarness.ts'
import { Fingers, fingerDrag, pointOf, tap } from '../support/touch.ts'

const ALL = '?kit=LearnerQuestionView&question=all'
const SMALL_PHONE = { width: 360, height: 740 }

/** The two things that a student does, by finger or by keyboard. */
interface Hands {
  press(control: Locator): Promise<void>
  write(field: Locator, text: string): Promise<void>
}

/**
 * `insertText` goes to whatever has the focus, so the tap must come first. It fires an input event
 * but no key events, unlike `type` in `keys`.
 */
const fingers = (page: Page): Hands => ({
  press: (control) => tap(page, control),
  async write(field, text) {
    await tap(page, field)
    await page.keyboard.insertText(text)
  },
})

const keys = (page: Page): Hands => {
  const reach = async (control: Locator) => {
    await control.focus()
    // A script can focus an element with tabindex -1 although Tab never stops there, so having the
    // focus is not proof enough. Options of a list are exempt, because a list may move the focus
    // among them itself.
    const isReached = (element: HTMLElement) => element.matches(':focus:is(:not([tabindex="-1"]), [role="option"])')
    expect(await control.evaluate(isReached)).toBe(true)
  }
  return {
    async press(control) {
      await reach(control)
      await page.keyboard.press('Space')
    },
    async write(field, text) {
      await reach(field)
      await page.keyboard.type(text)
    },
  }
}

const button = (place: Locator, name: string | RegExp) => place.getByRole('button', { name })
const field = (place: Locator, name = 'Your Answer') => place.getByRole('textbox', { name })
/**
 * Looks only inside the pool, so the same text shown in a blank or on a marker does not match.
 */
const label = (place: Locator, name: string) => button(place.locator('.ov-label-pool'), name)
const questionOn = (page: Page, id: string) => page.locator(`[data-question="${id}"]`)
/**
 * Hands back a polling assertion: callers must await the matcher, which retries until the status
 * arrives.
 */
const statusOf = (question: Locator) => expect.poll(() => question.locator('output').textContent())

type Answering = (question: Locator, hands: Hands) => Promise<unknown>

/**
 * Presses run one after another. A name matches as a part of the accessible name and must fit one
 * control, since Playwright refuses to act on several.
 */
const choosing =
  (role: 'radio' | 'checkbox', ...names: string[]): Answering =>
  async (question, { press }) => {
    for (const name of names) await press(question.getByRole(role, { name }))
  }

const writing =
  (text: string): Answering =>
  (question, { write }) =>
    write(field(question), text)

/**
 * Builds three ways to fill the same numbered slots. With 'Blank' and cat, sat, mat, the text
 * 'cat' goes to "Blank 1", 'sat' to "Blank 2" and 'mat' to "Blank 3".
 */
const inSlots = (word: string, texts: string[]) => {
  const each =
    (fill: (question: Locator, hands: Hands, name: string, text: string) => Promise<void>): Answering =>
    async (question, hands) => {
      for (const [index, text] of texts.entries()) await fill(question, hands, `${word} ${index + 1}`, text)
    }
  return {
    typed: each((question, { write }, name, text) => write(field(question, name), text)),
    dropdown: each(async (question, { press }, name, text) => {
      // Options are sought on the whole page, not in the question. A list that is still closing
      // could therefore offer a second match to the next slot, which is why the last step waits
      // until it is gone.
      await press(button(question, name))
      await press(question.page().getByRole('option', { name: text }))
      await question.page().getByRole('listbox').waitFor({ state: 'detached' })
    }),
    dragged: each(async (question, { press }, name, text) => {
      // The label is picked up by the first press and put down by the second, so no drag is needed
      // and the keyboard can do it too.
      await press(label(question, text))
      await press(button(question, name))
    }),
  }
}

const blanks = inSlots('Blank', ['cat', 'sat', 'mat'])
const labels = inSlots('Marker', ['Sun', 'Hill'])

/**
 * Keys are the ids in `data-question`. Some answers are wrong or half right on purpose, so that
 * INCORRECT and PARTIALLY_CORRECT are seen as well as CORRECT.
 */
const ANSWERS: Record<string, [Answering, status: string]> = {
  choice: [choosing('radio', 'Whale'), 'CORRECT'],
  several: [choosing('checkbox', '2', '4'), 'CORRECT'],
  trueFalse: [choosing('radio', 'False'), 'INCORRECT'],
  scale: [choosing('radio', 'Somewhat'), 'ANSWERED'],
  matrix: [choosing('radio', 'Fern: Plant', 'Frog: Plant'), 'PARTIALLY_CORRECT'],
  short: [writing('rome'), 'CORRECT'],
  number: [writing('-2.50'), 'CORRECT'],
  math: [writing('x^{2}'), 'CORRECT'],
  essay: [writing('It gets cold.'), 'ANSWERED'],
  sort: [
    async (question, { press }) => {
      // Three names are enough for four options: once three places are right, the last option has
      // one place left.
      for (const [index, name] of ['Ant', 'Cat', 'Horse'].entries()) {
        const place = question.locator('.ov-answer').nth(index)
        // Read afresh on each turn, because earlier moves change the order. An option already in
        // place is skipped; otherwise it would be pressed twice, as the option and as its own
        // target.
        if ((await place.textContent())?.includes(name)) continue
        await press(button(question, name))
        await press(place)
      }
    },
    'CORRECT',
  ],
  match: [
    async (question, { press }) => {
      // France is first paired with Bern and that match is removed, so undoing is covered before
      // the final pairs Norway–Oslo and France–Paris.
      for (const name of ['France', 'Bern', 'Remove the match of France', 'Norway', 'Oslo', 'a. France', 'Paris'])
        await press(button(question, name))
    },
    'CORRECT',
  ],
  typedBlanks: [blanks.typed, 'CORRECT'],
  dropdownBlanks: [blanks.dropdown, 'CORRECT'],
  draggedBlanks: [blanks.dragged, 'CORRECT'],
  typedLabels: [labels.typed, 'CORRECT'],
  dropdownLabels: [labels.dropdown, 'CORRECT'],
  draggedLabels: [labels.dragged, 'CORRECT'],
}

story.for([
  ['touch', fingers],
  ['keyboard', keys],
] as const)('on a small phone each type is answered by %s, left and shown again', async ([way, handsOn], { open }) => {
  const page = await open(ALL, 'phone', way === 'touch')
  await page.setViewportSize(SMALL_PHONE)
  // The search for barriers would otherwise look at a page that is still loading.
  for (const id of Object.keys(ANSWERS)) await questionOn(page, id).locator('.question-response').waitFor()
  expect(await findBarriers(page)).toEqual([])
  const hands = handsOn(page)
  for (const [id, [answer, status]] of Object.entries(ANSWERS)) {
    const question = questionOn(page, id)
    // The tool for formulas may come and go with the focus.
    const shown = async () =>
      (await question.locator('.question-response').ariaSnapshot()).replace(/ *- button "Math Formula"\n/, '')
    const before = await shown()
    await answer(question, hands)
    // Waiting for the status first keeps the snapshot below from being taken before the answer has
    // been handled.
    await statusOf(question).toBe(status)
    const answered = await shown()
    // Without this, a view that shows nothing of the answer would pass the comparison after the
    // return.
    expect(answered, id).not.toBe(before)
    await hands.press(button(question, 'Leave and return'))
    // The warning of an essay comes with the next change.
    await expect.poll(shown, { message: id }).toBe(answered.replace(/: \d+ words remaining/, ''))
  }
  expect(await findBarriers(page)).toEqual([])
  expect(await page.evaluate(() => document.documentElement.scrollWidth)).toBe(SMALL_PHONE.width)
})

story('labels and sorted options are dragged, by finger and by mouse', async ({ open }) => {
  const phone = await open('?kit=LearnerQuestionView&question=draggedBlanks', 'phone', true)
  const text = questionOn(phone, 'draggedBlanks')
  // Lists the filled blanks in page order and leaves out empty ones, so ['sat'] alone does not
  // tell which blank holds it.
  const filled = () => expect.poll(() => text.locator('.ov-blank .ov-rich-text').allTextContents())
  await label(text, 'sat').waitFor()
  await fingerDrag(phone, label(text, 'sat').locator('.ov-grip'), button(text, 'Blank 1'))
  await filled().toEqual(['sat'])
  await fingerDrag(phone, label(text, 'cat').locator('.ov-grip'), button(text, 'Blank 2'))
  await filled().toEqual(['sat', 'cat'])
  // Dropping on a filled blank exchanges the two: sat, cat becomes cat, sat. Dropping on a label
  // in the pool, further down, empties the blank instead.
  await fingerDrag(phone, button(text, 'Blank 1').locator('.ov-grip'), button(text, 'Blank 2'))
  await filled().toEqual(['cat', 'sat'])
  await takePicture(phone, 'questions/blanks on a phone')
  await fingerDrag(phone, button(text, 'Blank 1').locator('.ov-grip'), label(text, 'mat'))
  await filled().toEqual(['sat'])

  const laptop = await open('?kit=LearnerQuestionView&question=sort')
  const options = questionOn(laptop, 'sort').locator('.ov-answer')
  const order = () => options.locator('.ov-option-text').allTextContents()
  await options.first().waitFor()
  // The starting order is read, not assumed. Dragging the second option onto the fourth swaps
  // them, giving a d c b; moving the others up would give a c d b.
  const [a, b, c, d] = await order()
  await options.nth(1).dragTo(options.nth(3))
  await expect.poll(order).toEqual([a, d, c, b])
})

story('a finger carries an answer by its grip, and scrolls just beside it', async ({ open }) => {
  const phone = await open('?kit=LearnerQuestionView&question=sort', 'phone', true)
  const grip = phone.locator('.ov-answer > .ov-grip').first()
  await grip.waitFor()
  // With the page's timers standing still, no finger rests long enough to pick the answer up elsewhere.
  await phone.clock.install()
  // The pause lies a minute ahead because the page's clock can only be moved forward.
  await phone.clock.pauseAt(Date.now() + 60_000)
  const { x, y, height } = (await grip.boundingBox())!
  const fingers = await Fingers.on(phone)
  // Six pixels right of the grip's left edge one drag picture must appear; six pixels left of it,
  // none.
  for (const [left, carried] of [
    [x + 6, 1],
    [x - 6, 0],
  ] as const) {
    const start = { x: left, y: y + height / 2 }
    await fingers.press(start)
    await fingers.slide(start, { ...start, y: start.y + 60 })
    expect(await phone.locator('.ov-touch-drag-picture').count()).toBe(carried)
    await fingers.cancel()
  }
})

story('a marker keeps its spot on a phone, and in Arabic', async ({ open }) => {
  for (const [query, screen] of [[''], ['&dir=rtl&lang=ar', 'phone']] as const) {
    const page = await open(`?kit=LearnerQuestionView&question=typedLabels${query}`, screen)
    const picture = page.getByRole('img', { name: 'Image to label' })
    // Before that, it has another size.
    await picture.evaluate((image: HTMLImageElement) => image.decode())
    const box = (await picture.boundingBox())!
    const { x, y } = await pointOf(page.locator('.ov-label-marker').first())
    // The spot is compared as a share of the picture, so it holds at any size: 20% from the left
    // and 25% from the top, also when the page runs from right to left. `closeTo` allows a
    // difference of less than 0.005.
    expect([(x - box.x) / box.width, (y - box.y) / box.height]).toEqual([expect.closeTo(0.2), expect.closeTo(0.25)])
  }
})

story('a drawing is there again, once, when the student returns', async ({ open }) => {
  const page = await open('?kit=LearnerQuestionView&question=creative', 'tablet', true)
  const question = questionOn(page, 'creative')
  // Before an answer exists the attribute may be missing; '{}' then gives an undefined count, and
  // the poll tries again instead of throwing.
  const drawn = async () => JSON.parse((await question.locator('output').getAttribute('data-answer')) ?? '{}')
  // The second stroke is added to the drawing that came back. Had the first been lost the count
  // would be 1, and had it been restored twice it would be 3.
  for (const strokes of [1, 2]) {
    await tap(page, question.getByRole('button', { name: 'Pen', exact: true }))
    const { x, y } = await pointOf(question.locator('.ov-card-sheet'))
    await fingerDrag(page, { x: x - 100, y: y + 40 * strokes }, { x: x + 100, y })
    await expect.poll(async () => (await drawn()).jsonAnswer?.components.length).toBe(strokes)
    await statusOf(question).toBe('ANSWERED')
    await tap(page, button(question, 'Leave and return'))
  }
})
