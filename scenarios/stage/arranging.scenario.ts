/*
 * Stories about arranging things on the stage with mouse, finger and keyboard, checked mainly
 * against what the school has stored. A story stores a lesson, opens the stage and acts at places
 * given in the card's own units, which onCard turns into places on the page. A change reaches the
 * school some time after the gesture, so storedComponents is polled until it matches. Where
 * handles and pictures stand is read from the page instead, after turning, flipping and zooming
 * have had their effect.
 */
import type { Locator, Page } from 'playwright-core'
import type { Component, ComponentStyles, NewComponent } from '#lesson/model/Component.ts'
import { endsOf } from '#lesson/stage/controls/moves/moveLineEnd.ts'
import { shapeVertices } from '#lesson/stage/geometry/connectedLines.ts'
import { expect, findBarriers, scenario, takePicture } from '../support/harness.ts'
import { presentToClass } from '../support/presenting.ts'
import {
  cardOn,
  componentOn,
  mouseDrag,
  onCard,
  openStage,
  storedComponents,
  storeLesson,
} from '../support/stagePage.ts'
import { Fingers, fingerDrag, pointOf, tap } from '../support/touch.ts'

const shape = (id: string, url: string, styles: ComponentStyles): NewComponent => ({
  id,
  type: 'shape',
  blob: { url },
  styles: { fill: '#f2a93b', stroke: '#22202e', strokeWidth: 3, ...styles },
})

const handle = (page: Page, role: string): Locator => page.locator(`[data-anchor-role="${role}"]`)
const entry = (page: Page, name: string) => page.getByRole('menuitem', { name })
/**
 * Precision 0 means less than half a pixel off in either direction, which allows for fractions in
 * the layout but not for a visible shift.
 */
const near = ({ x, y }: { x: number; y: number }) => ({ x: expect.closeTo(x, 0), y: expect.closeTo(y, 0) })

async function choose(page: Page, ...names: string[]): Promise<void> {
  await page.getByRole('button', { name: 'More actions' }).click()
  for (const name of names) await entry(page, name).click()
}

scenario('a turned and flipped rectangle is sized from its opposite corner', async ({ visit }) => {
  const page = await visit({ as: 'teacher', touch: true })
  const lesson = await storeLesson(page, [shape('box', 'rect', { left: 280, top: 220, width: 240, height: 160 })])
  const stored = async () => (await storedComponents(page, lesson))[0]!.styles
  await openStage(page, lesson)
  await componentOn(page, 'box').click()

  // The box runs from 280 to 520 and from 220 to 380, so 400, 300 is its middle. The knob stands
  // straight above it at a distance of reach.
  const [centre, knob] = [await onCard(page, 400, 300), await pointOf(handle(page, 'rotate-anchor'))]
  const reach = centre.y - knob.y
  await page.mouse.move(knob.x, knob.y)
  await page.mouse.down()
  // The point at the same distance, 30° clockwise from the top: sin 30° = 1/2 sideways and cos 30°
  // = √3/2 upwards.
  await page.mouse.move(centre.x + reach / 2, centre.y - (reach * Math.sqrt(3)) / 2, { steps: 5 })
  await page.getByText('30°').waitFor()
  await page.mouse.up()
  await page.getByRole('button', { name: 'More actions' }).click()
  await entry(page, 'Rotate and flip').click()
  await takePicture(page, 'stage/context menu')
  const [button, menu] = [
    await pointOf(handle(page, 'context-menu-anchor')),
    await pointOf(page.getByRole('menu').first()),
  ]
  expect(Math.abs(menu.x - button.x), 'the menu is at its button').toBeLessThan(200)
  expect(await findBarriers(page)).toEqual([])
  await entry(page, 'Flip horizontally').click()
  // The order matters: CSS applies the last function first, so the box is mirrored along its own
  // axis and then turned. The other way round it would lean to the opposite side.
  await expect.poll(async () => (await stored()).transform).toMatch(/rotate.*scaleX\(-1\)/)

  const [fixed, corner] = [
    await pointOf(handle(page, 'resize-anchor-TL')),
    await pointOf(handle(page, 'resize-anchor-BR')),
  ]
  const goal = { x: corner.x + 90, y: corner.y + 40 }
  // A finger that is 15 pixels off still has the handle.
  await fingerDrag(page, { x: corner.x + 15, y: corner.y }, { x: goal.x + 15, y: goal.y })
  await expect.poll(async () => (await stored()).width).toBeGreaterThan(260)
  // The box turns about its middle, and the middle moves as the box grows. Its place has to be
  // corrected along with its size, or this opposite corner would drift away.
  expect(await pointOf(handle(page, 'resize-anchor-TL'))).toEqual(near(fixed))
  expect(await pointOf(handle(page, 'resize-anchor-BR'))).toEqual(near(goal))
  const middle = { x: (fixed.x + goal.x) / 2, y: (fixed.y + goal.y) / 2 }
  expect(await pointOf(componentOn(page, 'box'))).toEqual(near(middle))
})

scenario('mouse and finger have what they are on, beside a handle, a text or a ruler too', async ({ visit }) => {
  const page = await visit({ as: 'teacher', touch: true })
  const boxes: Record<string, number[]> = {
    square: [100, 100, 150, 150],
    ball: [260, 100, 150, 150],
    map: [100, 400, 240, 100],
    key: [340, 400, 80, 100],
    name: [110, 420, 220, 60],
    dot: [600, 400, 30, 30],
    shelf: [100, 260, 150, 40],
    line: [450, 150, 200, 0],
    sum: [530, 160, 40, 40],
    ruler: [450, 480, 250, 60],
  }
  const placed = (id: string, url: string) => {
    const [left, top, width, height] = boxes[id]!
    return shape(id, url, { left, top, width, height })
  }
  const word = (id: string): NewComponent => ({ ...placed(id, ''), type: 'text', blob: { content: `<p>${id}</p>` } })
  const lesson = await storeLesson(page, [
    placed('square', 'rect'),
    placed('ball', 'circle'),
    placed('map', 'rect'),
    placed('key', 'rect'),
    placed('dot', 'circle'),
    placed('shelf', 'rect'),
    placed('line', 'line'),
    word('name'),
    word('sum'),
    { ...placed('ruler', ''), type: 'tool', blob: { toolType: 'ruler' } },
  ])
  const stored = async () => {
    // Rounded to tens, so small fractions from the gesture don't matter while a drag of 50 still
    // shows. A scribble's id isn't known beforehand, so it is listed by its type.
    const inTens = ({ left, top, width, height }: ComponentStyles) =>
      [left, top, width, height].map((length) => 10 * Math.round(Number(length) / 10))
    const components = await storedComponents(page, lesson)
    return Object.fromEntries(
      components.map(({ id, type, styles }) => [type === 'scribble' ? type : id, inTens(styles)]),
    )
  }
  await openStage(page, lesson)
  const on = (id: string) => componentOn(page, id)
  const pen = page.getByRole('button', { name: 'Pen', exact: true })

  // Each row gives the gesture, what is clicked first, where the drag starts and what has changed
  // once it has gone 50 down. At 225, 494 the pointer is on the map, 14 below the chosen text's
  // lower edge at 480: the mouse moves the map from 400 to 450, while the finger still has the
  // text's handle and makes it 60 + 50 = 110 high. At 246, 246 both move the square, although the
  // chosen ball's corner is near.
  for (const [drag, chosen, x, y, change] of [
    [mouseDrag, on('ball'), 246, 246, { square: [100, 150, 150, 150] }],
    [fingerDrag, on('ball'), 246, 246, { square: [100, 150, 150, 150] }],
    [mouseDrag, on('name'), 225, 494, { map: [100, 450, 240, 100] }],
    [fingerDrag, on('name'), 225, 494, { name: [110, 420, 220, 110] }],
    [fingerDrag, on('name'), 220, 475, { name: [110, 420, 220, 110] }],
    [fingerDrag, on('dot'), 615, 415, { dot: [600, 450, 30, 30] }],
    [fingerDrag, on('dot'), 550, 150, { line: [450, 200, 200, 0] }],
    [mouseDrag, on('dot'), 334, 410, { map: [100, 450, 240, 100] }],
    [fingerDrag, on('square'), 192, 249, { square: [100, 100, 150, 200] }],
    [fingerDrag, on('key'), 324, 410, { map: [100, 450, 240, 100] }],
    [fingerDrag, pen, 575, 460, { scribble: expect.anything() }],
  ] as const) {
    await chosen.click()
    await drag(page, await onCard(page, x, y), await onCard(page, x, y + 50))
    await expect.poll(stored).toEqual({ ...boxes, ...change })
    // Undoing puts the lesson back, so the next row starts from the same boxes.
    await page.keyboard.press('Control+z')
    await expect.poll(stored).toEqual(boxes)
  }
})

scenario(
  'an arrow follows the shapes that it is joined to; they are grouped, copied and pasted, and all is undone',
  async ({ visit }) => {
    const page = await visit({ as: 'teacher' })
    const lesson = await storeLesson(page, [
      shape('left', 'rect', { left: 80, top: 100, width: 140, height: 100 }),
      shape('right', 'triangle', { left: 520, top: 180, width: 140, height: 120 }),
      shape('arrow', 'pointer', { left: 300, top: 400, width: 150, height: 60, x1: 300, y1: 400, x2: 450, y2: 460 }),
    ])
    const stored = () => storedComponents(page, lesson)
    const byId = async () => Object.fromEntries((await stored()).map((component) => [component.id, component]))
    const drag = async (from: [number, number], to: [number, number]) =>
      mouseDrag(page, await onCard(page, ...from), await onCard(page, ...to))
    /** What the school holds after each step, the first being none. */
    const states: Component[][] = [await stored()]
    // Waits until the school holds the result before it keeps a copy, so that states gets one
    // entry for each step that is undone at the end.
    async function step(
      act: () => Promise<unknown>,
      isDone: (now: Record<string, Component>) => unknown,
    ): Promise<void> {
      await act()
      await expect.poll(async () => Boolean(isDone(await byId()))).toBe(true)
      states.push(await stored())
      // A browser may put off a page's timers until it has drawn, and nobody presses the next key before that.
      await page.evaluate(() => new Promise((resolve) => setTimeout(resolve)))
    }
    await openStage(page, lesson)

    // A drag that ends where it began is a click. It lands in the middle of the arrow, between
    // 300, 400 and 450, 460, and chooses it.
    await drag([375, 430], [375, 430])
    // The end is let go 4 off the rectangle's corner at 220, 200, near enough to be caught. The
    // other end goes the same way to the triangle's lower left corner, 520, 300.
    await step(
      () => drag([300, 400], [224, 196]),
      ({ arrow }) => arrow!.blob.joinTail === 'left',
    )
    await step(
      () => drag([450, 460], [524, 296]),
      ({ arrow }) => arrow!.blob.joinHead === 'right',
    )
    await takePicture(page, 'stage/joined arrow')

    await componentOn(page, 'left').click()
    await componentOn(page, 'right').click({ modifiers: ['Shift'] })
    await step(
      () => drag([150, 150], [190, 330]),
      ({ left }) => Number(left!.styles.top) > 250,
    )
    const { left, right, arrow } = await byId()
    // The arrow wasn't among the chosen shapes, so its ends have to follow by themselves. The
    // joint's number picks the corner in shapeVertices at which each end must now lie.
    const joints = [shapeVertices(left!)[arrow!.blob.joinTailVert!]!, shapeVertices(right!)[arrow!.blob.joinHeadVert!]!]
    expect([endsOf(arrow!), Number(right!.styles.top) > 330]).toEqual([joints.map(near), true])

    // A drag that starts on the bare card takes in all three. The group then adds a component of
    // its own, 3 + 1 = 4, and the paste doubles that to 8.
    await drag([20, 20], [780, 580])
    await takePicture(page, 'stage/several selected')
    const count = (all: Record<string, Component>) => Object.keys(all).length
    await step(
      () => page.keyboard.press('Control+g'),
      (all) => count(all) === 4,
    )
    await page.keyboard.press('Control+c')
    await step(
      () => page.keyboard.press('Control+v'),
      (all) => count(all) === 8,
    )
    // The pasted copy lies 15 below its original and the key moves it up by 20: from a top of 280
    // it goes to 295 and then 275. The original must stay where it was.
    await step(
      () => page.keyboard.press('Shift+ArrowUp'),
      (all) => Object.values(all).some(({ styles }) => styles.top === Math.trunc(Number(left!.styles.top) + 15) - 20),
    )
    expect((await byId()).left!.styles).toEqual(left!.styles)

    // The newest state is what is there now, so it is left out; each undo must lead to the state
    // before, down to the lesson as it was stored.
    for (const state of states.toReversed().slice(1)) {
      await page.keyboard.press('Control+z')
      await expect.poll(async () => (await stored()).map(lookOf).sort()).toEqual(state.map(lookOf).sort())
    }
  },
)

/**
 * Entries are sorted because their order says nothing. Fields other than id, styles and blob are
 * not compared.
 */
const lookOf = ({ id, styles, blob }: Component) =>
  JSON.stringify([id, Object.entries(styles).sort(), Object.entries(blob).sort()])

scenario('a finger on a phone moves, sizes and reshapes; a cancelled touch puts all back', async ({ visit }) => {
  const page = await visit({ as: 'teacher', screen: 'phone', touch: true })
  const lesson = await storeLesson(page, [shape('tile', 'rect', { left: 100, top: 150, width: 300, height: 220 })])
  const stored = async () => (await storedComponents(page, lesson))[0]!
  await openStage(page, lesson)

  // The tile hasn't been chosen before, so one drag must both take and move it: 100 + 70 = 170.
  // The corner then goes to 550, which gives a width of 550 - 170 = 380.
  await fingerDrag(page, await onCard(page, 250, 260), await onCard(page, 320, 300))
  await expect.poll(async () => (await stored()).styles.left).toBeCloseTo(170, 0)
  await fingerDrag(page, handle(page, 'resize-anchor-BR'), await onCard(page, 550, 500))
  await expect.poll(async () => (await stored()).styles.width).toBeCloseTo(380, 0)

  const [before, fingers] = [await componentOn(page, 'tile').boundingBox(), await Fingers.on(page)]
  await fingers.press(await onCard(page, 350, 350))
  await fingers.slide(await onCard(page, 350, 350), await onCard(page, 200, 200))
  // Shows that the slide did move the tile; otherwise the check after the cancel would also pass
  // for a gesture that did nothing.
  await expect.poll(() => componentOn(page, 'tile').boundingBox()).not.toEqual(before)
  await fingers.cancel()
  await expect.poll(() => componentOn(page, 'tile').boundingBox()).toEqual(before)

  await tap(page, page.getByRole('button', { name: 'More actions' }))
  await takePicture(page, 'stage/context menu on a phone')
  await tap(page, entry(page, 'Edit points'))
  await fingerDrag(page, handle(page, 'vertex-anchor').first(), await onCard(page, 60, 60))
  await expect.poll(async () => (await stored()).blob.url).toBe('polyline')
})

scenario('a pasted picture is white where it was clear, and is cropped without a jump', async ({ visit }) => {
  const page = await visit({ as: 'teacher' })
  const lesson = await storeLesson(page, [])
  await openStage(page, lesson)
  await page.keyboard.press('Control+c')
  await page.evaluate(async () => {
    // The circle has a radius of 130 around 200, 150, so the corners stay clear; an angle of 7 is
    // more than a full turn of 2π.
    const context = new OffscreenCanvas(400, 300).getContext('2d')!
    context.fillStyle = 'teal'
    context.arc(200, 150, 130, 0, 7)
    context.fill()
    const clipboardData = new DataTransfer()
    clipboardData.items.add(new File([await context.canvas.convertToBlob()], 'ball.png', { type: 'image/png' }))
    document.activeElement!.dispatchEvent(
      new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }),
    )
  })
  const stored = async () => (await storedComponents(page, lesson))[0]
  await expect.poll(async () => (await stored())?.styles.width).toBe(400)
  const picture = componentOn(page, (await stored())!.id).locator('img')
  const cornerColor = () =>
    picture.evaluate((image: HTMLImageElement) => {
      // Only the picture's first pixel fits on this canvas. It reads as four zeros while the
      // corner is clear; opaque white is 255 four times.
      const context = new OffscreenCanvas(1, 1).getContext('2d')!
      context.drawImage(image, 0, 0)
      return [...context.getImageData(0, 0, 1, 1).data]
    })
  // The picture loads once more from the school when its upload is done.
  await expect.poll(cornerColor).toEqual([255, 255, 255, 255])

  const whole = await pointOf(picture)
  await choose(page, 'Crop')
  // The picture is 400 by 300 with its corner at 200, 150. A crop handle at 500, 300 leaves 300 of
  // 400 and 150 of 300, that is 0.75 and 0.5.
  await mouseDrag(page, await pointOf(handle(page, 'crop-anchor-BR')), await onCard(page, 500, 300))
  await expect
    .poll(async () => (await stored())!.blob.crop)
    .toMatchObject({ width: expect.closeTo(0.75), height: expect.closeTo(0.5) })
  expect(await pointOf(picture)).toEqual(near(whole))
  await takePicture(page, 'stage/cropping')
})

scenario(
  'on a zoomed card a trembling tap moves nothing, and two fingers, the wheel or the mouse move the card',
  async ({ visit, school }) => {
    const page = await visit({ as: 'teacher', touch: true })
    const lesson = await storeLesson(page, [shape('low', 'rect', { left: 300, top: 20, width: 200, height: 160 })])
    await presentToClass(page, school, lesson)
    await tap(page, page.getByRole('button', { name: 'Zoom' }).first())
    await page.getByRole('slider').fill('200')
    await page.keyboard.press('Escape')
    const card = async () => (await cardOn(page).boundingBox())!
    const before = await card()
    const fingers = await Fingers.on(page)
    // Its top is out of sight.
    const press = { x: before.x + 800, y: Math.max(before.y + 330, 20) }
    await fingers.press(press)
    // Six pixels are trembling, not a drag, so the card stays. Only when the finger lifts does the
    // card come down, and the stored top of 20 shows that the shape hasn't been moved.
    await fingers.slide(press, { x: press.x + 6, y: press.y }, 3)
    expect(await card()).toEqual(before)
    await fingers.lift()
    await expect.poll(async () => (await card()).y).toBeGreaterThan(before.y)
    const [box] = await storedComponents(page, lesson)
    expect(box!.styles.top).toBe(20)

    const shown = await card()
    await fingers.press({ x: 600, y: 300 }, { x: 700, y: 300 })
    await fingers.move({ x: 500, y: 250 }, { x: 600, y: 250 })
    await fingers.lift()
    const way = async () => {
      const moved = await card()
      return [moved.x - shown.x, moved.y - shown.y].map(Math.round)
    }
    await expect.poll(way).toEqual([-100, -50])
    await page.mouse.move(600, 300)
    await page.mouse.wheel(40, -30)
    // The card goes against the wheel's numbers, counted on from the two fingers' move: -100 - 40
    // = -140 and -50 + 30 = -20.
    await expect.poll(way).toEqual([-140, -20])
    // Beside the shape the mouse has the card itself: 60 right and 20 up lead to -140 + 60 = -80
    // and -20 - 20 = -40.
    const besideShape = (await componentOn(page, 'low').boundingBox())!.x - 80
    await page.mouse.move(besideShape, 300)
    await page.mouse.down()
    await page.mouse.move(besideShape + 60, 280, { steps: 3 })
    await page.mouse.up()
    await expect.poll(way).toEqual([-80, -40])
  },
)
