// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { DisplayObject } from '../kit/DisplayObject.ts'
import { Picture } from '../kit/Picture.ts'
import { ActivityEngine } from './ActivityEngine.ts'
import {
  findButton,
  listButtons,
  listTexts,
  nameOf,
  openGame,
  playGame,
  point,
  press,
  typeKey,
  wait,
} from './testBench.ts'

const hudOf = (engine: ActivityEngine) => listTexts(engine, engine.stage.hud)
const buttons = () => listButtons().map(nameOf)

// The first message comes from _createActivityGame, which finds no game to load for the type. A
// rejected round reaches the page through onFailure.
test.each([
  [{ type: 'CONVEYOR_BELT' }, 'The Game Type CONVEYOR_BELT is unsupported.'],
  [{ blob: { theme: 'PLAID' } }, 'The theme PLAID is unsupported...'],
])('%j is refused', async (options, message) => {
  await expect(openGame(options)).rejects.toThrow(message)
})

test('a game that is ended before it stands is never built', async () => {
  const loadPicture = vi.fn()
  const props = { data: { type: 'TEST_GAME' }, width: 800, height: 600 }
  const engine = new ActivityEngine({ props, playerContainer: document.body, surroundings: { loadPicture } })
  // The constructor has returned while the round still awaits its game, so this comes before
  // preload, and the round stops at its first isOvertaken check.
  engine.destroy()
  // Building a second game gives the first one time to go wrong. The one stage that is counted
  // below is this second game's.
  await openGame()
  expect(loadPicture).not.toHaveBeenCalled()
  expect(document.querySelectorAll('.ov-game-stage')).toHaveLength(1)
})

test('a click acts 200 ms after its release, and not when the pointer has left or was cancelled', async () => {
  const onStart = vi.fn()
  await openGame({ onStart })
  const play = findButton('Play')
  // The release at 5, 5 lies off the button, and a cancelled pointer counts as no click wherever
  // it was.
  for (const end of ['up', 'cancel'] as const) {
    point('down', play)
    point(end, play, { x: 5, y: 5 })
    await wait()
  }
  // Stops 1 ms short of the delay, so that the next wait of 1 ms is the one that starts the game.
  await press('Play', 199)
  expect(onStart).not.toHaveBeenCalled()
  await wait(1)
  expect(onStart).toHaveBeenCalledOnce()
})

test('the time runs only while playing, and a prompt is all that can be used', async () => {
  const engine = await openGame()
  await wait(5000)
  expect([buttons(), nameOf(document.activeElement)]).toEqual([['Play'], 'Play'])
  // The first 200 ms pass before the click acts, which leaves 61 s of play. The 5 s before it, at
  // the start prompt, don't count.
  await press('Play', 200 + 61_000)
  await press('Pause', 30_000)
  expect([buttons(), hudOf(engine)[0], engine.stage.world.inert]).toEqual([['Resume'], '1:01', true])
  typeKey('Enter')
  // Play goes on for 200 ms until Pause acts, and for 900 ms after Resume has acted: 61 + 0.2 +
  // 0.9 = 62.1 s, shown as 1:02. The pause itself adds nothing.
  await wait(200 + 900)
  expect([buttons(), hudOf(engine)[0]]).toEqual([['Start again', 'Turn sound on', 'Pause'], '1:02'])
})

test.each([
  ['phone', 800, 1400, 90],
  ['board', 1280, 740, 50],
])('on a %s the strip has buttons for fingers, beside the score', async (_, width, height, size) => {
  const engine = await playGame({ width, height })
  await wait()
  const hud = engine.activityGame!.getHudController()
  const [restart, sound, pause] = listButtons().map((button) => DisplayObject.around(button)!)
  const [right, wrong] = [hud.getCorrectAnswerIcon(), hud.getIncorrectAnswerIcon()].map((icon) => icon.getRootSprite())
  // Each of the six parts gives its left and its right edge, in the order expected on the strip.
  // If the twelve numbers are already sorted, the parts stand in that order and none overlaps the
  // next.
  const edges = [restart!, right!, hud.getTimer().getRootSprite(), wrong!, sound!, pause!].flatMap((part) =>
    [-0.5, 0.5].map((side) => part.toWorld({ x: side * part.boxWidth, y: 0 }).x),
  )
  expect(edges).toEqual([...edges].sort((one, other) => one - other))
  expect([edges[0]! >= 0, edges.at(-1)! <= width]).toEqual([true, true])
  // 0, 8 and 10 are the left edges of the restart, sound and pause buttons; the entry after each
  // is its right edge. The 0.1 allows for rounding.
  for (const start of [0, 8, 10]) expect(edges[start + 1]! - edges[start]!).toBeGreaterThanOrEqual(size - 0.1)
})

test('the last point ends the game, and playing again starts from nothing', async () => {
  const onChange = vi.fn()
  const engine = await playGame({ onChange })
  const scores = engine.activityGame!.getScoreController()
  // Set by hand, so that the second right answer is the last point. One wrong and two right
  // answers make the three calls of onChange expected below.
  scores.setMaxScore(2)
  scores.onIncorrectAnswer()
  scores.onCorrectAnswer()
  expect(document.querySelector('[role=status] > :last-child')?.textContent).toBe('Right! 1 of 2.')
  scores.onCorrectAnswer()
  // The prompt for playing again comes 1500 ms after the last point, so that the final score can
  // be seen first.
  await wait(1499)
  expect([hudOf(engine), onChange.mock.calls.length]).toEqual([['0:00', '2/2', '1'], 3])
  expect(buttons()).not.toContain('Play again')
  await wait(1)
  expect(buttons()).toEqual(['Play again'])

  await press('Play again')
  await vi.waitFor(() => expect(buttons()).toEqual(['Play']))
  await wait(1100)
  // The maximum of 2 belonged to the old game object. The new round has its own score controller,
  // hence 0/0, and at the start prompt no timer may be left running.
  expect([hudOf(engine), nameOf(document.activeElement)]).toEqual([['0:00', '0/0', '0'], 'Play'])
  expect(vi.getTimerCount()).toBe(0)
})

test("a restart calls off the old round's game-over prompt and clock", async () => {
  const engine = await playGame()
  engine.activityGame!.getStateController().setState('GAME_OVER')
  // Acts before the 1500 ms of the game-over prompt are over, so that prompt is still due when the
  // new round begins. The 3 s below go well past it.
  await press('Start again')
  await vi.waitFor(() => expect(buttons()).toEqual(['Play']))
  await wait(3000)
  expect([buttons(), vi.getTimerCount()]).toEqual([['Play'], 0])
})

test('sounds are fetched when they are first switched on, and end with the game', async () => {
  const play = vi.spyOn(HTMLMediaElement.prototype, 'play').mockResolvedValue()
  const pause = vi.spyOn(HTMLMediaElement.prototype, 'pause')
  let isStill = true
  // The mocked play never changes the element's state, so the test itself says whether the music
  // is running.
  vi.spyOn(HTMLMediaElement.prototype, 'paused', 'get').mockImplementation(() => isStill)
  const played = () => (play.mock.contexts as HTMLAudioElement[]).map(({ src }) => /(\w+)\.wav/.exec(src)?.[1])
  const engine = await playGame()
  expect(played()).toEqual([])
  await press('Turn sound on')
  const music = play.mock.contexts[0] as HTMLAudioElement
  isStill = false
  await press('Turn sound off')
  expect(music).toMatchObject({ muted: true, loop: true, volume: 0.25 })
  await press('Turn sound on')
  await press('Pause')
  // Music is in the list once, though sound was switched on twice: switching off only mutes it,
  // and it runs on.
  expect([played(), music.muted]).toEqual([['music', 'tick', 'tick', 'pause'], false])
  engine.destroy()
  expect(pause.mock.contexts).toContain(music)
})

test.each([
  [{ themeMode: 'CUSTOM', customBackground: '1000x500' }, '1000x500', [1200, 600]],
  [{ themeMode: 'LIBRARY', libraryBackground: '400x900' }, '400x900', [800, 1800]],
  [{ themeMode: 'CUSTOM', customBackground: 'missing' }, 'GREEN/background', [1067, 600]],
  [{ themeMode: 'THEME', libraryBackground: '400x900' }, 'GREEN/background', [1067, 600]],
] as const)('the background of %j is %s and covers the stage', async (blob, address, size) => {
  const { stage } = await openGame({ blob: { ...blob, theme: 'GREEN' } })
  const picture = stage.background.children[0]!.children.find((child) => child instanceof Picture)!
  expect([picture.source.image?.src, [picture.width, picture.height]]).toEqual([expect.stringContaining(address), size])
})

test("a child's pictures are capped and never enlarged, and a missing one gets a stand-in", async () => {
  const rows = [[{ image: '2000x1000' }], [{ image: '100x50' }], [{ image: 'missing' }], [{ image: '', text: 'a' }]]
  const { activityGame } = await openGame({ rows })
  const sizes = activityGame!.getRows().map(([item]) => item?.image && [item.image.getWidth(), item.image.getHeight()])
  // 2000x1000 is brought down to 500 by 250 in its own proportions, while 100x50 is below the cap
  // and stays. An empty address makes no picture at all, unlike one that fails to load.
  expect(sizes).toEqual([[500, 250], [100, 50], [200, 150], undefined])
})

test('a picture that couldn’t be had is fetched again for the next round', async () => {
  const loadPicture = vi.fn().mockResolvedValue(undefined)
  const { activityGame, stage } = await playGame({ rows: [[{ image: 'cell' }]], surroundings: { loadPicture } })
  const shown = () => stage.background.element.querySelectorAll('.mod-missing').length
  expect([activityGame!.getRows()[0]![0]!.image!.getWidth(), shown()]).toEqual([200, 1])
  loadPicture.mockResolvedValue({ src: 'cell', naturalWidth: 80, naturalHeight: 40 })
  await press('Start again')
  await vi.waitFor(() => expect(buttons()).toEqual(['Play']))
  expect(shown()).toBe(0)
  await press('Play')
  // Forgets the calls but keeps the answer, so the last check sees only what the third round asks
  // for: a picture that did load is not fetched again.
  loadPicture.mockClear()
  await press('Start again')
  expect(loadPicture).not.toHaveBeenCalled()
})

test('a game takes another shape while it waits to be played, and then only for the next round', async () => {
  const engine = await openGame()
  const { stage } = engine
  const sizeAfter = async (width: number, height: number) => {
    engine.resize({ width, height })
    await wait(1100)
    return [stage.width, stage.height]
  }
  // 800 by 560 differs from 800 by 600 by a factor of 1.07, within SAME_SHAPE, so nothing
  // restarts. 800 by 1600 differs by 2.67 and starts a new round at once.
  expect([await sizeAfter(800, 560), await sizeAfter(800, 1600)]).toEqual([
    [800, 600],
    [800, 1600],
  ])
  await press('Play')
  // Once play has begun, resize only remembers the size, and the restart below applies it.
  expect(await sizeAfter(1600, 800)).toEqual([800, 1600])
  await press('Start again')
  await vi.waitFor(() => expect([stage.width, stage.height]).toEqual([1600, 800]))
})

test("the game's keys stay in it, but for those that leave it or page a lesson", async () => {
  await playGame()
  const heard: string[] = []
  // Listens above the stage, so it hears just the keys that the game lets through.
  document.addEventListener('keydown', ({ key }) => heard.push(key))
  for (const key of ['ArrowLeft', ' ', 'a', 'Delete', 'Tab', 'PageDown']) typeKey(key)
  expect(heard).toEqual(['Tab', 'PageDown'])
})

test.each([false, true])('a newer tween ends the older one; with reduced motion %s', async (isReduced) => {
  const { stage, activityGame } = await playGame({ surroundings: { prefersReducedMotion: () => isReduced } })
  const rootSprite = stage.world.addChild(new DisplayObject(stage))
  const ends: number[] = []
  for (const targetX of [300, 100]) {
    const tween = activityGame!.getTweenController().tweenBasicMove({ rootSprite, targetX, targetY: 0, duration: 400 })
    tween.start().onComplete.add(() => ends.push(rootSprite.x))
  }
  await wait(100)
  // With reduced motion the sprite is at its target at once, yet onComplete still waits, so games
  // that build on it keep their timing.
  expect([rootSprite.x === 100, ends]).toEqual([isReduced, []])
  await wait()
  // A single entry shows that the tween to 300 was dropped without its onComplete being called.
  expect(ends).toEqual([100])
})
