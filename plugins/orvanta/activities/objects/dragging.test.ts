// @vitest-environment happy-dom
import { describe, expect, test } from 'vitest'
import { drag, findButton, listButtons, nameOf, playGame, point, press, typeKey, wait } from '../engine/testBench.ts'
import { DisplayObject } from '../kit/DisplayObject.ts'
import { ContainerObject } from './ContainerObject.ts'
import { DraggableTile } from './DraggableTile.ts'
import { DropContainer } from './DropContainer.ts'
import { PanContainer } from './scrolling/PanContainer.ts'
import { ScrollContainer } from './scrolling/ScrollContainer.ts'
import { TextObject } from './TextObject.ts'
import { TileButton } from './TileButton.ts'

/** Slots in a list on the left and their tiles in one on the right. Each list shows a little more than four. */
async function setUp(count: number) {
  const activityGame = (await playGame()).activityGame!
  // Containers are positioned by their middle, so both lists span y 100 to 400, the left one x 50
  // to 350 and the right one x 450 to 750.
  const [list, bank] = [200, 600].map((x) => {
    const container = new ScrollContainer({ activityGame, width: 300, height: 300 })
    container.setXY(x, 250)
    return container
  }) as [ScrollContainer, ScrollContainer]
  const slots = Array.from({ length: count }, () => new DropContainer({ activityGame, width: 10, height: 50 }))
  const tiles = slots.map((slot, index) => {
    const tile = new DraggableTile({
      activityGame,
      height: 50,
      textObject: new TextObject({ activityGame, text: `t${index}` }),
    })
    // Each tile accepts the slot of its own index alone, so a drop on any other slot is a wrong
    // answer.
    tile.assignDropContainer(slot)
    list.addGameObject(slot)
    bank.addGameObject(tile)
    return tile
  })
  const scores = activityGame.getScoreController()
  // Right answers first, then wrong attempts: [1, 0] is one hit without a miss.
  const score = () => [scores.getCurrentScore(), scores.getIncorrectAttempts()]
  const placeOf = (index: number) => slots[index]!.getRootSprite().toWorld()
  // The filter keeps names such as t3 and leaves out those of places and scroll thumbs.
  const bankOrder = () =>
    listButtons()
      .map(nameOf)
      .filter((name) => /^t\d/.test(name))
  return { activityGame, list, bank, slots, tiles, score, placeOf, bankOrder }
}

describe('a dragged tile', () => {
  test('fills its place, is locked there, and its list closes up', async () => {
    const { tiles, slots, score, placeOf, bankOrder } = await setUp(5)
    // Read before the drag, since t1 is expected to move up to exactly this height once t0 has
    // left.
    const top = tiles[0]!.getWorldY()
    await drag('t0', placeOf(0))
    expect([score(), bankOrder(), tiles[1]!.getWorldY()]).toEqual([[1, 0], ['t1', 't2', 't3', 't4'], top])
    expect(tiles[0]!.getBoundingBox()).toEqual(slots[0]!.getBoundingBox())
  })

  // The last column is the number of wrong attempts expected: a drop on the tile's own list is no
  // answer and costs nothing. The point 200, 137 is the middle of slot 0, which starts at 100 + 12
  // and is 50 high.
  test.each([
    ['another place', { x: 200, y: 137 }, 1],
    ['empty ground', { x: 400, y: 20 }, 1],
    ['its own list', { x: 600, y: 380 }, 0],
  ])('returns from %s', async (_, place, attempts) => {
    // Six tiles are more than the bank can show, so its scroll bar must still be enabled when the
    // tile is back.
    const { tiles, bank, score, bankOrder } = await setUp(6)
    const before = [tiles[1]!.getBoundingBox(), bankOrder()]
    await drag('t1', place)
    expect([tiles[1]!.getBoundingBox(), bankOrder()]).toEqual(before)
    expect([score(), bank.getScrollBarTrack().isEnabled()]).toEqual([[0, attempts], true])
  })

  test('counts nothing when its touch is cancelled', async () => {
    const { tiles, score, placeOf } = await setUp(2)
    const home = tiles[0]!.getBoundingBox()
    const tile = findButton('t0')
    point('down', tile)
    point('move', tile, placeOf(0))
    point('cancel', tile)
    await wait()
    expect([score(), tiles[0]!.getBoundingBox()]).toEqual([[0, 0], home])
  })

  test('comes back between its neighbours, also when those are lifted meanwhile', async () => {
    const { bankOrder } = await setUp(4)
    const before = bankOrder()
    const tiles = [findButton('t1'), findButton('t2')]
    // The last argument tells the hands apart, so both tiles are up before either is let go.
    for (const [hand, tile] of tiles.entries()) point('down', tile, undefined, hand)
    for (const [hand, tile] of tiles.entries()) {
      // t1 returns while t2 is still lifted, so it has to find its place without that neighbour.
      point('up', tile, { x: 400, y: 20 }, hand)
      await wait()
    }
    expect(bankOrder()).toEqual(before)
  })

  test('minds no other hand: one rests on a list, two carry tiles, and a fourth finds its tile taken', async () => {
    const { list, slots, score, placeOf } = await setUp(3)
    const tiles = [findButton('t0'), findButton('t1')]
    // Hand 9 presses the list itself and is never let go, so it rests there during everything that
    // follows.
    point('down', list.getRootSprite().element, { x: 200, y: 380 }, 9)
    for (const [hand, tile] of tiles.entries()) point('down', tile, undefined, hand)
    // Hand 8 grabs a tile that hand 0 already holds. Its release over slot 2 must neither fill
    // that slot nor count as a wrong attempt.
    point('down', tiles[0]!, undefined, 8)
    point('up', tiles[0]!, placeOf(2), 8)
    // Both moves come before the first release, so that the two tiles are under way together.
    for (const type of ['move', 'up'] as const) {
      for (const [hand, tile] of tiles.entries()) point(type, tile, placeOf(hand), hand)
    }
    await wait()
    expect([score(), slots.map((slot) => slot.getFilledGameObjectItem()?.getName())]).toEqual([
      [2, 0],
      ['t0', 't1', undefined],
    ])
  })

  test('is refused by a place that is out of view, until its list has scrolled under the tile', async () => {
    const { bank, list, score, placeOf } = await setUp(7)
    // Far beyond the end, so the bank stops at its limit with t6 in view. The list on the left
    // stays at its start, which leaves slot 6 hidden below its edge.
    bank.getScrollBarTrack().scrollBy(999)
    await drag('t6', placeOf(6))
    expect(score()).toEqual([0, 1])
    const tile = findButton('t6')
    point('down', tile)
    point('move', tile, { x: 600, y: 101 })
    await wait()
    // Seven rows of 50 with six gaps of 10 make 410, of which 300 - 2 * 12 = 276 are in view. The
    // bank must stay at its end, 134, although the tile is held at its top edge.
    expect(bank.getScrollBarTrack().currentScrollAmount).toBe(410 - 276)
    // Holding the tile 5 above the list's lower edge scrolls the list to its end, which brings
    // slot 6 into view for the drop.
    point('move', tile, { x: 200, y: 395 })
    await wait()
    expect(list.getScrollBarTrack().currentScrollAmount).toBe(410 - 276)
    point('up', tile, placeOf(6))
    expect(score()).toEqual([1, 1])
  })

  test('takes the first free place of a category, wherever on that it is dropped', async () => {
    const { activityGame, tiles, score } = await setUp(2)
    // Centred on 400, 50, it spans x 350 to 450 and y 0 to 100, so the drops at 355, 5 hit its
    // corner, well away from the slots.
    const category = new ContainerObject({ activityGame, width: 100, height: 100 })
    category.setXY(400, 50)
    const slots = [0, 1].map(() => {
      const item = Object.assign(new ContainerObject({ activityGame, width: 20, height: 20 }), {
        getCategoryContainer: () => category,
      })
      item.setInstanceName('CATEGORY_ITEM_CONTAINER')
      return category.place(item).place(new DropContainer({ activityGame, width: 20, height: 20 }))
    })
    // Either tile may fill either slot, so the order of the drops decides: t1 comes first and
    // takes the first slot.
    for (const tile of tiles) for (const slot of slots) tile.assignDropContainer(slot)
    await drag('t1', { x: 355, y: 5 })
    await drag('t0', { x: 355, y: 5 })
    expect([score(), slots.map((slot) => slot.getFilledGameObjectItem()?.getName())]).toEqual([
      [2, 0],
      ['t1', 't0'],
    ])
  })
})

describe('by keyboard', () => {
  const focused = () => nameOf(document.activeElement)

  test('Tab goes round all free places and brings them into view; Escape puts back', async () => {
    const { slots, list, score, placeOf } = await setUp(7)
    // Fills the second place, so that the round has a gap to skip: Tab leads from Place 1 straight
    // to Place 3.
    await drag('t1', placeOf(1))
    findButton('t0').focus()
    typeKey('Enter')
    const visited = [focused()]
    // Forward once, then back twice; the second step back passes the first place and comes out at
    // the last.
    for (const shiftKey of [false, true, true]) {
      typeKey('Tab', { shiftKey })
      visited.push(focused())
    }
    expect(visited).toEqual(['Place 1', 'Place 3', 'Place 1', 'Place 7'])
    // 25 below its middle is the slot's lower edge, so the last place must be in view down to its
    // end.
    expect(list.getBoundingBox().containsPoint(200, slots[6]!.getWorldY() + 25)).toBe(true)
    typeKey('Escape')
    expect([focused(), score(), listButtons().map(nameOf).includes('Place 1')]).toEqual(['t0', [1, 0], false])
  })

  test('Enter drops by the same rule, and the focus stays with the tiles', async () => {
    const { score } = await setUp(3)
    findButton('t1').focus()
    // The first Enter lifts t1, the second drops it on Place 1, which has the focus but belongs to
    // t0: a wrong attempt, after which t1 has the focus again.
    for (const key of ['Enter', 'Enter']) typeKey(key)
    await wait()
    expect([focused(), score()]).toEqual(['t1', [0, 1]])
    // Tab moves on to Place 2, the right one. t1 then leaves the bank and the focus passes to t0.
    for (const key of ['Enter', 'Tab', 'Enter']) typeKey(key)
    expect([focused(), score()]).toEqual(['t0', [1, 1]])
  })

  test('a pause puts a lifted tile back', async () => {
    await setUp(2)
    findButton('t0').focus()
    typeKey('Enter')
    // Resuming must not bring the carry back: no tile may still be marked as pressed afterwards.
    await press('Pause')
    await press('Resume')
    expect([document.querySelector('[aria-pressed]'), listButtons().map(nameOf).slice(0, 2)]).toEqual([
      null,
      ['t0', 't1'],
    ])
  })
})

test('a thumb is held within its track, and a list that fits again starts over without one', async () => {
  const { bank, tiles } = await setUp(6)
  const track = bank.getScrollBarTrack()
  // Each list has a thumb of its own, and the bank was created second.
  const thumb = listButtons().filter((button) => nameOf(button).startsWith('Scroll'))[1]!
  point('down', thumb)
  point('move', thumb, { x: 0, y: 900 })
  point('up', thumb)
  // However far the thumb is pulled, the last tile's lower edge stops at the padding of 12 above
  // the bank's end.
  expect(tiles[5]!.getWorldY() + 25).toBe(400 - 12)
  // Leaves four tiles, which take 4 * 50 + 3 * 10 = 230 of the 276 in view, so no scrolling is
  // needed.
  for (const tile of tiles.slice(4)) track.removeGameObject(tile)
  expect([tiles[0]!.getWorldY() - 25, tiles[0]!.getWorldX(), tiles[0]!.getWidth()]).toEqual([100 + 12, 600, 276])
  expect(listButtons()).not.toContain(thumb)
})

test('a pan that starts on a button clicks nothing, stops at its limits and turns back at once', async () => {
  const { activityGame, stage } = await playGame()
  const pan = new PanContainer({ activityGame: activityGame! })
  const [controlSprite, panSprite] = [new DisplayObject(stage), new DisplayObject(stage)]
  let clicks = 0
  controlSprite.setBox(200, 200)
  panSprite.addChild(
    new TileButton({ activityGame: activityGame!, text: 'cell', onClick: () => clicks++ }).getRootSprite(),
  )
  pan.initializePan({ controlSprite, panSprite })
  pan.setPanLimits({ maxLeftX: -50, maxRightX: 50, maxTopY: 20, maxBottomY: -20 })
  const cell = findButton('cell')
  point('down', cell)
  point('move', cell, { x: 300, y: -300 })
  // The first move overshoots and is held at 50, -20. This one goes 10 left and 5 down and must
  // count from there, giving 40, -15, without first making up for the overshoot.
  point('move', cell, { x: 290, y: -295 })
  point('up', cell)
  await wait()
  expect([panSprite.x, panSprite.y, clicks]).toEqual([40, -15, 0])
  pan.disablePan()
  // With panning off, the same kind of movement leaves the sprite at 40 and the button gets its
  // click.
  await drag('cell', { x: 0, y: 0 })
  expect([panSprite.x, clicks]).toEqual([40, 1])
})

test.each([
  ['a board', { width: 800, height: 600 }],
  ["a phone's stage, which is shown at half its size", { width: 800, height: 1600 }],
])('a tap that slides a little presses a button of a list, and a longer slide none, on %s', async (_, size) => {
  const { activityGame, list } = await setUp(1)
  activityGame.getEngineGame().resize(size)
  const shownAt = size.height > size.width ? 0.5 : 1
  let clicks = 0
  list.place(new TileButton({ activityGame, text: 'row', onClick: () => clicks++ }))
  const row = findButton('row')
  const { x, y } = DisplayObject.around(row)!.toWorld()
  // Measured as shown: 12 still presses, 16 no longer does. At half size they are slides of 24 and
  // 32 on the stage, and the count stays at 1 after the second.
  for (const slide of [12, 16]) {
    point('down', row)
    for (const type of ['move', 'up'] as const) point(type, row, { x: x + slide / shownAt, y })
    await wait()
    expect(clicks).toBe(1)
  }
})

test('a page beside the stage is out of reach until it has come in', async () => {
  const { activityGame, bank, bankOrder } = await setUp(1)
  const moveTo = async (targetX: number) => {
    activityGame
      .getTweenController()
      .tweenBasicMove({ rootSprite: bank.getRootSprite(), targetX, targetY: 250 })
      .start()
    await wait()
    return bankOrder()
  }
  // At 1600 the whole bank lies beside the stage and its tile must not be listed; back at 600 it
  // must be again.
  expect([await moveTo(1600), await moveTo(600)]).toEqual([[], ['t0']])
})
