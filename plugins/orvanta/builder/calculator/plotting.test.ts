/*
 * Checks the way from a typed line to its picture without rendering: reading text, writing
 * numbers, tracing curves, moving the view and laying sheets under it. The drawing tests share one
 * graph size and start from a span of 20 units.
 */
import { expect, test } from 'vitest'
import { drawSheet, sheetUnder } from './graphSheet.ts'
import { readGraphState } from './graphState.ts'
import { HOME_VIEW, moveView, roundStep } from './graphView.ts'
import { formatNumber, readLine } from './readLine.ts'
import { traceCurve } from './traceCurve.ts'

// Precedence shows in the results: '1/2x' is half of x, '-x²' negates the square, and '2^-x × 16 ÷
// 4 − 1' gives 0.125 × 16 ÷ 4 − 1 = −0.5.
test.each([
  ['y=2x^2-3', 15],
  ['(x+1)(x-1)', 8],
  ['x(x+1)^2', 48],
  ['1/2x', 1.5],
  ['-x²', -9],
  ['2^-x × 16 ÷ 4 − 1', -0.5],
  ['xsqrt(x+1)abs(-2)', 12],
  ['Y = 2πx/pi', 6],
  ['y=7', 7],
])('%s is %d at 3', (text, value) => {
  expect(readLine(text).curve?.(3)).toBeCloseTo(value)
})

test.each([
  ['log(100)', 'radians', 2],
  ['ln(exp(2))', 'radians', 2],
  ['2e-1', 'radians', 2 * Math.E - 1],
  ['2,5 + 0,125', 'radians', 2.625],
  ['sin(π)', 'radians', 0],
  ['cos(90)', 'degrees', 0],
  ['arctan(1)', 'degrees', 45],
] as const)('%s in %s has the value %d', (text, unit, value) => {
  // Compared exactly, so the sine of π must be a plain 0 with no trace of rounding, and a value
  // comes with neither curve nor fault. '2e-1' is 2 times e less 1, not 0.2.
  expect(readLine(text, unit)).toEqual({ value })
})

// No fixed cut-off would do: 0.3-0.2-0.1 leaves about −2.8×10^−17 in floating point and must show
// 0, yet the far smaller 7.6×10^−34 must survive.
test.each([
  ['123456×123456', '15241383936'],
  ['-2^40', '−1099511627776'],
  ['2^60', '1.152921505×10^18'],
  ['5×10^20', '5×10^20'],
  ['6.6×10^-34', '6.6×10^−34'],
  ['2÷3', '0.6666666667'],
  ['0.3-0.2-0.1', '0'],
  ['10.1-10-0.1', '0'],
  ['sqrt(2)^2-2', '0'],
  ['1000000000001-1000000000000', '1'],
  ['6.6×10^-34+10^-34', '7.6×10^−34'],
])('%s is shown as %s', (text, shown) => {
  expect(formatNumber(readLine(text).value!)).toBe(shown)
})

test.each([
  ['x.constructor', 'unknown'],
  ['f(y)=y', 'unknown'],
  ['import("fs")', 'unknown'],
  ['[1,2]', 'unknown'],
  ['3,125', 'unknown'],
  ['x # 2', 'unknown'],
  ['x=3', 'equation'],
  ['y=y', 'equation'],
  ['sin x', 'brackets'],
  ['2+', 'incomplete'],
  ['y=', 'incomplete'],
  ['sin()', 'incomplete'],
  ['(x', 'incomplete'],
  ['1.2.3', 'incomplete'],
  ['1/0', 'noValue'],
  ['tan(π/2)', 'noValue'],
  ['('.repeat(5000), 'tooLong'],
])('%s is refused', (text, fault) => {
  expect(readLine(text)).toMatchObject({ fault })
})

/**
 * With a span of 20 the shorter side gives 25 pixels a unit, so x runs from −10 to 10 and y from
 * −12 to 12.
 */
const SIZE = { width: 500, height: 600 }

test.each([
  ['1/x', [-10, 0, 0, 10]],
  ['1/(x-0.013)', [-10, 0, 0, 10]],
  ['tan(x/4)', [-10, -6.3, -6.3, 6.3, 6.3, 10]],
  ['abs(x-1.01)/(x-1.01)', [-10, 1, 1, 10]],
  ['sqrt(25.1-x^2)', [-5, 5]],
  ['1000x', [-10, 10]],
  ['sqrt(-1-x^2)', []],
])('the pieces of %s begin and end at %j', (text, ends) => {
  const pieces = traceCurve(readLine(text).curve!, HOME_VIEW, SIZE).split('M').slice(1)
  const columns = pieces.flatMap((piece) => [piece.split(' ')[0], piece.split(' ').at(-2)])
  // Path columns are in tenths of a pixel: 2500 is the middle and 250 a unit, so 5000 is x = 10.
  expect(columns.map((column) => (Number(column) - 2500) / 250)).toEqual(ends.map((end) => expect.closeTo(end, 1)))
})

test('zooming keeps the place under the pointer, and the grid goes in steps of 1, 2 and 5', () => {
  const atFourAndTwo = { x: 350, y: 250 }
  // The pointer is 4 units right of the middle and 2 above it. At twice the scale the same pixels
  // are 2 units and 1, so the middle moves by 2 and 1.
  expect(moveView(HOME_VIEW, SIZE, atFourAndTwo, atFourAndTwo, 2)).toEqual({ x: 2, y: 1, span: 10 })
  expect([0.03, 1, 1.1, 6, 150].map(roundStep)).toEqual([0.05, 1, 2, 10, 200])
})

// 5.1 and 5.2 lie on either side of 5.12, where 128 pixels are reached and the next sheet is due.
test.each([0, 5.1, 5.2, -300.7, 99_999.9])(
  'wherever a graph is panned, as to %d, its sheet fills it and lies right',
  (place) => {
    const view = { x: place, y: -place, span: 20 }
    const { sheet, shift } = sheetUnder(view, SIZE)
    const { curves, columns, rows } = drawSheet(sheet, SIZE, [() => -place])
    const [left, row, ...others] = curves[0]!
      .slice(1)
      .split(' ')
      .map((tenths) => Number(tenths) / 10)
    expect(left! + shift.x).toBeLessThanOrEqual(0)
    expect(others.at(-2)! + shift.x).toBeGreaterThanOrEqual(500)
    expect(row! + shift.y).toBeCloseTo(300, 0)
    expect(columns[2]!.at + shift.x).toBeCloseTo(250 + (columns[2]!.value - view.x) * 25, 0)
    expect(rows[2]!.at + shift.y).toBeCloseTo(300 - (rows[2]!.value - view.y) * 25, 0)
  },
)

test('whatever a co-editor has stored can be drawn', () => {
  const lines = [null, { text: 5, color: 3 }, ...Array(50).fill({ text: 'x', color: 3 })]
  const state = readGraphState({ lines, view: { x: 1e300, y: 0, span: -1 }, angleUnit: {} })
  expect(state).toMatchObject({ view: { x: 1e6, span: 0.001 }, angleUnit: 'radians' })
  // The null is dropped and ten lines are kept. The first takes colour 3, so the others, which ask
  // for it too, get the free ones from 0 up.
  expect(state.lines.map(({ color }) => color)).toEqual([3, 0, 1, 2, 4, 5, 6, 7, 8, 9])
  expect(readGraphState({ lines: 'none', view: { x: '1' } })).toEqual(readGraphState())
})
