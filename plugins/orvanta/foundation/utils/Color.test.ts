/*
 * Covers reading colours from text, the limits of the channels, writing them out again and the
 * folding of opacities into styles. Colours are compared as lists of four channels, because those
 * are private behind getters.
 */
import { expect, test } from 'vitest'
import { Color } from './Color.ts'

const channels = ({ r, g, b, a }: Color) => [r, g, b, a]

// An alpha of 0.5 gives 127, as 127.5 is rounded down.
test.each([
  ['#fC0', [255, 204, 0, 255]],
  ['#0a1B2c', [10, 27, 44, 255]],
  ['rgb(1,2,3)', [1, 2, 3, 255]],
  ['rgba(300, 2.9, 3, 0.5)', [255, 2, 3, 127]],
  ['TRANSPARENT', [0, 0, 0, 0]],
])('reads %s', (text, expected) => {
  expect(channels(new Color(text))).toEqual(expected)
})

test.each(['#ffff', '#ggg', 'red', 'rgb(1,2,3', 'hsl(1,2,3)', ''])('refuses "%s"', (text) => {
  expect(() => Color.fromString(text)).toThrow(`Instead got '${text}'`)
})

test('keeps its channels within a byte, whatever they are set to', () => {
  const color = new Color(300, -5, 12.7)
  expect(channels(color)).toEqual([255, 0, 12, 255])
  expect(color.toRGBHexString()).toBe('#ff000c')
  const copy = color.clone()
  // Changing the copy must leave the original opaque. 128 / 255 is about 0.502 and is written as
  // 0.5.
  copy.a = 128
  expect(copy.toRGBAColorFunctionString()).toBe('rgba(255,0,12,0.5)')
  expect(color.toRGBAColorFunctionString()).toBe('rgba(255,0,12,1)')
})

// The first case multiplies 0.5 by 0.4. The last has no opacities, so 1 replaces the alpha of 0.1.
test.each([
  [
    { fill: '#f00', fillOpacity: 0.5, baseOpacity: 0.4 },
    { fill: 'rgba(255,0,0,0.2)', backgroundColor: 'rgba(255,0,0,0.2)' },
  ],
  [
    { backgroundColor: 'transparent', baseOpacity: 0.5 },
    { fill: 'transparent', backgroundColor: 'transparent' },
  ],
  [{ borderColor: 'rgba(0,0,255,0.1)' }, { stroke: 'rgba(0,0,255,1)', borderColor: 'rgba(0,0,255,1)' }],
])('folds the opacities of %j into its colours', (styles, expected) => {
  const component = { styles: { ...styles } }
  expect(Color.blendIntraComponentOpacity(component)).toBe(component)
  expect(component.styles).toEqual({ ...styles, ...expected })
})
