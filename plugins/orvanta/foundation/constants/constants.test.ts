/*
 * Compares the constant tables with each other and with the icon stylesheet, so that an entry
 * added to one but forgotten in another fails here.
 */
import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { COMPONENT_CODES } from './COMPONENT_CODES.ts'
import { COMPONENT_TYPE } from './COMPONENT_TYPE.ts'
import { COMPONENT_TYPES, DRIVE_CONSTANTS, PROVIDER_IDS } from './DRIVE_CONSTANTS.ts'
import { CARD_EVENT, COMPONENT_EVENT } from './LESSON_CONSTANTS.ts'

test('every component type has a stored form', () => {
  // The order counts too: both lists must name the types in the same sequence.
  expect(COMPONENT_CODES.map(({ shortName }) => shortName)).toEqual(Object.values(COMPONENT_TYPE))
})

test('component types stay as they are', () => {
  // Object.assign throws when a property can't be written, so this needs a read-only table.
  expect(() => Object.assign(COMPONENT_TYPE, { TEXT: 'other' })).toThrow()
  expect(COMPONENT_TYPE.TEXT).toBe('text')
})

test('no event of a card is one of a component', () => {
  const events = [...Object.values(CARD_EVENT), ...Object.values(COMPONENT_EVENT)]
  expect(new Set(events).size).toBe(events.length)
})

test('previews and cloud drives can be told apart by their texts', () => {
  expect(new Set(Object.values(COMPONENT_TYPES)).size).toBe(Object.keys(COMPONENT_TYPES).length)
  const ids = Object.values(PROVIDER_IDS)
  // One id may not begin with another: of `ab` and `abc`, the second would be listed.
  expect(ids.filter((id) => ids.some((other) => other !== id && id.startsWith(other)))).toEqual([])
})

test('every icon exists', () => {
  // The path starts at the working directory, so the tests have to run from the repository's root.
  const icons = readFileSync('plugins/orvanta/ui-kit/styles/icons.css', 'utf8')
  expect(Object.values(DRIVE_CONSTANTS.ICONS).filter((icon) => !icons.includes(`.${icon}`))).toEqual([])
})
