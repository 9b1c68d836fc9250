/*
 * Writes an assessment with one question for each entry of WRITINGS and later checks that the
 * questions still show the same. `writeEveryType` keeps a text of each card, made by `fieldsOf`,
 * and `expectEveryType` opens the questions in the same order and compares. An entry's index
 * therefore stands for its question's number less one in both. The steps act on whichever question
 * is open, so each change of question has to be waited for.
 */
import type { Locator, Page } from 'playwright-core'
import { expect } from 'vitest'
import { openQuestion, questionText, summaryOf } from './assessmentPage.ts'
import { button } from './builderPage.ts'

/** Gives the open question, which is empty, the picture to label. */
type AttachImage = (question: Locator) => Promise<void>

/**
 * Fills in what is special to one type. The type has been chosen and the question's text written
 * by then, and the card is left open for its snapshot.
 */
type Writing = (question: Locator, attachImage: AttachImage) => Promise<void>

/** A black picture, 320 px wide. */
export const dropPicture: AttachImage = async (question) => {
  // A DataTransfer exists only inside the page, so it is made there, and the event gets it by its
  // handle.
  const dataTransfer = await question.page().evaluateHandle(async () => {
    const canvas = new OffscreenCanvas(320, 200)
    canvas.getContext('2d')!.fillRect(0, 0, 320, 200)
    const transfer = new DataTransfer()
    transfer.items.add(new File([await canvas.convertToBlob()], 'night.png', { type: 'image/png' }))
    return transfer
  })
  await question.getByText('or drag and drop here').dispatchEvent('drop', { dataTransfer })
}

/** Selects words of the open question's text, and waits until the editor has noticed. */
export async function selectWords(page: Page, words: string): Promise<void> {
  await questionText(page).evaluate(async (text: HTMLElement, wanted) => {
    text.focus()
    // The editor puts its selection in order shortly after it has got the focus.
    await new Promise((done) => setTimeout(done, 25))
    // Looks only at the direct children of the first paragraph. An element's `nodeValue` is null,
    // so words inside bold text, or words that run across two nodes, aren't found and the step
    // fails.
    const node = [...text.querySelector('p')!.childNodes].find((each) => each.nodeValue?.includes(wanted))!
    const start = node.nodeValue!.indexOf(wanted)
    // For "cat" in "The cat sat on the mat" the selection goes from 4 to 7.
    getSelection()!.setBaseAndExtent(node, start, node, start + wanted.length)
    // The first callback still runs before the next painting, the second one after it, so the
    // editor has had a whole frame to take in the selection.
    await new Promise((done) => requestAnimationFrame(() => requestAnimationFrame(done)))
  }, words)
}

export async function chooseType(page: Page, name: string): Promise<void> {
  const picker = openQuestion(page).getByRole('button', { name: /Question type/ })
  await pick(picker, name)
  // The picker shows the new name when the change has arrived; filling in earlier could meet the
  // fields of the former type.
  await picker.filter({ hasText: name }).waitFor()
}

/**
 * Options are looked for in the whole page, because the open list needn't lie inside the question.
 * It has to be gone at the end, or the next pick could find two lists.
 */
async function pick(list: Locator, name: string | RegExp): Promise<void> {
  await list.click()
  await list.page().getByRole('option', { name }).click()
  await list.page().getByRole('listbox').waitFor({ state: 'detached' })
}

/**
 * Names are matched exactly, since "Option B" is also part of "Feedback for Option B". The fields
 * are filled in the order in which they are written down.
 */
async function fill(question: Locator, texts: Record<string, string>): Promise<void> {
  for (const [name, text] of Object.entries(texts))
    await question.getByRole('textbox', { name, exact: true }).fill(text)
}

/**
 * Unlike a click, `check` leaves alone what is on already, so the result doesn't depend on the
 * default.
 */
const check = (question: Locator, role: 'checkbox' | 'radio' | 'switch', name: string) =>
  question.getByRole(role, { name }).check()
const answerKind = (question: Locator) => question.getByRole('button', { name: /Answer Option Type/ })

/** By the type's name in the picker. The second Math question becomes a Number question. */
const WRITINGS: [type: string, text: string, Writing][] = [
  [
    'Multiple Choice',
    'Which are even?',
    async (question) => {
      // A new file begins with fewer options than a new assessment at the school.
      while (await button(question, 'Delete Option C').count()) await button(question, 'Delete Option C').click()
      // No option C is left at this point, so the new one takes that letter and the texts below
      // find their fields.
      await button(question, 'Add Option').click()
      await check(question, 'switch', 'Add Feedback')
      await fill(question, { 'Option A': '2', 'Option B': '3', 'Option C': '4', 'Feedback for Option B': 'Odd.' })
      for (const letter of 'AC') await check(question, 'checkbox', `Option ${letter} is correct`)
    },
  ],
  [
    'Short Answer',
    'Who researches?',
    async (question) => {
      await check(question, 'switch', 'Case Sensitive Answers')
      await button(question, 'Add Option').click()
      await fill(question, { 'Answer 1': 'R&D', 'Answer 2': '<lab>', 'Score for Answer 1': '3' })
      await question.page().keyboard.press('Tab')
    },
  ],
  ['Math Question', 'Square x.', (question) => fill(question, { 'Answer 1': 'x^2' })],
  [
    'Math Question',
    'Half of -5?',
    async (question) => {
      await fill(question, { 'Answer 1': 'x = -2.5' })
      // A click and not `check`, which fails if the switch isn't on directly afterwards: here a
      // dialog asks first.
      await question.getByRole('switch', { name: 'Number Tolerance' }).click()
      await button(question.page().getByRole('alertdialog'), 'Yes').click()
      await fill(question, { 'Tolerance for Answer 1': '0.1' })
      // Becoming a number question has reduced "x = -2.5" to its number.
      expect(await question.getByRole('textbox', { name: 'Answer 1', exact: true }).inputValue()).toBe('-2.5')
    },
  ],
  [
    'True or False',
    'Does ice float?',
    async (question) => {
      await pick(answerKind(question), "Yes/No/Don't Know")
      await button(question, 'Yes').click()
    },
  ],
  ['Essay', 'Why do leaves fall?', (question) => check(question, 'switch', 'Maximum Word Length')],
  ['Creative Response', 'Draw a leaf.', async () => {}],
  [
    'Match List',
    'Find the capitals.',
    async (question) => {
      await button(question, 'Add Response').click()
      await fill(question, { 'Response 1': 'Oslo', 'Response 2': 'Bern', 'Response 3': 'Paris' })
      await fill(question, { 'Row a': 'Norway', 'Row b': 'France' })
      await pick(question.getByRole('button', { name: /Match for Row b/ }), /Paris/)
      // Nothing here has touched this switch, so it has to be on by default.
      expect(await question.getByRole('switch', { name: 'Randomize Responses' }).isChecked()).toBe(true)
    },
  ],
  ['Likert Scale', 'How often do you read?', (question) => pick(answerKind(question), 'Frequency')],
  [
    'Label an Image',
    'Name the parts.',
    async (question, attachImage) => {
      await attachImage(question)
      await fill(question, { 'Option 1': 'Sky' })
      await pick(answerKind(question), 'Drag & Drop')
      await button(question, 'Add Marker').click()
      // "Option 1" now belongs to the marker just added, so "Sea" doesn't replace "Sky".
      await fill(question, { 'Option 1': 'Sea' })
      await button(question, 'Marker 2').press('Shift+ArrowDown')
    },
  ],
  [
    'Sort',
    'From small to large',
    async (question) => {
      await button(question, 'Delete Option 4').click()
      await fill(question, { 'Option 1': 'Cat', 'Option 2': 'Ant', 'Option 3': 'Whale' })
      // Moves Cat below Ant, which gives the right order: Ant, Cat, Whale.
      await button(question, 'Move Option 1').press('ArrowDown')
    },
  ],
  [
    'Fill in the Blank',
    'The cat sat on the mat',
    async (question) => {
      await selectWords(question.page(), 'cat')
      await button(question, 'Create Blank').click()
      await pick(answerKind(question), 'Dropdown')
      await button(question, 'Add Option').click()
      await fill(question, { 'Option 2': 'cow' })
      // The blanked word "cat" is the first option, and "cow" is the wrong one added to it.
      await check(question, 'checkbox', 'Option 1 is correct')
    },
  ],
  [
    'Choice Matrix',
    'Animal or plant?',
    async (question) => {
      await fill(question, { 'Column 1': 'Animal', 'Column 2': 'Plant', 'Row 1': 'Fern', 'Row 2': 'Frog' })
      // A radio's name is made of its row's and column's texts, so these have to be filled in
      // first.
      for (const name of ['Fern: Plant', 'Frog: Animal']) await check(question, 'radio', name)
    },
  ],
]

/** Writes a question of every type into a new assessment. Gives what each showed when it was left. */
export async function writeEveryType(page: Page, attachImage: AttachImage): Promise<string[]> {
  const question = openQuestion(page)
  const shown: string[] = []
  for (const [index, [type, text, write]] of WRITINGS.entries()) {
    // A new assessment already has an open first question, of the type with which the list begins,
    // so index 0 neither adds one nor chooses a type.
    if (index > 0) {
      await button(summaryOf(page), 'Question').click()
      // Without this wait the type of the question before could be changed instead.
      await untilOpen(page, index)
      await chooseType(page, type)
    }
    await questionText(page).fill(text)
    await write(question, attachImage)
    shown.push(await fieldsOf(question))
  }
  return shown
}

/**
 * Takes what `writeEveryType` gave, unchanged and in its order. The comparison is repeated for a
 * while, because a card's number can be there before its fields are.
 */
export async function expectEveryType(page: Page, shown: string[]): Promise<void> {
  for (const [index, fields] of shown.entries()) {
    if (index > 0) await button(page, `Edit question ${index + 1}`).click()
    await untilOpen(page, index)
    await expect.poll(() => fieldsOf(openQuestion(page))).toBe(fields)
  }
}

/**
 * The number is matched from end to end, or question 1 would also be found in 10 to 13.
 */
const untilOpen = (page: Page, index: number) =>
  openQuestion(page)
    .locator('.ovab-question-content__question-number', { hasText: new RegExp(`^${index + 1}$`) })
    .waitFor()

/** Every text, mark, setting and spot; of a picture's markers, those of the first. */
async function fieldsOf(question: Locator): Promise<string> {
  const first = button(question, 'Marker 1')
  // After writing, the second marker is the open one, but not necessarily after reopening, so both
  // snapshots go back to the first.
  if (await first.count()) await first.press('Enter')
  return question.evaluate((card) =>
    [...card.querySelectorAll<HTMLInputElement>('input, .ProseMirror, .ov-choice__field, .correct, li[style], img')]
      .map((each) => {
        // The texts of a scale's preset are greyed until it has been saved.
        const greyed = each.querySelector('[data-placeholder]')?.getAttribute('data-placeholder')
        // What is missing becomes an empty part, as `join` does with null and undefined: a ticked
        // box without a style gives "on,true,,INPUT".
        return [each.value || each.textContent || greyed, each.checked, each.getAttribute('style'), each.tagName].join()
      })
      .join('\n')
      .replaceAll('\u00a0', ' '),
  )
}
