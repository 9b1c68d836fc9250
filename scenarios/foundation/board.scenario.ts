/*
 * Plays the part of an interactive board's driver with a relay, which records the commands that a
 * page sends and sends input back to it. One story works the page's menu by touch and pen, before
 * and after the connection is cut; the other runs a true/false poll over two kinds of connection.
 * `relay.commands` grows across connections, so it is emptied before each one whose greeting is
 * compared.
 */
import type { Locator } from 'playwright-core'
import { QUESTION_TYPES } from '#foundation/constants/QUESTION_CODES.ts'
import type { BoardPage } from '../support/boardPage.ts'
import type { BoardRelay } from '../support/boardRelay.ts'
import { boardStory } from '../support/boardStory.ts'
import { loadModule } from '../support/bundleScript.ts'
import { expect } from '../support/harness.ts'

/**
 * Exists only inside a page that has loaded `boardPage.ts`, so it may be used in `evaluate`
 * callbacks but not in the story itself.
 */
declare const board: BoardPage

/**
 * What a page sends first on every connection, in this order. The window's position may be
 * negative, its size is fixed at 1280 by 800.
 */
const GREETING = [
  'board,touchAndPenCount',
  expect.stringMatching(/^screen,size,\d+,\d+$/),
  expect.stringMatching(/^window,position,-?\d+,-?\d+,1280,800$/),
]

/**
 * Sends two events for the middle of the target, which differ only in the 1 and the 0. A box at x
 * 100 that is 40 wide is hit at x 120. The target must be visible, as it has no box otherwise.
 */
async function tap(relay: BoardRelay, kind: 'pen' | 'touch', target: Locator): Promise<void> {
  const { x, y, width, height } = (await target.boundingBox())!
  const place = [x + width / 2, y + height / 2]
  relay.send(7, kind, ...place, 1, 1)
  relay.send(7, kind, ...place, 0, 1)
}

boardStory(
  'fingers and pens on the board work the page, also after its driver has restarted',
  async ({ visit, relay, tolerate }) => {
    relay.commands.length = 0
    const page = await visit({ as: 'teacher' })
    // The teacher's class may ask for its handsets right after.
    const greeting = () => relay.commands.slice(0, GREETING.length)
    await expect.poll(greeting).toEqual(GREETING)
    const openPage = (name: string) => page.getByRole('navigation').getByText(name, { exact: true })
    const isOpen = (name: string) => page.locator('[aria-current=page]', { hasText: name }).waitFor()
    await tap(relay, 'touch', openPage('Drive'))
    await isOpen('Drive')

    tolerate(/localhost:9082/)
    // Without this the greeting of the first connection would still match, and the poll would pass
    // before the page is back.
    relay.commands.length = 0
    const cutAt = Date.now()
    relay.cutLines()
    await expect.poll(greeting).toEqual(GREETING)
    const { protocol, since } = relay.visitors.at(-1)!
    // The page must let about a second pass before it connects again; 990 allows for slightly
    // uneven clocks.
    expect([protocol, since - cutAt >= 990]).toEqual(['relay-protocol', true])
    await tap(relay, 'pen', openPage('Home'))
    await isOpen('Home')
  },
)

boardStory('students answer a poll with handsets, also by an older driver', async ({ visit, relay, tolerate }) => {
  tolerate(/localhost:9082/)
  const { TRUE_FALSE } = QUESTION_TYPES
  // Each round opens a new page after the switch is set, so the page meets the relay in that state
  // from its first attempt.
  for (const [takesSockets, protocol] of [[true, ''] as const, [false, 'event bus'] as const]) {
    relay.takesSockets = takesSockets
    const page = await visit()
    await loadModule(page, 'boardPage.ts')
    await page.waitForFunction(() => 'board' in window)
    relay.commands.length = 0
    await page.evaluate((activityType) => {
      const { Board, BoardEventBus, HandsetPollBridge, HANDSET_RESPONSE, heard } = board
      const activityOptions = [
        { id: 'yes', optionText: 'True' },
        { id: 'no', optionText: 'False' },
      ]
      const poll = { id: 'p1', startTime: Date.now(), activityType, activityOptions, roskelqQuestionId: 'q1' }
      // Bound before `connect`, so that no answer can arrive unheard.
      BoardEventBus.bind(HANDSET_RESPONSE, ({ uid, data }: { uid: string; data: string }) =>
        heard.push(HandsetPollBridge.mapToPollResponse(data, poll, uid)),
      )
      Board.connect()
      // Kept on the window because the next `evaluate` can't see the variables of this one.
      Object.assign(window, { poll })
    }, TRUE_FALSE)
    await expect.poll(() => page.evaluate(() => board.Board.isConnected())).toBe(true)
    expect(relay.visitors.at(-1)!.protocol).toBe(protocol)

    await page.evaluate(() => board.HandsetPollBridge.sendTrueFalse((window as never as { poll: never }).poll))
    await expect.poll(() => relay.commands).toEqual([...GREETING, 'question,trueFalse,q1,0'])
    // 'FALSE' has to be matched with the option whose text is 'False', which gives the id 'no'.
    // The handset's number 42 comes out as the string '42'.
    relay.send(42, 'questionResponse', 'FALSE')
    await expect
      .poll(() => page.evaluate(() => board.heard))
      .toMatchObject([
        {
          type: 'questionResponse',
          from: '42',
          data: { activityId: 'p1', optionAnswers: [{ activityOptionId: 'no' }] },
        },
      ])

    // Not awaited yet: the promise settles only after the relay has answered, which happens below.
    const devices = page.evaluate(() => board.Board.getDevices())
    await expect.poll(() => relay.commands.at(-1)).toBe('question,devices')
    relay.send('relay', 'questionDevices', '42;Ada', 43)
    // '42;Ada' is split at the semicolon into number and name; 43 has no name and gives a list of
    // one.
    expect(await devices).toEqual([['42', 'Ada'], ['43']])
  }
})
