/*
 * Tests the move functions by running single drags and looking at the component that comes back.
 * Each drag gets a start and a current point on the card, and the results are compared as numbers
 * in the styles and blob or as places seen on the card. Resizing, moving the pivot, moving a
 * vertex and cropping are repeated for boxes that are turned, mirrored and given another origin,
 * because there a mistake between frame and card coordinates shows.
 */
import { describe, expect, test } from 'vitest'
import { deepcopy } from '#foundation/utils/deepcopy.ts'
import type { Component, ComponentBlob, ComponentStyles, Restrictors } from '../../../model/Component.ts'
import { shapeVertices } from '../../geometry/connectedLines.ts'
import type { Point } from '../../geometry/Point.ts'
import { transformOf } from '../../geometry/ShapePaths.ts'
import { frameOf } from '../frames.ts'
import type { Guide, InteractionContext, MoveFunction } from '../interaction.ts'
import { cropBy, wholePicture } from './crop.ts'
import { moveLineEnd } from './moveLineEnd.ts'
import { movePivot } from './movePivot.ts'
import { moveVertex } from './moveVertex.ts'
import { HANDLES, type Handle, resizeBy } from './resize.ts'
import { completeRotation, rotate } from './rotate.ts'
import { moveSpotlight, resizeSpotlight } from './spotlight.ts'
import { translate } from './translate.ts'

const at = (x: number, y: number): Point => ({ x, y })
/**
 * Turning a frame leaves rounding errors, so places are compared to two decimals.
 */
const near = ({ x, y }: Point) => ({ x: expect.closeTo(x, 2), y: expect.closeTo(y, 2) })

/**
 * Unless told otherwise the box reaches from 100 to 300 across and from 100 to 200 down, with its
 * centre at 200, 150. The expected numbers below rest on this.
 */
function box(styles: ComponentStyles = {}, blob: ComponentBlob = {}, type = 'shape'): Component {
  return { id: 'a', type, blob, styles: { left: 100, top: 100, width: 200, height: 100, ...styles } }
}
const limited = (restrictors: Restrictors) => box({}, { actions: { restrictors } })

function drag(
  move: MoveFunction,
  component: Component,
  from: Point,
  to: Point,
  more: Partial<InteractionContext> = {},
) {
  const context = { inBuilder: true, startPointInCardSpace: from, currentPointInCardSpace: to, ...more }
  // Move functions write into the components they are given. The copy keeps the original as it
  // was, so a test can compare the two.
  return move({ ...context, selectedComponents: [deepcopy(component)] })[0]!
}

/** Where a handle of the component's frame is seen. */
function handleOf(component: Component, [across, down]: readonly number[]): Point {
  // Places are fractions of the frame: 0, 0 is its top left corner and 1, 1 its bottom right,
  // before turning and mirroring.
  const frame = frameOf(component)
  return frame.toCard(at(across! * frame.w, down! * frame.h))
}

/**
 * Plain, turned and mirrored once, and turned and mirrored both ways about a point away from the
 * middle.
 */
const POSES: ComponentStyles[] = [
  {},
  { transform: 'rotate(30deg) scaleX(-1)' },
  { transform: 'rotate(200deg) scaleX(-1) scaleY(-1)', 'transform-origin': '20% 90%' },
]

describe('moving', () => {
  test.each<[string, Restrictors, boolean, number[]]>([
    ['freely', {}, false, [131, 149]],
    ['not at all when anchored', { anchorMove: true }, false, [100, 100]],
    ['although anchored in the builder', { anchor: true }, true, [131, 149]],
    ['along one axis', { axisX: true }, true, [131, 100]],
    ['by a grid that snaps the pointer', { snapToGrid: 20 }, true, [140, 140]],
    ['without a grid whose step is 0', { snapToGrid: 0 }, true, [131, 149]],
  ])('%s', (_, restrictors, inBuilder, place) => {
    // The drag starts on the box's corner, so pointer and corner share their coordinates. With a
    // step of 20, 131 and 149 both come to 140.
    const { left, top } = drag(translate, limited(restrictors), at(100, 100), at(131, 149), { inBuilder }).styles
    expect([left, top]).toEqual(place)
  })

  const guide = (value: number, more: Partial<Guide> = {}): Guide => ({
    value,
    inner: false,
    source: 'b',
    from: 0,
    to: 10,
    ...more,
  })
  test.each<[string, Guide[], number, number]>([
    ['a guide nearer than 5', [guide(104.9)], 104.9, 1],
    ['none at 5', [guide(105)], 100, 0],
    ['none of its own', [guide(102, { source: 'a' })], 100, 0],
    ['no centre guide by an edge', [guide(102, { inner: true })], 100, 0],
    ['that of its right edge before the others', [guide(303), guide(202, { inner: true }), guide(101)], 103, 3],
  ])('snaps to %s', (_, xGuides, left, active) => {
    // The pointer stands still, so any change of place comes from snapping. In the last case the
    // right edge at 300 is drawn to 303 and left becomes 103, although the centre and the left
    // edge have nearer guides; all three guides still count as active. An active guide is
    // stretched to 200, the box's bottom.
    const { styles } = drag(translate, box(), at(0, 0), at(0, 0), { guides: { xGuides } })
    expect([styles.left, xGuides.filter((one) => one.active && one.to === 200).length]).toEqual([left, active])
  })

  test('a line keeps its direction', () => {
    // The first end lies to the right of the second, so ends rebuilt from the box's left and right
    // would come out swapped.
    const line = box({ x1: 300, y1: 100, x2: 100, y2: 200 }, { url: 'pointer' })
    expect(drag(translate, line, at(0, 0), at(10, 20)).styles).toMatchObject({ x1: 310, y1: 120, x2: 110, y2: 220 })
  })
})

describe('turning', () => {
  // The pointer runs on a circle of radius 90 about the box's centre, so the difference of two
  // angles is the turn asked for.
  const around = (angle: number) => at(200 + 90 * Math.cos(angle), 150 + 90 * Math.sin(angle))

  test.each([
    [Math.PI / 2 + 0.09, Math.PI / 2],
    [Math.PI / 2 + 0.11, Math.PI / 2 + 0.11],
    [-0.5, 2 * Math.PI - 0.5],
  ])('by %d comes to %d in the builder', (turn, angle) => {
    // Angles are in radians. 0.09 off a quarter turn snaps to it and 0.11 doesn't, while a
    // negative turn is given as its positive equal below a full one.
    expect(transformOf(drag(rotate, box(), around(0), around(turn))).rangle).toBeCloseTo(angle)
  })

  test('one way only: a step back and a leap count for nothing, and it goes on from where it is', () => {
    let shape = limited({ rotateClockwise: true })
    const angles = [0.1, 0.5, 0.2, 1.5, 1.7].map((turn) => {
      // Just the blob passes from step to step and the styles start afresh, so the progress of the
      // turn has to be kept in the blob.
      shape = drag(rotate, box({}, shape.blob), around(0), around(turn), { inBuilder: false })
      return Number(transformOf(shape).rangle.toFixed(2))
    })
    // The step back to 0.2 leaves 0.5, and so does the leap to 1.5. The next step counts from
    // where the pointer then is: 1.7 less 1.5 adds 0.2 and gives 0.7.
    expect(angles).toEqual([0.1, 0.5, 0.5, 0.5, 0.7])
    // Completing the turn must remove that progress from the blob and leave the restrictors.
    expect(Object.keys(completeRotation({ movingComponents: [shape] })[0]!.blob)).toEqual(['actions'])
  })
})

describe.each(POSES)('of a box with %j', (pose) => {
  test.each(Object.entries<Handle>(HANDLES))('%s leaves the opposite side where it is', (_, handle) => {
    const shape = box(pose)
    const opposite = handle.map((place) => 1 - place)
    // Pulls the handle outwards by 0.4 of the size: a place of 1 becomes 1.4 and 0 becomes -0.4.
    // The middle of a side, 0.5, stays, so a side handle pulls along one axis.
    const goal = handleOf(
      shape,
      handle.map((place) => 0.5 + (place - 0.5) * 1.8),
    )
    const resized = drag(resizeBy(handle), shape, handleOf(shape, handle), goal)
    expect([handleOf(resized, opposite), handleOf(resized, handle)]).toEqual([
      near(handleOf(shape, opposite)),
      near(goal),
    ])
    expect(resized.styles.transform).toBe(pose.transform)
  })

  test('the pivot goes under the pointer and nothing jumps', () => {
    const shape = box(pose)
    // At 20 and 80 in a frame of 200 by 100 the goal is well over 5 from every side and middle, so
    // the pivot doesn't snap.
    const goal = handleOf(shape, [0.1, 0.8])
    const { center, corners } = transformOf(drag(movePivot, shape, goal, goal))
    expect([center, ...corners]).toEqual([goal, ...transformOf(shape).corners].map(near))
  })

  test('one vertex moves and the others stay', () => {
    const shape = box(pose, { url: 'triangle' })
    const [first, ...rest] = shapeVertices(shape)
    // Only the difference of the two points counts, so the drag need not start on the vertex.
    const edited = drag(moveVertex(0), shape, at(0, 0), at(-150, -40))
    expect(shapeVertices(edited)).toEqual([at(first!.x - 150, first!.y - 40), ...rest].map(near))
    expect([edited.blob.url, edited.styles.polylineClosed]).toEqual(['polyline', true])
  })

  test('cropping leaves the picture where it is, and gives back no more than all of it', () => {
    const picture = box(pose, {}, 'image')
    // Cuts a quarter off the left and half off the top, as seen in the frame.
    const cut = drag(cropBy(HANDLES.TL), picture, handleOf(picture, [0, 0]), handleOf(picture, [0.25, 0.5]))
    const { left, top } = wholePicture(cut)
    expect(frameOf(cut).toCard(at(left, top))).toEqual(near(handleOf(picture, [0, 0])))
    // Both posed pictures are mirrored across, so the quarter cut on the seen left is the right of
    // the file: 1 - 0.25 - 0.75 leaves a left of 0.
    expect(cut.blob.crop).toMatchObject({
      left: expect.closeTo(pose.transform ? 0 : 0.25),
      width: expect.closeTo(0.75),
    })
    // Pulls five sizes past the corner, far more than was cut; the edges must stop at the whole
    // picture.
    const uncut = drag(cropBy(HANDLES.TL), cut, handleOf(cut, [0, 0]), handleOf(cut, [-5, -5]))
    expect(transformOf(uncut).corners).toEqual(transformOf(picture).corners.map(near))
  })
})

test.each<[string, Component, Point, Partial<InteractionContext>, number[]]>([
  ['stops at the least size', box(), at(-900, -900), {}, [10, 10]],
  ["keeps a picture's ratio", box({}, {}, 'image'), at(200, 10), {}, [400, 200]],
  [
    'does nothing where that is forbidden',
    limited({ anchorResize: true }),
    at(50, 50),
    { inBuilder: false },
    [200, 100],
  ],
])('a corner %s', (_, component, way, context, size) => {
  // The picture of 200 by 100 is pulled by 200 across and 10 down. The larger change, a doubling,
  // rules both sides and gives 400 by 200.
  const { width, height } = drag(resizeBy(HANDLES.BR), component, at(0, 0), way, context).styles
  expect([width, height]).toEqual(size)
})

test("a line's end joins the vertex that it is dropped near, and parts when it is dragged away", () => {
  const line = box({ x1: 100, y1: 100, x2: 300, y2: 200 }, { url: 'line' })
  const joinPoints = [{ ...at(400, 50), shape: 'b', vertex: 2 }]
  // The end lands 8 across and 5 down from the vertex, about 9.4 away and within the 16 for
  // joining, so it takes the vertex's exact place.
  const joined = drag(moveLineEnd('Head'), line, at(300, 200), at(392, 55), { joinPoints })
  expect(joined).toMatchObject({
    styles: { x2: 400, y2: 50, top: 50, width: 300 },
    blob: { joinHead: 'b', joinHeadVert: 2 },
  })
  // Parting must delete both join entries, not empty them, hence the exact comparison of the blob.
  expect(drag(moveLineEnd('Head'), joined, at(400, 50), at(500, 300), { joinPoints }).blob).toEqual({ url: 'line' })
})

test('a spotlight is sized from its centre wherever its cover lies, and stays on the cover', () => {
  const cover = box({}, { spotlightX: 50, spotlightY: 50, spotlightRadius: 10 }, 'revealer')
  // The cover starts at 100, 100, so the spotlight's centre is at 150, 150 on the card. The
  // pointer is 30 across and 40 down from it, which makes a radius of 50.
  expect(drag(resizeSpotlight, cover, at(0, 0), at(180, 190)).blob.spotlightRadius).toBe(50)
  // Across, 50 and 20 give 70; up, 50 less 500 would leave the cover and is held at 0.
  expect(drag(moveSpotlight, cover, at(0, 0), at(20, -500)).blob).toMatchObject({ spotlightX: 70, spotlightY: 0 })
})
