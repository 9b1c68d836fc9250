/*
 * Fills in the builder's forms as a teacher and plays the result far enough to see that what was
 * typed reached the game. A scenario opens a blank activity with startGame, types its rows, and
 * then either expects a refusal or goes through saveAndReload, which ends in a running preview.
 * Scores and tiles belong to that preview, so the steps that read or carry them come after it. A
 * few steps go round the form: they store an activity directly, or open the test player by its own
 * route.
 */
import type { Page } from 'playwright-core'
import sharp from 'sharp'
import { addFileEntry } from '#tenant-server/src/resources/drive/core/addFileEntry.ts'
import { actorFor } from '#tenant-server/src/resources/drive/testDrive.ts'
import { cellOf, chooseGame, fillRows, textsOfTable } from '../support/activityBuilder.ts'
import { button } from '../support/builderPage.ts'
import { freePlace, mouseOn } from '../support/gameHands.ts'
import { untilPage, untilScore } from '../support/gameSolvers.ts'
import { answerPrompt, gameOn, openPlayer, storeActivity } from '../support/games.ts'
import { expect, findBarriers, scenario, takePicture } from '../support/harness.ts'
import { pointOf } from '../support/touch.ts'

/**
 * One string is one row, and a bar separates its cells. 'Leap day||02/30/2020' gives three cells,
 * the middle one empty.
 */
const rows = (...lines: string[]) => lines.map((line) => line.split('|'))

async function startGame(page: Page, title: string): Promise<void> {
  await page.emulateMedia({ reducedMotion: 'reduce' })
  await page.goto(new URL('/orvanta/#!/edit-activity/directory', page.url()).href)
  // When only the part after # changes, goto loads no new document. This heading is the sign that
  // the blank form has replaced the activity before it.
  await page.getByRole('heading', { name: 'Untitled Activity' }).waitFor()
  await chooseGame(page, title)
}

async function preview(page: Page): Promise<void> {
  await button(page, 'Preview').click()
  await answerPrompt(page, 'Play')
}

/** What was typed is there again, and the game is on. */
async function saveAndReload(page: Page): Promise<void> {
  // Read before saving, because the reload throws away the page that holds it. The comparison
  // further down then proves that the rows survived.
  const typed = await textsOfTable(page)
  await button(page, 'Save').click()
  // A saved activity has its id of 32 characters in the address. A reload while the address still
  // ends in "directory" would open a blank form.
  await page.waitForURL(/#!\/edit-activity\/\w{32}$/)
  await page.reload()
  await expect.poll(() => textsOfTable(page)).toEqual(typed)
  await preview(page)
}

/** Preview is refused with that sentence, and the table keeps what was typed. */
async function expectRefusal(page: Page, sentence: string): Promise<void> {
  const typed = await textsOfTable(page)
  await button(page, 'Preview').click()
  await page.getByRole('alert').getByText(sentence).waitFor()
  // The barriers are looked for while the alert is showing, so the refused form is examined too.
  expect([await textsOfTable(page), await findBarriers(page)]).toEqual([typed, []])
}

/**
 * The last entry lists texts that the running preview must show. A crossword clue is looked for
 * from the dot that ends its number, so the number itself isn't fixed here. Memory lists none,
 * which leaves the score as its one check.
 */
const TABLES: [title: string, columns: string[], table: string[][], shown: string[]][] = [
  ['Matching', ['Item', 'Match'], rows('cow|calf', 'hen|chick'), ['cow', 'calf', 'hen', 'chick']],
  ['Sequencing', ['Item'], rows('egg', 'larva'), ['egg', 'larva', '2.']],
  ['Categorize', ['Category', 'Item'], rows('Even|20', 'Odd|31', 'Even|40'), ['Even', 'Odd', '20', '31', '40']],
  ['Crossword', ['Clue', 'Word'], rows('It purrs|cat', 'A drink|tea'), ['. It purrs', '. A drink']],
  ['Word search', ['Word'], rows('ice cream', 'cake'), ['ice cream', 'cake']],
  ['Memory', ['Item'], rows('sun', 'moon'), []],
]

scenario('a teacher fills the plain tables, and finds each in its game after a reload', async ({ visit }) => {
  const page = await visit({ as: 'teacher' })
  for (const [title, columns, table, shown] of TABLES) {
    await startGame(page, title)
    await fillRows(page, columns, table)
    await saveAndReload(page)
    // The total is the number of rows, so a lost or doubled row shows up here: Categorize has
    // three rows and must start at 0 of 3.
    await untilScore(page, 0, table.length, 0)
    for (const text of shown) await gameOn(page).getByText(text).first().waitFor()
    await button(page, 'Exit Preview').click()
  }
})

scenario("a date that doesn't exist and two sections of one title are named, and then played", async ({ visit }) => {
  const page = await visit({ as: 'teacher' })
  await startGame(page, 'Timeline')
  await button(page, 'Dates').click()
  // February 2020 had 29 days, so 02/30 is well formed and still no date. The label stays empty in
  // both rows, and the refusal isn't about that.
  await fillRows(page, ['Item', 'Label', 'Date'], rows('Leap day||02/30/2020', 'New Year||01/01/2020'))
  await expectRefusal(page, 'Row 1: enter a real date')
  await takePicture(page, 'games/timeline form')
  await cellOf(page, 'Date', 1).fill('02/29/2020')
  await saveAndReload(page)
  // With no label typed, the place goes by its date, written out.
  await mouseOn(page).carry('Leap day', 'February 29, 2020')
  await untilScore(page, 1, 2, 0)
  await button(page, 'Exit Preview').click()

  await startGame(page, 'Venn diagram')
  await fillRows(page, ['Title of the right circle', 'Item in the right circle'], rows('Flies|bee'))
  await fillRows(page, ['Title of the left circle', 'Item in the left circle'], rows('Flies|cod'))
  // This row gets an item and no title. The eel still belongs to the left circle, as the move to
  // 'Swims' shows, and it makes the total 3 together with bee and cod.
  await cellOf(page, 'Item in the left circle', 2).fill('eel')
  // The right circle was filled first, yet it is the one that is named and marked as invalid.
  // Renaming the left one ends the clash just as well.
  await expectRefusal(page, 'Right circle: Row 1: choose a title that no other section has.')
  expect(await cellOf(page, 'Title of the right circle', 1).getAttribute('aria-invalid')).toBe('true')
  await takePicture(page, 'games/Venn form')
  await cellOf(page, 'Title of the left circle', 1).fill('Swims')
  await saveAndReload(page)
  await mouseOn(page).carry('eel', 'Swims')
  await untilScore(page, 1, 3, 0)

  // storeActivity goes past the form's checks, so rows without dates reach the player, which has
  // to notice by itself.
  await openPlayer(page, await storeActivity(page, 'TIMELINE', rows('Leap day', 'New Year')))
  await page.getByRole('heading', { name: "This activity isn't finished" }).waitFor()
})

scenario('dots are set on a picture, moved, and follow their rows', async ({ visit, school }) => {
  const png = await sharp({ create: { width: 400, height: 200, channels: 3, background: 'skyblue' } })
    .png()
    .toBuffer()
  addFileEntry(actorFor(school.db, 'teacher'), school.files.add(png, { type: 'image/png', name: 'Sky.png' }))
  const page = await visit({ as: 'teacher' })
  await startGame(page, 'Labeled diagram')
  await button(page, 'Choose a picture').click()
  await page.locator('.drive-browser-panel').getByText('Sky.png').click()
  await button(page.locator('.drive-browser-panel'), 'Select').click()
  await page.locator('.drive-browser-panel').waitFor({ state: 'detached' })
  // Dot 1 goes away with its row later, so the dots at 40 and 300 become numbers 1 and 2.
  for (const [index, x] of [200, 40, 300].entries()) {
    await button(page, `Set dot ${index + 1}`).click({ position: { x, y: 50 } })
  }
  await fillRows(page, ['Label'], rows('', 'west', 'east', 'south'))
  await expectRefusal(page, 'Row 4: press on the picture to set its dot.')
  await takePicture(page, 'games/diagram form')
  await button(page, 'Options for row 1').click()
  await page.getByRole('menuitem', { name: 'Delete row' }).click()
  // South was row 4 and is row 3 after the deletion. Its dot is set and moved by keys alone.
  await button(page, 'Set dot 3').press('Enter')
  for (let step = 0; step < 5; step++) await button(page, 'Dot 3').press('Shift+ArrowDown')
  // Hovering may scroll the picture, so the dot's position is read after it.
  await button(page, 'Dot 2').hover()
  const east = await pointOf(button(page, 'Dot 2'))
  await page.mouse.down()
  // From 300 to 360 on a picture 400 wide, which is the 90 percent expected below.
  await page.mouse.move(east.x + 60, east.y, { steps: 2 })
  await page.mouse.up()

  await saveAndReload(page)
  const picture = (await gameOn(page).getByRole('img', { name: 'The picture to be labeled' }).boundingBox())!
  const shares = []
  for (const number of [1, 2, 3]) {
    const { x, y } = await pointOf(freePlace(page, `Point ${number}`))
    // Percentages are rounded to the nearest five, which absorbs a pixel or two: 0.887 * 20 is
    // 17.74, rounds to 18 and gives 90. Shares are compared because the game may show the picture
    // at another size than the form.
    shares.push(
      [(x - picture.x) / picture.width, (y - picture.y) / picture.height].map((share) => Math.round(share * 20) * 5),
    )
  }
  expect(shares).toEqual([
    [10, 25],
    [90, 25],
    [50, 75],
  ])
  await mouseOn(page).carry('east', 'Point 2')
  await untilScore(page, 1, 3, 0)
})

scenario('gaps are pressed and follow their words, and the test page plays its sentences', async ({ visit }) => {
  const page = await visit({ as: 'teacher', screen: 'phone' })
  const id = await storeActivity(page, 'MISSING_WORDS', rows('Bees make honey.'))
  await page.goto(new URL(`/orvanta/#!/edit-activity/${id}`, page.url()).href)
  await cellOf(page, 'Sentence', 1).waitFor()
  await expectRefusal(page, 'Row 1: press a word to make it a gap.')
  await button(page, 'honey.').click()
  // The new first word moves "honey." from third to fourth. A gap that was kept by its position
  // would now sit on "make".
  await cellOf(page, 'Sentence', 1).fill('Busy bees make honey.')
  await takePicture(page, 'games/missing words form')
  await preview(page)
  await untilPage(page, 1)
  // The tile has lost the full stop that was on the pressed word.
  await mouseOn(page).carry('honey', 'Gap 1')
  await gameOn(page).getByRole('dialog', { name: 'Well done!' }).waitFor()

  const developer = await visit({ route: 'activity-test-player' })
  await gameOn(developer).getByRole('dialog', { name: 'Missing words' }).waitFor()
})
