/*
 * Prints pages of the program to PDF through the browser, reads the words back with pdf.js and
 * compares them with what belongs on paper. Most scenarios take the text from print, which joins
 * the sheets of printSheets, while the one about names reads the metadata of toPaper. Two others
 * stay in the page, switch it to print media and measure what is drawn there. A PDF holds whatever
 * stands on the page at that moment, so a wait for some heading, row or flag has to come before
 * the printing.
 */
import { getDocument } from 'pdfjs-dist/legacy/build/pdf.mjs'
import type { Page } from 'playwright-core'
import { isPollCard } from '#lesson/model/cardKinds.ts'
import { SAMPLES } from '#question-types/rules/sampleQuestions.ts'
import { readLesson } from '#tenant-server/src/resources/lessons/records.ts'
import { classPageOf } from '../support/classPage.ts'
import { storeQuiz } from '../support/delivery.ts'
import { driveOf } from '../support/drivePage.ts'
import { expect, scenario } from '../support/harness.ts'
import { entry } from '../support/walkThrough.ts'

/**
 * Each call prints the page anew, in the state that it has by then. Playwright hands over a Node
 * Buffer, which pdf.js does not accept as data, hence the Uint8Array around it.
 */
const toPaper = async (page: Page) => getDocument({ data: new Uint8Array(await page.pdf({ format: 'A4' })) }).promise

/** The words on each sheet that comes out of the printer: what reaches over its edge is lost. */
async function printSheets(page: Page): Promise<string[]> {
  const paper = await toPaper(page)
  // The sheets are read side by side, but Promise.all keeps their order. pdf.js counts pages from
  // 1, so index 0 asks for page 1.
  const sheets = Array.from({ length: paper.numPages }, async (_, at) => {
    const sheet = await paper.getPage(at + 1)
    const { items } = await sheet.getTextContent()
    // A view is left, bottom, right and top in points; the third number is the right edge, about
    // 595 for A4.
    const [, , width = 0] = sheet.view
    // The fifth number of the transform is where a piece of text begins. One that begins at 500
    // and is 120 wide ends at 620, past 595, and is dropped as a whole. Items without a text, such
    // as marks of structure, become empty too.
    const words = items.map((item) => ('str' in item && item.transform[4] + item.width <= width ? item.str : ''))
    // Dropped pieces leave several blanks in a row, and line ends vary, so every run of white
    // space becomes one blank. The patterns below rely on it.
    return words.join(' ').replace(/\s+/g, ' ')
  })
  return Promise.all(sheets)
}

/**
 * With no line break left in the text, a pattern such as /A.*B/ reaches across lines and sheets.
 */
const print = async (page: Page): Promise<string> => (await printSheets(page)).join(' ')

scenario('what is printed has its own name and that of its class', async ({ visit, school }) => {
  const { token } = school.db.one<{ token: string }>("SELECT token FROM delivery WHERE kind = 'LIVE'")!
  const { id } = school.db.one<{ id: string }>("SELECT id FROM assignment_tracker WHERE title LIKE '%kitchen'")!
  const page = await visit({ as: 'teacher', route: 'class' })
  // Prints at every call, so the title is the one that the document bears during that printing.
  const nameOfPaper = async () => (await (await toPaper(page)).getMetadata()).info
  await classPageOf(page).open('Maths 5B', 'Roster')
  expect(await nameOfPaper()).toMatchObject({ Title: 'Roster - Maths 5B' })
  // Asked after a printing, so the name for the paper must not stay behind as the title of the
  // window.
  expect(await page.title()).toBe('Orvanta - Classes')
  await page.goto(`${school.url}/orvanta/#!/resultsviewer/${token}`)
  await page.getByRole('heading', { name: 'Results: Nature and numbers - Maths 5B' }).waitFor()
  expect(await nameOfPaper()).toMatchObject({ Title: 'Results: Nature and numbers - Maths 5B' })
  await page.goto(`${school.url}/orvanta/#!/score-assignment/${id}/details`)
  // Going from one #! address to another changes only the fragment and loads no new document, so
  // the heading is what tells that the new view is there.
  await page.getByRole('heading', { name: 'Assignment details' }).waitFor()
  const details = 'Scoring - Fractions in the kitchen - Assignment details - Maths 5B'
  expect(await nameOfPaper()).toMatchObject({ Title: details })
})

scenario('a rubric is printed from its builder without the buttons around it', async ({ visit, school }) => {
  const { id } = school.db.one<{ id: string }>('SELECT id FROM rubric')!
  const page = await visit({ as: 'teacher', route: `edit-rubric/${id}` })
  await page.locator('.rubric-table').waitFor()
  const text = await print(page)
  expect(text).toContain('Explaining a calculation')
  expect(text).not.toMatch(/Save|Exit|Unlock/)
})

scenario('a folder and a bundle are printed without what is still to be typed or chosen', async ({ visit }) => {
  const page = await visit({ as: 'teacher', route: 'drive' })
  await driveOf(page).row('Fractions').waitFor()
  // The ^ allows nothing before the folder's name, so a menu or a button printed above it would
  // fail here.
  expect(await print(page)).toMatch(/^My Drive Fractions/)
  await driveOf(page).create('Content bundle')
  await page.locator('input[name=name]').fill('Revision')
  // The $ does the same for the end: after the name that was typed, no empty field or choice may
  // follow.
  expect(await print(page)).toMatch(/Name Revision$/)
})

scenario('a page of a notebook is printed without the tools for its text', async ({ visit, school }) => {
  const page = await visit({ as: 'student1', route: `edit-notebook/${entry(school, 'My maths notes').objectId}` })
  const tools = page.locator('.ov-html-editor__toolbar')
  await page.getByRole('tree').getByRole('treeitem').last().click()
  await tools.waitFor()
  // A PDF could not be asked whether an element is visible, so the live page takes on the print
  // styles instead.
  await page.emulateMedia({ media: 'print' })
  // The text itself must still show in print. Otherwise a page that is hidden as a whole would
  // pass as one without tools.
  await page.getByRole('textbox', { name: 'Text' }).waitFor()
  expect(await tools.isVisible()).toBe(false)
})

scenario("a class's page is printed to its end, and without the menus beside it", async ({ visit }) => {
  const page = await visit({ as: 'teacher', route: 'class' })
  const { open } = classPageOf(page)
  await open('Maths 5B', 'Class home')
  // The text near the page's end is awaited first, since a printing before it has loaded would
  // prove nothing about the length.
  const last = page.getByText('you bring the scissors and the coloured paper on Thursday')
  await last.waitFor()
  const text = await print(page)
  expect(text).toContain('you bring the scissors')
  expect(text).toContain('5 more comments')
  expect(text).not.toMatch(/Leaderboard|Add a comment|Type your message|Quick Poll|Open session/)

  await open('Maths 5B', 'Leaderboard')
  await page.getByRole('button', { name: /^Elias Sorensen/ }).click()
  await page.getByRole('heading', { name: 'Elias Sorensen' }).waitFor()
  // The order counts as well: the class list with Amara comes first, then the opened student and
  // the remark about him.
  expect(await print(page)).toMatch(/Amara Novak.*Elias Sorensen.*Too loud/)
})

scenario(
  'a lesson is printed without its polls, and each poll of one card on a sheet of its own',
  async ({ visit, school }) => {
    const lesson = entry(school, 'Halves and quarters').objectId
    const all = (await visit({ as: 'teacher', route: `printer/${lesson}` })).locator('.ov-printed-card')
    // count() does not wait, so the first card has to be there before the cards are counted.
    await all.first().waitFor()
    expect([await all.count(), await all.locator('.overview-bubble').count()]).toEqual([3, 0])

    // The first poll card of the lesson; its id behind the lesson's in the route prints that card
    // alone.
    const { id } = readLesson(school.db, lesson)!.cards.find(isPollCard)!
    const page = await visit({ as: 'teacher', route: `printer/${lesson}/${id}` })
    await page.locator('.ov-printed-card .overview-bubble').first().waitFor()
    // The cards may be on the page before they are complete, so printing waits until none is
    // marked as unfinished.
    await expect.poll(() => page.locator('[data-unfinished]').count()).toBe(0)
    // Compares the whole list, so a fourth or an empty sheet fails as much as a missing one.
    expect(await printSheets(page)).toEqual([
      expect.stringContaining('Which is one half?'),
      expect.stringContaining('What can you cut into quarters?'),
      expect.stringContaining('Shade one half'),
    ])
  },
)

scenario('the results of an assessment are printed with all its questions', async ({ visit, school }) => {
  const { token } = school.db.one<{ token: string }>("SELECT token FROM delivery WHERE kind = 'LIVE'")!
  const page = await visit({ as: 'teacher', route: `resultsviewer/${token}` })
  await page.getByRole('columnheader', { name: '15' }).waitFor()
  const text = await print(page)
  // The numbers must stand next to each other. If the last columns ran over the sheet's edge,
  // printSheets would have dropped them.
  expect(text).toMatch(/\b13 14 15\b/)
  expect(text).not.toContain('Export')

  await page.getByRole('button', { name: 'Show names' }).click()
  await page.getByRole('button', { name: 'Chloe Tanaka Finished' }).click()
  await page.getByRole('complementary', { name: 'Chloe Tanaka' }).waitFor()
  const sheet = await print(page)
  expect(sheet).toMatch(/Chloe Tanaka.*Question 15/)
  // With one student opened, only her answers go to paper, so the name of another must be gone.
  expect(sheet).not.toContain('Ben Castillo')
})

scenario(
  'poems in large letters are printed with all their lines, wherever a sheet ends',
  async ({ visit, school }) => {
    // Five poems of 300 lines each, every line unique: "Verse 1 of 0" is not part of "Verse 11 of
    // 0", so a search cannot mistake one for the other.
    const poems = Array.from({ length: 5 }, (_, poem) =>
      Array.from({ length: 300 }, (_, at) => `Verse ${at + 1} of ${poem}`),
    )
    const questions = poems.map((lines, above) => {
      // Poem 0 has no small line above it and poem 4 has four, which moves the large lines against
      // the sheet's end by a different amount in each.
      const instructions = `<p>${'x<br>'.repeat(above)}</p><p style="font-size: 36px">${lines.join('<br>')}</p>`
      return { ...SAMPLES.choice, id: `poem${above}`, instructions }
    })
    const { assessmentId } = storeQuiz(school, 'Poems', questions)
    const page = await visit({ as: 'teacher', route: `assessment-print/${assessmentId}/QUESTIONS_ONLY/false/` })
    await page.waitForFunction('window._printRenderReady === true')
    const [first = '', ...others] = await printSheets(page)
    expect(first).toMatch(/^Poems.*Verse 1 of 0/)
    const printed = [first, ...others].join(' ')
    // Collects the lines that are on no sheet, so a failure names them.
    expect(poems.flat().filter((line) => !printed.includes(line))).toEqual([])
  },
)

scenario('a formula is printed as it is shown', async ({ visit, school }) => {
  const instructions = '<p>Take <span class="mathquill-embedded-latex">\\frac{1}{2}\\sqrt{3}</span> of it.</p>'
  const { assessmentId } = storeQuiz(school, 'Roots', [{ ...SAMPLES.choice, instructions }])
  const page = await visit({ as: 'teacher', route: `assessment-print/${assessmentId}/QUESTIONS_ONLY/false/` })
  await page.waitForFunction('window._printRenderReady === true')
  // Tops are measured from the formula's own top and rounded to whole pixels, so a formula that
  // moves as a whole in print still counts as the same.
  const pieces = () =>
    page.locator('.katex-html').evaluate((formula) => {
      const { top } = formula.getBoundingClientRect()
      return [...formula.querySelectorAll('*')].map((piece) => {
        const box = piece.getBoundingClientRect()
        return [Math.round(box.top - top), Math.round(box.height)]
      })
    })
  const shown = await pieces()
  await page.emulateMedia({ media: 'print' })
  expect(await pieces()).toEqual(shown)
})
