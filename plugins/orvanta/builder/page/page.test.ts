// @vitest-environment happy-dom

import '../testing/render.ts'
import { expect, test } from 'vitest'
import { TOOL_NAME } from '#lesson/commands/LESSON_EVENT_TABLES.ts'
import { printedCards } from '../print/printedCards.ts'
import { card } from '../testing/records.ts'
import { readBuilderRoute } from './readBuilderRoute.ts'
import { closesPanel } from './useClosingPress.ts'

test.each([
  [[''], {}],
  [['directory', 'F'], { directoryId: 'F' }],
  [['L', 'C'], { lessonId: 'L', cardId: 'C' }],
  [['L', 'directory', 'F'], { lessonId: 'L', directoryId: 'F' }],
])('the address %j names %j', (params, route) => {
  expect(readBuilderRoute(params)).toEqual(route)
})

test.each([
  [TOOL_NAME.THEME, 'ov-card-stage', true],
  [TOOL_NAME.THEME, 'ov-builder-panels', false],
  [TOOL_NAME.THEME, 'ov-popover-menu', false],
  [TOOL_NAME.CARD_NOTES, 'ov-card-stage', false],
  [TOOL_NAME.CARD_ACTIONS, 'ov-card-stage', false],
  [TOOL_NAME.CARD_ACTIONS, 'ov-builder-header', true],
])('the panel %s, after a press in %s, closes: %s', (tool, place, closes) => {
  document.body.innerHTML = `<div class="${place}"><b></b></div>`
  expect(closesPanel(tool, document.querySelector('b')!)).toBe(closes)
})

test('a hidden card takes its student card out of the print, but can be printed by itself', () => {
  const cards = [
    card('start', { type: 'SEGMENT' }),
    card('shown', { tracks: [card('answer', { type: 'STUDENT' })] }),
    card('hidden', { visible: false, tracks: [card('secret', { type: 'STUDENT' })] }),
  ]
  const printed = (cardId?: string) => printedCards({ id: 'lesson', cards }, cardId).map(({ id }) => id)
  expect([printed(), printed('hidden'), printed('gone')]).toEqual([['shown', 'answer'], ['hidden'], []])
})
