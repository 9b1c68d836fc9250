/*
 * Feeds the pages content that is tiny as text and enormous once expanded, then asks whether they
 * still draw a frame. The same TEXTS go into a post of the class feed, where the post must also be
 * deletable, and into answers of a poll on the board. Both are written straight into the database,
 * so they do not pass through the forms by which a student would send them.
 */
import type { Page } from 'playwright-core'
import { actorFor } from '#tenant-server/src/resources/drive/testDrive.ts'
import { storeLesson } from '#tenant-server/src/resources/lessons/storeLesson.ts'
import { feedOf, mathsRoute } from '../support/feedPage.ts'
import { expect, scenario, takePicture } from '../support/harness.ts'

/**
 * Each group repeats the one before it ten times: a1 holds 10 circles, a2 holds 100, and a8 comes
 * to 10^8, from a few kilobytes of markup.
 */
const uses = Array.from({ length: 8 }, (_, at) => `<g id="a${at + 1}">${`<use href="#a${at}" x="1"/>`.repeat(10)}</g>`)
const drawing = `<svg xmlns="http://www.w3.org/2000/svg"><defs><circle id="a0" r="9"/>${uses.join('')}</defs><use href="#a8"/></svg>`
const picture = `data:image/svg+xml;base64,${btoa(drawing)}`
const formula = (latex: string) => `<span class="mathquill-embedded-latex">${latex}</span>`

/** Each of these held a browser for a minute and more. */
const TEXTS = {
  definition: formula(`\\def\\a{${'x'.repeat(5000)}}${'\\a'.repeat(900)}`),
  formulas: formula('\\frac{1}{2}'.repeat(9000)),
  table: `<table><tr>${'<td colspan="1000" rowspan="9999">'.repeat(100)}${'<tr><td>'.repeat(800)}</table>`,
  picture: `<img src="${picture}">`,
}

/** Whether the page still answers, and draws. */
const draws = (page: Page) => page.evaluate(() => new Promise((resolve) => requestAnimationFrame(() => resolve(true))))

scenario(
  'what a student once wrote to hold pages up is shown as words, and can be deleted',
  async ({ visit, school }) => {
    // The table is left out of the post; the poll answers below do use it.
    const { table: _, ...texts } = TEXTS
    const text = Object.entries(texts).map(([name, html]) => `<p>Old ${name}</p>${html}`)
    // The post is found by its old words, which this update replaces; from here on it is told by
    // its attachment's name.
    school.db.run("UPDATE post SET text = ? WHERE text LIKE '%Puzzle of the week%'", text.join(''))
    const page = await visit({ as: 'teacher', route: mathsRoute(school) })
    const { post, choose, button } = feedOf(page)
    const old = post('Pizza.svg')
    await old.scrollIntoViewIfNeeded()
    await old.getByText('Old definition').waitFor()
    // The promise resolves in an animation frame, so a page whose main thread is held up fails
    // here by timing out.
    expect(await draws(page)).toBe(true)
    await takePicture(page, 'feed/heavy')
    await choose(button('More options', old), 'Delete')
    await button('Delete', page.getByRole('alertdialog')).click()
    await old.waitFor({ state: 'detached' })
  },
)

scenario('the board shows answers that were drawn to hold it up', async ({ visit, school }) => {
  const lesson = storeLesson(actorFor(school.db, 'teacher'), { cards: [{ type: 'TEACHER', components: [] }] })
  const board = await visit({ as: 'teacher', route: `presenter/${lesson.objectId}` })
  const panel = board.getByRole('complementary', { name: 'Class session' })
  // A poll must have been started first, since the answers inserted below take their poll_id from
  // the row with the highest position.
  await panel.getByRole('button', { name: 'Poll', exact: true }).click()
  await panel.getByRole('button', { name: 'Creative', exact: true }).click()
  await board.getByText('Awaiting Responses..').waitFor()
  const styles = { left: 10, top: 10, width: 600, height: 400 }
  const shape = {
    type: 'shape',
    styles: { ...styles, strokeWidth: 9, strokeDashArray: '0.001' },
    blob: { url: 'rect' },
  }
  // One answer for each entry of TEXTS, one with the picture as an image and one with 300 shapes:
  // 4 + 1 + 1 = 6 cards, each of which must become a bubble.
  const cards = [
    ...Object.values(TEXTS).map((content) => [{ type: 'text', styles, blob: { content } }]),
    [{ type: 'image', styles, blob: { url: picture } }],
    Array.from({ length: 300 }, () => shape),
  ]
  cards.forEach((components, at) => {
    // Component ids are the positions within the answer, as strings, and so are unique in it.
    const answer = JSON.stringify({
      jsonAnswer: { components: components.map((one, id) => ({ id: `${id}`, ...one })) },
    })
    school.db.run(
      'INSERT INTO poll_response (id, poll_id, member, name, response_time, answer) SELECT ?, id, ?, ?, ?, ? FROM poll ORDER BY position DESC LIMIT 1',
      ...[`old${at}`, `guest${at}`, `Guest ${at}`, at + 1, answer],
    )
  })
  // The rows went in behind the server's back, so the board is loaded again to read them.
  await board.reload()
  await expect.poll(() => board.locator('.bubble.card-bubble').count(), { timeout: 20_000 }).toBe(cards.length)
  expect(await draws(board)).toBe(true)
  await takePicture(board, 'polls/heavy')
})
