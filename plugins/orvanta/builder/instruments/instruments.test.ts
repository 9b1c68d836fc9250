/*
 * Checks the instruments without a browser: which action a press finds, what that action's handler
 * gives back, and when the scales have numbers. `drag` ties the first two together, as it looks up
 * the action at the start of a drag and calls its handler once with the end. The boxes are turned
 * by 0.7 radians, so places are written in the instrument's upright drawing and go through
 * `toCard` before they are used. The last test renders whole components to markup and counts the
 * texts in it.
 */
import { createElement } from 'react'
import { renderToStaticMarkup } from 'react-dom/server'
import { expect, test } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import type { Component } from '#lesson/model/Component.ts'
import type { Card } from '#lesson/model/Lesson.ts'
import { CARD_MODES, type CardMode } from '#lesson/stage/card/modes.ts'
import { Transform } from '#lesson/stage/geometry/Transform.ts'
import { root } from '#strings/root.ts'
import { ACTIONS as COMPASS } from './Compass.tsx'
import { findAction, type InstrumentAction } from './findAction.ts'
import type { Phase, Properties } from './InstrumentActionBase.ts'
import Protractor, { ACTIONS as PROTRACTOR } from './Protractor.tsx'
import Ruler, { ACTIONS as RULER } from './Ruler.tsx'
import SetSquare, { ACTIONS as SET_SQUARE } from './SetSquare.tsx'

// The set square reads its name through a function, so filling `lang` after the imports have run
// is early enough for it.
Object.assign(lang, root)

type Place = [x: number, y: number]

/** All are turned, and places are given in their own drawing. */
const box = (w: number, h: number, rangle = 0.7) => new Transform({ x: 100, y: 50, w, h, rangle })
const INSTRUMENTS = {
  ruler: [RULER, box(600, 80)],
  protractor: [PROTRACTOR, box(320, 320)],
  compass: [COMPASS, box(150, 220)],
  setSquare: [SET_SQUARE, box(300, 300)],
} satisfies Record<string, [InstrumentAction[], Transform]>

/**
 * Presses at the scale 1 on a card of 800 by 600. The handler is called for one phase only, so a
 * test of the way from press to release needs a call for each phase.
 */
function drag(
  name: keyof typeof INSTRUMENTS,
  from: Place,
  to: Place,
  phase: Phase = 'up',
  properties: Properties = {},
) {
  const [actions, T] = INSTRUMENTS[name]
  const [start, end] = [from, to].map(([x, y]) => T.toCard({ x, y }))
  const grip = { T, properties, start: start!, card: { width: 800, height: 600 } }
  return findAction(actions, T, start!, 1).handler(end!, grip, phase)
}

const near = ({ x, y }: { x: number; y: number }) => ({ x: expect.closeTo(x), y: expect.closeTo(y) })

// The set square's box is 300 by 300. A press at 205, 200 is about 3.5 from the slanted side,
// within the edge's reach of 10, and about 40 from the centre of the rotate button, beyond its
// reach of 22. A press at 3, 292 reaches two edges, 3 from the left and 8 from the bottom, and the
// nearer one wins.
test.each([
  ['ruler', 300, -8, 1, 'annotateTop'],
  ['ruler', 300, 72, 1, 'annotateBot'],
  ['ruler', 300, 15, 1, 'move'],
  ['ruler', 480, 60, 1, 'resize'],
  ['ruler', 480, 55, 2, 'move'],
  ['ruler', 505, 40, 0.5, 'resize'],
  ['ruler', 480, 2, 0.4, 'annotateTop'],
  ['ruler', 12, 35, 1, 'toggleMetric'],
  ['ruler', 12, 37, 1, 'toggleStandard'],
  ['protractor', 160, 110, 1, 'remove'],
  ['protractor', 160, 60, 1, 'move'],
  ['protractor', 160, 10, 1, 'annotate'],
  ['compass', 160, 230, 1, 'annotate'],
  ['compass', 40, 200, 1, 'move'],
  ['setSquare', 205, 200, 1, 'annotateHyp'],
  ['setSquare', 3, 292, 1, 'annotateLeft'],
] as const)('on the %s a press at %d, %d at the scale %d means %s', (name, x, y, scale, action) => {
  const [actions, T] = INSTRUMENTS[name]
  expect(findAction(actions, T, T.toCard({ x, y }), scale).action).toBe(action)
})

// The last pair is the point that must not move, in fractions of the width and height. The set
// square's button is dragged onto its own pivot, which would leave nothing of it, so it stops at
// 100 by 100, the `smallest` of its action.
test.each([
  ['ruler', [480, 40], [580, 90], [700, 80], [0, 0]],
  ['ruler', [480, 40], [0, 40], [250, 80], [0, 0]],
  ['compass', [120, 22], [162, 0], [192, 220], [0, 1]],
  ['setSquare', [120, 150], [0, 300], [100, 100], [0, 1]],
  ['protractor', [192, 128], [212, 108], [380, 380], [0.5, 0.5]],
] as const)('the %s is resized from %j to %j', (name, from, to, size, [across, down]) => {
  // Compared on the card, because the same fractions lie elsewhere in the drawing once the size
  // has changed.
  const fixedOf = (T: Transform) => T.toCard({ x: across * T.w, y: down * T.h })
  const { T } = drag(name, [...from], [...to])
  expect([T?.w, T?.h]).toEqual(size)
  expect(fixedOf(T!)).toEqual(near(fixedOf(INSTRUMENTS[name][1])))
})

test('the set square turns around its right angle, and no instrument is carried off the card', () => {
  const [, before] = INSTRUMENTS.setSquare
  // From the pivot at 0, 300 the pointer goes from 210, -60 to 60, 210, which is exactly a quarter
  // turn clockwise, as y points down.
  const { T } = drag('setSquare', [210, 240], [60, 510])
  expect(T?.rangle).toBeCloseTo(0.7 + Math.PI / 2, 1)
  expect(T?.corners[3]).toEqual(near(before.corners[3]))
  // The ruler is gripped at its middle and pulled far past the card, so its centre ends on the
  // card's far corner.
  expect(drag('ruler', [300, 40], [9000, 40]).T?.center).toEqual(near({ x: 800, y: 600 }))
})

// Angles are those of the upright drawing, where -π/2 points straight up. The two pointers at y
// 300 lie below the half circle, so each is held at the end on its own side, 0.01 inside the arc.
test.each([
  [[200, 300], -0.01],
  [[120, 300], Math.PI + 0.01],
  [[160, 0], -Math.PI / 2],
] as const)('a half protractor holds a pointer at %j on its arc', (to, angle) => {
  const { point } = drag('protractor', [160, 0], [...to], 'move')
  // Takes off the 0.7 by which the box is turned.
  const turn = (point as { rangle: number }).rangle - 0.7
  // Cosine and sine are compared instead of the angle, so that -π + 0.01 would pass for π + 0.01.
  expect([Math.cos(turn), Math.sin(turn)]).toEqual([
    expect.closeTo(Math.cos(angle), 3),
    expect.closeTo(Math.sin(angle), 3),
  ])
})

test('a switch gives a changed copy, when it is let go', () => {
  // Frozen, so a handler that wrote to the properties it was given would throw here.
  const properties = Object.freeze({ showMetric: true, showStandard: true })
  expect(drag('ruler', [12, 24], [12, 24], 'down', properties)).toEqual({})
  expect(drag('ruler', [12, 24], [12, 24], 'up', properties).properties).toEqual({
    showMetric: false,
    showStandard: true,
  })
})

test.each([
  ['Protractor', Protractor],
  ['Ruler', Ruler],
  ['SetSquare', SetSquare],
])(
  '%s has its numbers wherever somebody may read them, and none in the thumbnails of a script’s hundreds',
  (_, Tool) => {
    const model = { id: 'tool', type: 'tool', blob: {}, styles: { width: 320, height: 320 } } as Component
    const settings = { cardId: 'card', width: 1280, height: 720, onComponentEvent: () => {}, getInk: () => undefined }
    // Splitting at `<text` gives one piece more than there are texts. The same model stands in the
    // card as often as `instruments` says, since here only the number of components matters.
    const countNumbers = (mode: CardMode, scaleFactor: number, instruments = 1) => {
      const cardModel = { id: 'card', components: Array.from({ length: instruments }, () => model) } as Card
      const view = { ...settings, mode, scaleFactor, model, cardModel }
      return renderToStaticMarkup(createElement(Tool, view)).split('<text').length - 1
    }
    // The board enlarges the few answers of a small group.
    expect(countNumbers(CARD_MODES.THUMB, 0.2)).toBeGreaterThan(3)
    // Same mode and scale as the line before. Only the 20 instruments on the card make the numbers
    // go, and either a larger scale or the learner's mode brings them back.
    expect(countNumbers(CARD_MODES.THUMB, 0.2, 20)).toBe(0)
    expect(countNumbers(CARD_MODES.THUMB, 0.5, 20)).toBeGreaterThan(3)
    expect(countNumbers(CARD_MODES.LEARNER, 0.2, 20)).toBeGreaterThan(3)
  },
)
