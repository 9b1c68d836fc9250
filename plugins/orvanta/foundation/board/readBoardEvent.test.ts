/*
 * Checks how the relay's messages are split and sorted into kinds: "boardpen" is a pen because
 * that is looked for before "board", and "Pen" fails because case counts.
 */
import { expect, test } from 'vitest'
import { readBoardEvent } from './readBoardEvent.ts'

test.each([
  ['17,touch,10,20,1,1', { kind: 'touch', source: '17', fields: ['10', '20', '1', '1'] }],
  ['17,boardpen', { kind: 'pen', source: '17', fields: [] }],
  ['4,questionResponse,well, yes', { kind: 'questionResponse', source: '4', fields: ['well', ' yes'] }],
  ['relay,keepAlive5', { kind: 'keepAlive5', source: 'relay', fields: [] }],
  ['17,,pen', undefined],
  ['17', undefined],
  ['17,Pen', undefined],
])('%s', (text, event) => {
  expect(readBoardEvent(text)).toEqual(event)
})
