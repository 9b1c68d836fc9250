import { expect, test } from 'vitest'
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { getStoredType } from '#lesson/model/storedForm.ts'
import { toShownCard } from './shownCard.ts'

test('a card is refused whose texts are too much for a page together', () => {
  const content = `<table><tr>${'<td colspan="100"></td>'.repeat(10)}</tr>${'<tr></tr>'.repeat(9)}</table>`
  const withTables = (count: number) => ({
    components: Array.from({ length: count }, (_, at) => ({ id: `a${at}`, type: 'text', blob: { content } })),
  })
  expect(toShownCard(withTables(1)).components).toHaveLength(1)
  expect(() => toShownCard(withTables(3))).toThrow('error.invalid.request')
})

test.each([COMPONENT_TYPE.TOOL, getStoredType(COMPONENT_TYPE.TOOL)])(
  'a card is refused that has more instruments than anybody lays on it, of the type %s',
  (type) => {
    const withInstruments = (count: number) => ({
      components: Array.from({ length: count }, (_, at) => ({ id: `a${at}`, type, blob: { toolType: 'ruler' } })),
    })
    expect(toShownCard(withInstruments(20)).components).toHaveLength(20)
    expect(() => toShownCard(withInstruments(21))).toThrow('error.invalid.request')
  },
)
