/*
 * Checks that taking a card's pictures out of a drawing stays quick, and that they come back
 * unchanged.
 */
import { expect, test } from 'vitest'
import { layBackGiven, leaveOutGiven } from './givenPictures.ts'

test('a drawing full of beginnings of pictures is looked through once, while all wait', () => {
  const picture = `data:image/png;base64,${'A'.repeat(2000)}`
  const card = JSON.stringify({ picture })
  const short = `${'data:image/'.repeat(90)})`
  const drawing = JSON.stringify({ picture, ink: short.repeat(30_000) })
  const before = process.cpuUsage()
  const stored = leaveOutGiven(drawing, card)
  // In microseconds, so two seconds for 30,000 runs of 991 characters each.
  expect(process.cpuUsage(before).user).toBeLessThan(2_000_000)
  expect(drawing.length - stored.length).toBeGreaterThan(2000)
  expect(layBackGiven(stored, () => card) === drawing).toBe(true)
})
