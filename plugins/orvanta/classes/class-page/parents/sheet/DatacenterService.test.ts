/*
 * Checks which region name the flagged hosts lead to.
 */
import { expect, test } from 'vitest'
import { nameOfRegion } from './DatacenterService.ts'

// Of two flagged hosts the last counts. In the second row the last seven letters, ".com.sg",
// contain ".com", which is tried first.
test.each([
  [{ 'school.example.com': true, 'school.example.co.uk': true, 'school.example.sg': false }, 'Europe'],
  [{ 'school.com.sg': true }, 'North America'],
  [{ 'school.example.sg': true }, 'Asia'],
  [{ 'www.community.example': true }, undefined],
  [{ 'school.example.com': false }, undefined],
])('%j', (data, name) => {
  expect(nameOfRegion({ json: { data } })).toBe(name)
})
