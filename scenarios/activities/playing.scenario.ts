/*
 * Opens stored activities in the player and checks how it treats the game inside it: touch and
 * keys, a turned screen, several fingers, other scripts, lesson cards, guests and failures. A
 * scenario stores its activity, opens it and answers the prompt before it touches the game. The
 * flash card scenarios read the visible side through cardText, and turnDeck walks a whole deck
 * with whatever way of pressing it is given. Matching serves for the turned phone and the board.
 */
import type { Page } from 'playwright-core'
import sharp from 'sharp'
import { freePlace } from '../support/gameHands.ts'
import { answerPrompt, gameButton, gameOn, openPlayer, promptAtRest, storeActivity } from '../support/games.ts'
import { expect, findBarriers, SCREENS, scenario, takePicture } from '../support/harness.ts'
import { joinClass } from '../support/learners.ts'
import { presentToClass, sendCard } from '../support/presenting.ts'
import { cardOn, openStage, storeLesson } from '../support/stagePage.ts'
import { Fingers, pointOf, tap } from '../support/touch.ts'

/**
 * Front and back of each card. turnDeck returns the same shape, so one comparison covers the deck
 * in whatever order the cards come.
 */
const WORDS: Record<string, string> = { cat: 'le chat', dog: 'le chien', cow: 'la vache' }

/** The text on the card in the middle. */
const cardText = (page: Page) =>
  gameOn(page)
    .locator('.ov-game-node:has(> [role=button]) > :not([role]) > .ov-game-text')
    .filter({ visible: true })
    .first()

/** Goes through the whole deck, and tells the back that each front had. */
async function turnDeck(page: Page, press: (name: string) => Promise<void>): Promise<Record<string, string>> {
  const seen: Record<string, string> = {}
  for (const _ of Object.keys(WORDS)) {
    await gameButton(page, 'Flip').waitFor()
    const front = await cardText(page).innerText()
    await press('Flip')
    // "Next" is the sign that the card has turned. Reading earlier could give the front a second
    // time.
    await gameButton(page, 'Next').waitFor()
    seen[front] = await cardText(page).innerText()
    await press('Next')
  }
  return seen
}

/** Asks the player for its picture, as a card does. */
async function capture(page: Page): Promise<Buffer> {
  // React keeps its fiber on the element under a key with a changing ending, hence the search by
  // prefix. The parent fiber's stateNode is the component instance that has requestScreenshot.
  // This holds as long as the element is rendered directly by that component; another one in
  // between would have to be climbed over here.
  const address = await page.locator('.activity-player').evaluate((element) => {
    const fiber = Object.entries(element).find(([key]) => key.startsWith('__reactFiber'))![1]
    return fiber.return.stateNode.requestScreenshot() as Promise<string>
  })
  // The prefix has to go first, since its letters would be decoded as base64 as well.
  return Buffer.from(address.replace('data:image/png;base64,', ''), 'base64')
}

scenario('a student goes through flash cards by touch at half scale, and then by keyboard', async ({ visit }) => {
  const page = await visit({ as: 'student1', screen: 'phone', touch: true })
  // Installed before the player opens, so the game's timer runs on this clock from its start.
  await page.clock.install()
  await openPlayer(page, await storeActivity(page, 'FLASH_CARD', Object.entries(WORDS)))
  await promptAtRest(page)
  expect(await findBarriers(page)).toEqual([])
  await answerPrompt(page, 'Play', 'tap')
  expect(await turnDeck(page, (name) => tap(page, gameButton(page, name)))).toEqual(WORDS)

  async function pressEnterOn(name: string): Promise<void> {
    // While turnDeck runs, nothing here moves the focus, so the game itself has to put it on
    // "Flip" and "Next" in turn.
    await gameButton(page, name).and(page.locator(':focus')).waitFor()
    await page.keyboard.press('Enter')
  }
  // The deck has been through once and must offer all of its cards again.
  expect(await turnDeck(page, pressEnterOn)).toEqual(WORDS)
  await gameButton(page, 'Flip').waitFor()
  expect(await findBarriers(page)).toEqual([])
  await takePicture(page, 'activities/flash cards on a phone')

  const picture = sharp(await capture(page))
  // clientWidth and clientHeight leave out transforms, so they give the size of the stage itself
  // and not the space it takes up on the phone.
  const { width, height } = await gameOn(page).evaluate((stage) => ({
    width: stage.clientWidth,
    height: stage.clientHeight,
  }))
  expect(await picture.metadata()).toMatchObject({ format: 'png', width: 800, height })
  // The screen and the captured picture differ in scale, so both are squeezed to 80 by 160 without
  // alpha. That gives two buffers of 80 * 160 * 3 = 38400 values which can be compared one by one.
  const shown = await sharp(await gameOn(page).screenshot())
    .resize(80, 160, { fit: 'fill' })
    .removeAlpha()
    .raw()
    .toBuffer()
  // The resize is done on a clone, because it would otherwise stay on the picture that is cropped
  // below.
  const painted = await picture.clone().resize(80, 160, { fit: 'fill' }).removeAlpha().raw().toBuffer()
  // The average difference per colour value, out of 255. Small differences in smoothing pass, a
  // missing card or background doesn't.
  expect(shown.reduce((sum, value, index) => sum + Math.abs(value - painted[index]!), 0) / shown.length).toBeLessThan(3)
  // The average could hide missing letters, so a strip around the card's text is looked at in full
  // size. At a height of 1600 it begins at 696 - 40 = 656.
  const middle = { left: width / 2 - 100, top: Math.round(height * 0.435) - 40, width: 200, height: 80 }
  // sharp takes its statistics from the input and ignores pending steps, so the crop has to be
  // written to a buffer first. Dark and white values together show that the letters were painted.
  const [letters] = (await sharp(await picture.extract(middle).toBuffer()).stats()).channels
  expect([letters!.min < 60, letters!.max]).toEqual([true, 255])

  for (let stop = 0; stop < 3; stop++) await page.keyboard.press('Tab')
  await pressEnterOn('Pause')
  await promptAtRest(page)
  const timer = gameOn(page).locator('[role=timer]')
  const timeAtPause = await timer.innerText()
  // Ten minutes pass during the pause, and the timer must not count them.
  await page.clock.fastForward('10:00')
  expect(await timer.innerText()).toBe(timeAtPause)
  expect(await findBarriers(page)).toEqual([])
  await pressEnterOn('Resume')
  await gameButton(page, 'Flip').waitFor()
  await page.clock.fastForward('05:00')
  // Five minutes come on top of the short time played before the pause. Had the pause been
  // counted, the timer would show more than fifteen.
  await expect.poll(() => timer.innerText()).toMatch(/^[56]:\d\d$/)

  await tap(page, page.getByRole('button', { name: 'Exit' }))
  await page.waitForURL(/#!\/drive/)
})

const PAIRS = [
  ['one', 'eins'],
  ['two', 'zwei'],
  ['three', 'drei'],
]

scenario(
  'a phone that is turned shows the waiting game across, and the next round upright again',
  async ({ visit }) => {
    const page = await visit({ as: 'student1', screen: 'phone', touch: true })
    const shownSize = async () => {
      const { width, height } = (await gameOn(page).boundingBox())!
      return [width, height].map(Math.round)
    }
    await openPlayer(page, await storeActivity(page, 'MATCHING', PAIRS))
    await promptAtRest(page)
    await page.setViewportSize({ width: 844, height: 390 })
    // Nobody has pressed "Play" yet, so the waiting game takes on the shape of the turned screen.
    await expect.poll(shownSize).toEqual([844, 342])
    await answerPrompt(page, 'Play', 'tap')
    await page.setViewportSize(SCREENS.phone)
    // The running game keeps its shape and is merely made smaller: 390 * 342 / 844 is 158. The new
    // round then picks its shape afresh and fills the upright screen.
    await expect.poll(shownSize).toEqual([390, 158])
    await tap(page, gameButton(page, 'Start again'))
    await expect.poll(shownSize).toEqual([390, 780])
  },
)

scenario('on a board two children carry tiles at once, while a hand rests on the game', async ({ visit }) => {
  const page = await visit({ as: 'teacher', screen: 'board', touch: true })
  await openPlayer(page, await storeActivity(page, 'MATCHING', PAIRS))
  await answerPrompt(page, 'Play', 'tap')
  const fingers = await Fingers.on(page)
  // Tiles and places are measured before a finger is down, as tiles move afterwards.
  const tiles = await Promise.all(['eins', 'drei'].map((name) => pointOf(gameButton(page, name))))
  const places = await Promise.all(['one', 'three'].map((name) => pointOf(freePlace(page, name))))
  const hand = { x: places[0]!.x, y: 800 }
  await fingers.press(hand)
  // The resting hand touched first and stays in the list of fingers, so neither tile is carried by
  // the first touch.
  await fingers.press(hand, ...tiles)
  for (const share of [0.1, 0.5, 1]) {
    // From 100 to 300, the shares give 120, 200 and 300, so both tiles travel at once and arrive
    // together.
    const between = (from: number, to: number) => from + (to - from) * share
    const way = tiles.map(({ x, y }, index) => ({ x: between(x, places[index]!.x), y: between(y, places[index]!.y) }))
    await fingers.move(hand, ...way)
  }
  await fingers.lift()
  await gameOn(page).getByText('2/3').waitFor()
})

scenario('Arabic and Thai wrap inside the card in their order, and markup shows as typed', async ({ visit }) => {
  const arabic = 'تعيش الجمال في الصحراء وتستطيع أن تسير أياما طويلة دون أن تشرب الماء!'
  const thai = 'ช้างเป็นสัตว์บกที่มีขนาดใหญ่ที่สุดในโลกและอาศัยอยู่ในป่าของประเทศไทย'
  const page = await visit({ as: 'student1' })
  await openPlayer(page, await storeActivity(page, 'FLASH_CARD', [[arabic, `${thai} <b>x</b>`]]))
  await answerPrompt(page, 'Play')

  /** The side on which the text begins, its lines, and whether all of them lie on the card. */
  const readCard = () =>
    cardText(page).evaluate((text) => {
      const card = text.parentElement!.parentElement!.getBoundingClientRect()
      const range = document.createRange()
      range.selectNodeContents(text)
      // One rectangle for each piece of a line. They are copied before the range is cut down to
      // the first character, which tells where the text begins.
      const lines = [...range.getClientRects()]
      range.setEnd(text.firstChild!, 1)
      // Tops are grouped in steps of 20 pixels, so pieces of one line that are slightly off don't
      // count as two lines: 101 and 104 both give 5.
      return {
        begins: range.getBoundingClientRect().left < card.left + card.width / 2 ? 'left' : 'right',
        wraps: new Set(lines.map(({ top }) => Math.round(top / 20))).size > 1,
        fits: lines.every(
          ({ left, top, right, bottom }) =>
            left > card.left && right < card.right && top > card.top && bottom < card.bottom,
        ),
      }
    })

  await gameButton(page, 'Flip').waitFor()
  expect(await readCard()).toEqual({ begins: 'right', wraps: true, fits: true })
  await takePicture(page, 'activities/an Arabic flash card')
  await gameButton(page, 'Flip').click()
  await gameButton(page, 'Next').waitFor()
  expect(await readCard()).toEqual({ begins: 'left', wraps: true, fits: true })
  // The tags are still there as characters, so they weren't taken for markup.
  expect(await cardText(page).innerText()).toBe(`${thai} <b>x</b>`)
})

scenario(
  "an activity waits on a lesson's card, and is played on the board and on a guest's phone",
  async ({ visit, school, tolerate }) => {
    // An aborted request is reported by the browser with this error, and the route below aborts
    // some on purpose.
    tolerate(/ERR_FAILED/)
    const board = await visit({ as: 'teacher' })
    const learningActivityId = await storeActivity(board, 'FLASH_CARD', [['cat', 'le chat']])
    const styles = { left: 0, top: 0, width: 800, height: 600 }
    const lesson = await storeLesson(
      board,
      [{ id: 'game', type: 'learningActivity', blob: { learningActivityId }, styles }],
      [],
    )
    await openStage(board, lesson)
    // In the builder the player is inert: "Play" can be seen there and not pressed.
    await cardOn(board).locator('.activity-player[inert]').getByText('Play', { exact: true }).waitFor()
    await promptAtRest(board)
    const title = gameOn(board).getByText('Flash cards')
    // A ratio close to 1 means that the title isn't cut off by its own box.
    expect(await title.evaluate((text) => text.scrollHeight / text.clientHeight)).toBeLessThan(1.2)
    await board.locator('.ov-card-thumbnail').getByText('Flash cards').waitFor()
    await takePicture(board, 'activities/on a card in the builder')

    await presentToClass(board, school, lesson)
    const phone = await visit({ screen: 'phone', touch: true, remote: true })
    // Her network loses the game's code at first.
    await phone.route('**/assets/FlashcardsGame-*.js', (route) => route.abort(), { times: 2 })
    // She joins after the route is set, so the first requests for the game's code do fail. Her
    // game can start only if the code is asked for again.
    await joinClass(phone, school.remoteUrl, 'MATH5', 'Dana')
    await answerPrompt(board, 'Play')
    await gameButton(board, 'Flip').waitFor()
    // Outside the game, this key shows the next card.
    await board.keyboard.press('ArrowRight')
    // Enter turns the card if the arrow has left both the lesson's card and the focus in the game
    // alone.
    await board.keyboard.press('Enter')
    await gameButton(board, 'Next').waitFor()
    await takePicture(board, 'activities/on the board')

    await sendCard(board)
    await answerPrompt(phone, 'Play', 'tap')
    expect(await gameOn(phone).boundingBox()).toMatchObject({ width: 390, height: 780 })
    await tap(phone, gameButton(phone, 'Flip'))
    await gameButton(phone, 'Next').waitFor()
    // The phone was flipped by its own tap, while the board still shows the back it was turned to
    // before.
    expect([await cardText(board).innerText(), await cardText(phone).innerText()]).toEqual(['le chat', 'le chat'])
    await takePicture(phone, "activities/on a guest's phone")
  },
)

scenario("the player says so when it can't load or play an activity", async ({ visit, tolerate }) => {
  tolerate(/useLoaded -> load/)
  const page = await visit({ as: 'student2' })
  // A card with an empty back can be stored, but it makes the activity unfinished.
  const unfinished = await storeActivity(page, 'FLASH_CARD', [['cat', '']])
  await openPlayer(page, unfinished)
  await page.getByRole('heading', { name: "This activity isn't finished" }).waitFor()
  expect(await findBarriers(page)).toEqual([])
  await openPlayer(page, await storeActivity(page, 'CONVEYOR_BELT', [['cat']]))
  await page.getByRole('heading', { name: "This kind of activity can't be played here." }).waitFor()

  // The same activity as above, opened by a student who didn't store it. The message must be that
  // of a failed load, not the one about unfinished work.
  const classmate = await visit({ as: 'student3', route: `activity-player/${unfinished}` })
  await classmate.getByRole('heading', { name: "The activity couldn't be loaded." }).waitFor()
  await takePicture(classmate, 'activities/not loaded')
})
