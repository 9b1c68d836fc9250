/*
 * Checks how an activity passes between its stored record, its played document and its builder
 * form, and how picture ids become addresses. Two helpers run the whole way: one takes a table of
 * cells to a record, the other takes a record back to a form, and tests of round trips chain them.
 * Expected values are written out in full, so a change to a default or to the order of items shows
 * up here.
 */
import { describe, expect, test } from 'vitest'
import { ACTIVITY_LIBRARY } from '../assets/ACTIVITY_LIBRARY.ts'
import type { ActivityBlob, DatasetCell, LearningActivityRecord } from './LearningActivity.ts'
import { LearningActivityCodec as Codec } from './LearningActivityCodec.ts'

const beach = ACTIVITY_LIBRARY.IMAGES.find(({ scene }) => scene === 'beach')!
const item = (sortSeq: number, columnNumber: number, text: string) => ({ sortSeq, columnNumber, text, resourceId: '' })
/**
 * Saving takes two steps, from rows to columns and from columns to a record; `open` takes the same
 * two back in reverse order.
 */
const store = (content: DatasetCell[][]) => Codec.encodeToDB(Codec.convertFromBuilder({ id: 'a', blob: { content } }))
const open = (record: LearningActivityRecord) => Codec.convertToBuilder(Codec.decodeFromDB(record))

describe('a stored record', () => {
  test('is read into sorted columns without gaps, also when it has no settings', () => {
    // Both items lie in column 2, with row 1 ahead of row 0. Columns 0 and 1 still come out,
    // empty, so that a column's index equals its number.
    const { content, blob } = Codec.decodeFromDB({ activityItemDTOs: [item(1, 2, 'b'), item(0, 2, 'a')] })
    expect(content?.map(({ items }) => items.map(({ text }) => text))).toEqual([[], [], ['a', 'b']])
    expect(blob).toEqual({})
  })

  test('has one item in each cell, the one that the builder shows', () => {
    // `convertToBuilder` lets a later item overwrite an earlier one of the same cell. The played
    // form has to agree, so 'b' wins over 'a' in row 0.
    const record = { activityItemDTOs: [item(0, 0, 'a'), item(0, 0, 'b'), item(1, 0, 'c')] }
    expect(Codec.decodeFromDB(record).content?.[0]?.items.map(({ text }) => text)).toEqual(['b', 'c'])
  })

  test('gets no room for rows and columns beyond those of any table', () => {
    // The builder makes a row for each number up to the last one in a column, so `sortSeq` 5000
    // alone would ask for 5001 rows.
    const form = open({ activityItemDTOs: [item(0, 0, 'a'), item(5000, 0, 'b'), item(0, 20, 'c')] })
    expect(form.blob?.content?.map((row) => row.map(({ text }) => text))).toEqual([['a']])
  })

  test('brings no words over which a page would stand still', () => {
    // An unbroken run of 2000 letters is cut to 500, while 400 words of four letters and a blank,
    // also 2000 long, stay whole. The letter with 1999 marks on it keeps a length of 11.
    const texts = ['س'.repeat(2000), 'سلام '.repeat(400), '', `ก${'\u0e48'.repeat(1999)}`]
    const { content } = Codec.decodeFromDB({ activityItemDTOs: texts.map((text, row) => item(row, 0, text)) })
    expect(content?.[0]?.items.map(({ text }) => text?.length)).toEqual([500, 2000, 0, 11])
  })

  test("can't be read when its settings are damaged", () => {
    expect(() => Codec.decodeFromDB({ metadata: '{' })).toThrow()
  })

  // The same red theme with a custom picture turns blue without a version and stays red with
  // version 1, so a record is converted once and not again. A former theme such as BEACH becomes a
  // library background.
  test.each<[string, ActivityBlob, number | undefined, string, ActivityBlob]>([
    ['RED', { themeMode: 'CUSTOM' }, undefined, 'BLUE', { themeMode: 'CUSTOM' }],
    ['RED', { themeMode: 'CUSTOM' }, 1, 'RED', { themeMode: 'CUSTOM' }],
    ['BEACH', {}, undefined, 'BLUE', { themeMode: 'LIBRARY', libraryBackground: beach.id }],
    ['GREEN', {}, undefined, 'GREEN', {}],
  ])('with %s, %j and version %s comes out as %s', (stored, settings, version, theme, blob) => {
    const document = Codec.decodeFromDB({ theme: stored, metadata: JSON.stringify(settings), version })
    expect([document.theme, document.blob, document.version]).toEqual([theme, blob, 1])
  })

  test('gets defaults, and no item for a cell without fields', () => {
    // The cell `{}` has no keys and gets no item, but `{ text: null }` has one and is stored as an
    // empty text. No cell has further fields, so the metadata stays '{}'.
    const record = store([[{ image: 'cat' }], [{}, { text: null }, { text: 'c' }]])
    expect(record).toMatchObject({ name: 'untitled', theme: 'BLUE', objectType: 'LEARNINGACTIVITY', metadata: '{}' })
    expect(record.activityItemDTOs).toEqual(
      [{ ...item(0, 0, ''), resourceId: 'cat' }, item(1, 1, ''), item(1, 2, 'c')].map((one) => ({
        ...one,
        learningActivityId: 'a',
      })),
    )
  })
})

describe("a cell's extra fields", () => {
  // The first row yields no item, so the extra fields of row 2 are stored as entry 1 of their
  // column. Reading them by row number instead of by position would lose them.
  const record = store([[{}], [{ text: 'plain' }], [{ text: 'a gap', selectedWords: [1] }]])

  test('come back in the same cell', () => {
    expect(open(record).blob?.content).toEqual([
      [{ text: null, image: null }],
      [{ text: 'plain', image: '' }],
      [{ text: 'a gap', image: '', selectedWords: [1] }],
    ])
  })

  test("don't pass to another row when theirs is replaced", () => {
    const form = open(record)
    // Only the table is replaced, as an edit would do it. The extra fields went with the old
    // cells, because the form's blob keeps no `extendedContent` beside them.
    form.blob!.content = [[{ text: 'one' }], [{ text: 'two' }]]
    expect(JSON.stringify(open(Codec.encodeToDB(Codec.convertFromBuilder(form))))).not.toContain('selectedWords')
  })
})

test('ids become addresses at every depth, in a copy', () => {
  const blob = { libraryBackground: beach.id, labeledImage: { image: 'plant' } }
  // Ids lie at the top, in a nested object and in a list. Null and the empty text must stay as
  // they are, and 'a&b' needs escaping, or its second half would become a parameter of its own.
  const document = { blob, backgroundResourceId: null, content: [{ items: [{ image: 'a&b' }, { image: '' }] }] }
  const address = 'https://shop/fundara/resource/downloadResourceFile?resourceId='
  expect(Codec.addImageUrls(document, 'https://shop')).toEqual({
    blob: { libraryBackground: ACTIVITY_LIBRARY.PATH + beach.filename, labeledImage: { image: `${address}plant` } },
    backgroundResourceId: null,
    content: [{ items: [{ image: `${address}a%26b` }, { image: '' }] }],
  })
  expect(blob.labeledImage.image).toBe('plant')
})

// What can't be found ends in blue, not in the stored theme: a missing library picture on RED
// gives blue.webp, and so does CUSTOM without a resource.
test.each<[string, ActivityBlob | undefined, string | undefined, string]>([
  ['GREEN', undefined, undefined, 'green.webp'],
  ['BEACH', {}, undefined, beach.thumbnail],
  ['RED', { themeMode: 'LIBRARY', libraryBackground: beach.id }, undefined, beach.thumbnail],
  ['RED', { themeMode: 'LIBRARY', libraryBackground: 'gone' }, undefined, 'blue.webp'],
  ['RED', { themeMode: 'CUSTOM' }, 'own', 'resourceId=own&resourceFileType=THUMBNAIL'],
  ['RED', { themeMode: 'CUSTOM' }, undefined, 'blue.webp'],
  ['PLAID', {}, undefined, 'blue.webp'],
])('the listed background of %s with %j and %s is %s', (theme, blob, resourceId, address) => {
  expect(Codec.getMarketplaceActivityBackgroundUrl(theme, blob, resourceId)).toContain(address)
})
