/*
 * Writes one question of each type in the table through the page, saves it, and holds the stored
 * result against the rules for keys, points, validity and grading. The table says how a type is
 * filled in and what should be stored as correct; one loop does the rest, so a new type needs only
 * an entry. All questions go into the same shared bank and stay there, and the loop relies on the
 * newest being last. After the loop, details of the last two types are checked, and then that an
 * edit survives a reload without the save button.
 */
import type { Page } from 'playwright-core'
import type { Question } from '#assessment/model/Question.ts'
import { lang } from '#foundation/locale/lang.ts'
import { grade } from '#question-types/rules/grade.ts'
import { keyOptions } from '#question-types/rules/keyOptions.ts'
import { maxPoints } from '#question-types/rules/maxPoints.ts'
import { plainText } from '#question-types/rules/plainText.ts'
import { rowsOf } from '#question-types/rules/rows.ts'
import { sampleAnswer } from '#question-types/rules/sampleAnswer.ts'
import { validateQuestion } from '#question-types/rules/validateQuestion.ts'
import { root } from '#strings/root.ts'
import { listBankQuestions } from '#tenant-server/src/resources/itemBanks/records.ts'
import { demoBankIds } from '#tenant-server/src/resources/itemBanks/testBanks.ts'
import { bankOf } from '../support/bankPage.ts'
import { button } from '../support/builderPage.ts'
import { expect, findBarriers, scenario, takePicture } from '../support/harness.ts'

// Fills the shared object in place, before any scenario runs, so modules that have imported the
// same object see the texts too.
Object.assign(lang, root)

type Bank = ReturnType<typeof bankOf>

interface Written {
  /**
   * Starts with the new question already added and its question text written, and ends before it
   * is saved.
   */
  write: (bank: Bank, page: Page) => Promise<unknown>
  /** The texts of what is stored as correct. */
  key: string[]
  /**
   * Left out, it counts as 1. A 0 must be written down, as for the Likert scale, because a default
   * only replaces undefined.
   */
  points?: number
}

/**
 * The names are those by which a type is added in the page. The order matters at the end: the
 * image question and the one with blanks must stay the last two.
 */
const TYPES: Record<string, Written> = {
  'Multiple Choice': {
    key: ['Whale', 'Bat'],
    points: 3,
    async write(bank) {
      await button(bank.stage, 'Add Option').click()
      await writeAll(bank, { 'Option A': 'Shark', 'Option B': 'Whale', 'Option C': 'Bat' })
      for (const letter of 'BC') await button(bank.stage, `Option ${letter} is correct`).click()
      await bank.field('Score').fill('3')
      await bank.field('Score').blur()
    },
  },
  'True or False': { key: ['false'], write: (bank) => button(bank.stage, 'False').click() },
  'Short Answer': { key: ['x<y'], write: (bank) => bank.field('Answer 1').fill('x<y') },
  Essay: { key: [], write: (bank) => bank.field('Maximum Length (Words)').press('ArrowUp') },
  Number: {
    key: ['-2.5'],
    async write(bank) {
      await bank.field('Answer 1').fill('-2.5')
      await bank.field('Tolerance for Answer 1').fill('0.1')
    },
  },
  'Math Question': { key: ['2x'], write: (bank) => bank.write('Answer 1', '2x') },
  Sort: {
    key: ['Ant', 'Cat', 'Horse'],
    async write(bank) {
      await writeAll(bank, { 'Option 1': 'Cat', 'Option 2': 'Ant', 'Option 3': 'Stone', 'Option 4': 'Horse' })
      // Without Stone the list reads Cat, Ant, Horse. The two presses on the move buttons have to
      // bring it to Ant, Cat, Horse, which is the key.
      for (const name of ['Delete Option 3', 'Move Option 1', 'Move Option 2']) await button(bank.stage, name).click()
    },
  },
  'Likert Scale': { key: [], points: 0, write: (bank) => bank.pick('Answer Option Type', 'Quality') },
  'Creative Response': { key: [], write: chooseImage },
  'Choice Matrix': {
    key: ['Plant', 'Animal'],
    async write(bank) {
      await writeAll(bank, { 'Question A': 'Fern', 'Question B': 'Frog' })
      await bank.field('Response 1').fill('Animal')
      await bank.field('Response 2').fill('Plant')
      await match(bank, 'Fern: Plant', 'Frog: Animal')
    },
  },
  'Match List': {
    key: ['Paris', 'Oslo'],
    async write(bank, page) {
      await writeAll(bank, {
        'Question A': 'France',
        'Question B': 'Norway',
        'Response 1': 'Oslo',
        'Response 2': 'Paris',
      })
      // Only France has its match so far, so the attempt to go to another question must be met by
      // the message. The second match then completes the question.
      await match(bank, 'France: Paris')
      await bank.row('hexagon').click()
      await page.getByText('Choose the matching response for every question.').waitFor()
      await match(bank, 'Norway: Oslo')
    },
  },
  'Label an Image': {
    key: ['Cloud', 'Sea'],
    async write(bank, page) {
      await bank.pick('Answer Option Type', 'Drag & Drop')
      await chooseImage(bank, page)
      // Moves the marker by keyboard; where it ends up, at 48% and 40%, is checked after all types
      // are written.
      await button(bank.stage, 'Marker 1').press('Shift+ArrowUp')
      await writeAll(bank, { 'Marker 1, option 1': 'Cloud', 'Marker 2, option 1': 'Sea' })
    },
  },
  'Fill in the Blank': {
    key: ['Ice'],
    async write(bank, page) {
      await bank.write('Text with blanks', 'Ice is old')
      // Selects three letters from either end of "Ice is old": first "old", then "Ice". The end
      // comes first, so "Ice" still stands as plain text at the start when its turn comes.
      for (const [edge, toward] of [
        ['End', 'Left'],
        ['Home', 'Right'],
      ] as const) {
        await bank.text('Text with blanks').click()
        await page.keyboard.press(edge)
        for (let letter = 0; letter < 3; letter++) await page.keyboard.press(`Shift+Arrow${toward}`)
        // Waits for two frames, so the page has had time to take in the selection before the
        // button is pressed.
        await page.evaluate(() => new Promise((done) => requestAnimationFrame(() => requestAnimationFrame(done))))
        await button(bank.stage, 'Insert Cloze Answer').click()
        // Prompts are numbered as they were inserted and not by their place in the text: "old" is
        // 1 and "Ice" is 2.
        await bank.text(`Prompt ${edge === 'End' ? 1 : 2}, option 1`).waitFor()
      }
      // Removes the blank for "old", which leaves "Ice" as the only key. The poll sees to it that
      // the blank has left the text too before the question is saved.
      await button(bank.stage, 'Delete Prompt 1, option 1').click()
      await expect.poll(() => bank.text('Text with blanks').locator('input').count()).toBe(1)
    },
  },
}

async function writeAll(bank: Bank, texts: Record<string, string>): Promise<void> {
  for (const [name, words] of Object.entries(texts)) await bank.write(name, words)
}

async function match(bank: Bank, ...names: string[]): Promise<void> {
  for (const name of names) await bank.stage.getByRole('radio', { name }).check()
}

async function chooseImage(bank: Bank, page: Page): Promise<void> {
  await button(bank.stage, 'Choose image').click()
  const picker = bank.flyout('Choose image')
  for (const name of ['Science', 'The water cycle']) await picker.getByRole('option').getByText(name).click()
  await button(picker, 'Insert').click()
  // The width is 0, and so counts as not yet, until the picture has loaded.
  await page.waitForFunction(() => document.querySelector<HTMLImageElement>('main img')?.naturalWidth)
}

/**
 * Gathers the correct options row by row where a question has rows, and from the question itself
 * where it has none. The order of the rows is kept, so the match list gives Paris before Oslo,
 * although Oslo is the first response.
 */
function keyOf(question: Question): string[] {
  const parts = rowsOf(question).length > 0 ? rowsOf(question) : [question]
  return parts.flatMap((part) => keyOptions(question, part)).map(({ optionText }) => plainText(optionText))
}

scenario(
  'a teacher writes a question of every type, and sees each as a student will',
  async ({ visit, school }) => {
    const { shared } = demoBankIds(school.db)
    const page = await visit({ as: 'teacher', route: `edit-bank/${shared}`, screen: 'board' })
    const bank = bankOf(page)
    const preview = page.getByRole('complementary', { name: 'Student preview' })
    await button(bank.stage, 'Preview').click()
    await preview.getByText('No question chosen').waitFor()

    for (const [type, { write, key, points = 1 }] of Object.entries(TYPES)) {
      await bank.add(type)
      await bank.write('Question text', `About ${type}`)
      await write(bank, page)
      await bank.save()
      // The preview must show the question just saved. Its text names the type, so the one before
      // it can't pass for it.
      await preview.getByText(`About ${type}`).waitFor()
      await takePicture(page, `bank type ${type}`)
      if (['Match List', 'Label an Image', 'Fill in the Blank'].includes(type))
        expect(await findBarriers(page)).toEqual([])

      // The question just saved is taken to be the last of the bank.
      const stored = listBankQuestions(school.db, shared).at(-1)!
      // Compared as one list, so a failure shows the key, the points and any complaints side by
      // side under the name of the type.
      expect([keyOf(stored), maxPoints(stored), validateQuestion(stored)], type).toEqual([key, points, []])
      // Types without a key, such as the essay, have no sample that could be graded as correct.
      // For the others the sample must earn full points.
      if (key.length > 0) expect(grade(stored, sampleAnswer(stored)), type).toMatchObject({ status: 'CORRECT', points })
    }
    const [labels, blanks] = listBankQuestions(school.db, shared).slice(-2)
    expect(labels?.activities?.[0]?.metadata?.styles).toEqual({ left: '48%', top: '40%' })
    // One blank is left, at the start, followed by " is " where "old" used to stand behind it.
    expect(blanks?.metadata?.clozeText).toMatch(/^<p><input[^>]*>\sis\s<\/p>$/)

    await bank.choose('hexagon')
    await bank.write('Option A', 'seven')
    // Nothing is saved by hand here; going to another question has to be enough to keep the change
    // through the reload.
    await bank.choose('two right angles')
    await page.reload()
    await bank.choose('hexagon')
    expect(await bank.text('Option A').textContent()).toBe('seven')
  },
  360_000,
)
