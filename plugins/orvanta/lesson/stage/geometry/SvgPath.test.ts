/*
 * Checks how path commands are rounded, packed, read back, mirrored and stretched.
 */
import { expect, test } from 'vitest'
import { PathCommand } from './PathCommand.ts'
import { SvgPath } from './SvgPath.ts'

test('a relative command is rounded, and made absolute from its offset', () => {
  const command = new PathCommand({ commandLetter: 'l', args: [3.1419, 2], offset: { x: 10, y: 20 } })
  // The last two packed numbers are the offset, which makes 10 + 3.142 and 20 + 2 below.
  expect(command.pack()).toBe('l3.142 2 10 20')
  expect(command.convertToAbsolute().encode()).toBe('L13.142 22')
})

test('a packed path is read back with the same drawing and vertices', () => {
  const path = new SvgPath().M(0, -5).L(10, 0).a(10, 10, 0, true, true, 10, 30).h(-20).Z.M(1, 1)
  const read = new SvgPath(path.pack())
  expect(read.encode()).toBe('M0 -5 L10 0 a10 10,0 1 1 10 30 h-20 Z M1 1')
  expect(read.vertices(({ x, y }) => `${x},${y}`)).toEqual(['0,-5', '10,0', '20,30', '0,30', '1,1'])
  // Five commands up to the close put the next opening at index 5.
  expect(read.previousOpeningCmdIndex).toBe(5)
})

test('a mirrored arc bends the other way, and a stretched one grows its radii', () => {
  const arc = () => new SvgPath().M(10, 10).A(10, 10, 0, 0, 1, 20, 20)
  // The middle is x = 15, so 10 and 20 swap.
  expect(arc().destructiveFlip({ horizontally: true }).encode()).toBe('M20 10 A10 10,0 0 0 10 20')
  // Width 10 becomes 30, so only the radius across triples.
  expect(arc().destructiveRevertToOrigin(30, 10).encode()).toBe('M0 0 A30 10,0 0 1 30 10')
})
