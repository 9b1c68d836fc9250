// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { findButton, listTexts, measureText, playGame, press } from '../engine/testBench.ts'
import { ContainerObject } from './ContainerObject.ts'
import { fitFontSize } from './fitFontSize.ts'
import { GamePaginationBar } from './GamePaginationBar.ts'
import { GameTile, type TileAlignment } from './GameTile.ts'
import { GameLine } from './geometry/GameLine.ts'
import { GamePoint } from './geometry/GamePoint.ts'
import { GameRectangle } from './geometry/GameRectangle.ts'
import { fitTileHeight } from './tileSizes.ts'

/**
 * Starts a fresh game with a single row of one item, which has both a 300 by 100 picture and a
 * text, and hands out the engine with both parts.
 */
async function withPicture() {
  const engine = await playGame({ rows: [[{ image: '300x100', text: 'four' }]] })
  const { image, text } = engine.activityGame!.getRows()[0]![0]!
  return { engine, activityGame: engine.activityGame!, image: image!, text: text! }
}

test('a missing field is named', async () => {
  const { activityGame } = await withPicture()
  // The cast to never gets the incomplete config past the type check, so that the check at run
  // time is what fails.
  expect(() => new ContainerObject({ activityGame, width: 0 } as never)).toThrow(
    'Config object is missing the property height. This value is required.',
  )
})

test("a picture keeps its proportions, and its clone the picture's first size", async () => {
  const { image } = await withPicture()
  // At a height of 200 the picture would be 600 wide, so the limit of 150 on the width decides:
  // 150 by 50, still three to one.
  image.resizeByHeight(200, 150)
  expect([image.getWidth(), image.getHeight(), image.clone().getWidth()]).toEqual([150, 50, 300])
})

// The last column is the expected font size, between a min of 14 and a max of 40. Two rows go
// below the min: 23 letters stay unbroken at 12, and a box of 50 by 52 forces 10. In the same box
// of 140 by 200, 40 letters are broken at 14 instead.
test.each([
  ['a short text takes the largest size', 'cat', 200, 100, 40],
  ['a word is shrunk before it is broken', 'caterpillar', 110, 200, 20],
  ['a long word is made a little too small for that', 'a'.repeat(23), 140, 200, 12],
  ['lines are shrunk to the height', 'aaaa bbbb cccc', 70, 78, 20],
  ['a word is broken rather than made too small', 'a'.repeat(40), 140, 200, 14],
  ['a text is made small rather than cut off', 'a'.repeat(40), 50, 52, 10],
])('%s', (_, text, width, height, size) => {
  expect(fitFontSize({ text, wrapWidth: width, box: { width, height }, min: 14, max: 40 }, measureText)).toBe(size)
})

// The pairs are the x and y of the picture, then of the text, counted from the tile's centre. The
// picture's places mirror each other for LEFT and RIGHT, but the text's don't: -25.5 against -45.
test.each<[TileAlignment, number[], number[]]>([
  ['CENTER', [0, 0], [0, 33.1]],
  ['LEFT', [-105, 0], [-25.5, 0]],
  ['RIGHT', [105, 0], [-45, 0]],
  ['TOP', [0, -19], [0, 31]],
  ['BOTTOM', [0, 19], [0, -31]],
])('a tile of 300 by 100 within, aligned %s', async (objectAlignment, ...places) => {
  const { activityGame, image, text } = await withPicture()
  new GameTile({ activityGame, width: 308, height: 114, spriteObject: image, textObject: text, objectAlignment })
  // Compared loosely, because the places come from fractions such as 33.1 that needn't be exact.
  const near = places.map((place) => place.map((length) => expect.closeTo(length)))
  expect([image, text].map((part) => [part.getX(), part.getY()])).toEqual(near)
})

test('in a long list, tiles with pictures stay higher than others, which a finger just hits', async () => {
  const { activityGame, image, text } = await withPicture()
  const stage = activityGame.getEngineGame()
  // A fitting height of 10 is far too small, so the lower bounds decide: the touch size for the
  // text, the least picture height for the picture.
  const [pictured, written] = [{ image }, { text }].map((item) => fitTileHeight(stage, [item], 300, 10))
  expect(written).toBe(stage.touchSize)
  expect(pictured).toBeGreaterThan(1.4 * stage.touchSize)
})

// The inner centre is at 100 + 50 = 150 and 100 + 0 = 100. Half of 20 by 10 leads to the corner
// 140, 95, and the offset of 5 lowers it to 140, 100.
test('a bounding box follows its object through what holds it', async () => {
  const { activityGame } = await withPicture()
  const outer = new ContainerObject({ activityGame, width: 200, height: 200 })
  const inner = outer.place(new ContainerObject({ activityGame, width: 20, height: 10 }), 50, 0)
  inner.setBoundingBoxOffsetXY(0, 5)
  outer.setXY(100, 100)
  expect(inner.getBoundingBox()).toEqual(new GameRectangle(140, 100, 20, 10))
  // Moving to the world keeps the object where it was seen: its own x and y turn from 50, 0 into
  // 150, 100, and it has no parent sprite any more.
  inner.addToWorld()
  expect([inner.getX(), inner.getY(), inner.getRootSpriteParent()]).toEqual([150, 100, undefined])
})

test('the left arrow pages "forward"', async () => {
  const { engine, activityGame } = await withPicture()
  const [forward, backward] = [vi.spyOn(activityGame, 'pageForward'), vi.spyOn(activityGame, 'pageBackward')]
  const bar = new GamePaginationBar({ activityGame, thisPage: 2, totalPages: 5 })
  // The names run against the label: the button called "Previous page" has to reach pageForward,
  // and pageBackward must stay untouched.
  await press('Previous page')
  expect([forward.mock.calls.length, backward.mock.calls.length]).toEqual([1, 0])
  expect([bar.pageForwardButton.getX(), bar.pageForwardButton.getRootSprite().element]).toEqual([
    -75,
    findButton('Previous page'),
  ])
  expect(listTexts(engine)).toContain('2 of 5')
})

test('rectangles that touch share their edge but no area', () => {
  const square = new GameRectangle(0, 0, 10, 10)
  // At x = 10 the squares share only an edge, and at 9 they overlap by one unit.
  const meets = (x: number) => square.intersects(new GameRectangle(x, 0, 10, 10))
  expect([meets(10), meets(9), square.containsPoint(10, 10), square.containsPoint(10, 11)]).toEqual([
    false,
    true,
    true,
    false,
  ])
})

test('a line follows the points that it holds, and is drawn once', async () => {
  const { engine, activityGame } = await withPicture()
  const startPoint = new GamePoint(5, 0)
  const across = new GameLine({ activityGame, endPoint: new GamePoint(10, 0) })
  const down = new GameLine({ activityGame, startPoint, endPoint: new GamePoint(5, 10) })
  expect(across.checkIntersection(down)).toEqual({ onLine1: true, onLine2: false })
  // The line keeps the point itself, not a copy. Its end at y = 0 only touched the other line,
  // which didn't count as being on it; at -1 the two really cross.
  startPoint.moveY(-1)
  expect(across.checkIntersection(down)).toEqual({ onLine1: true, onLine2: true })
  const before = engine.stage.world.children.length
  down.draw()
  down.draw()
  expect(engine.stage.world.children).toHaveLength(before + 1)
})
