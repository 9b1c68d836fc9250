/*
 * Pins down how a declaration turns incoming data into a record and into what is sent. Calling a
 * schema reads the data; its `optimize` gives the form to send, without what is absent or empty.
 * The tables put the same input through both, since the two differ for values such as NaN. Further
 * tests cover renamed fields, defaults, undeclared members, extension, operations and the types
 * that follow from a declaration.
 */
import { describe, expect, expectTypeOf, test } from 'vitest'
import { build, type Carries, IdSchema, type RecordOf } from './Schema.ts'

const Titled = build({ id: String, name: { type: String, map: 'title' } })
/**
 * A record read from nothing still has `size`, as NaN, so it never equals an empty object.
 */
const Nested = build({ id: String, size: Number })
/**
 * The cast lets the tables pass kinds of every sort through one signature; `more` adds options
 * such as `json`.
 */
const One = (type: unknown, more = {}) => build({ field: { type: type as StringConstructor, ...more } })

describe('a field is read and sent', () => {
  const absent = undefined
  test.each([
    // kind, incoming, read, sent (absent: left out)
    ['text', String, 'a', 'a', 'a'],
    ['empty text', String, '', '', ''],
    ['text from a number', String, 5, '5', '5'],
    ['text from a truth value', String, true, 'true', 'true'],
    ['text from a record', String, { a: 1 }, '{"a":1}', '{"a":1}'],
    ['text from 0', String, 0, 0, absent],
    ['text from null', String, null, absent, absent],
    ['number', Number, 7, 7, 7],
    ['number with a unit', Number, '12px', 12, 12],
    ['number from a word', Number, 'abc', Number.NaN, absent],
    ['number from an empty text', Number, '', 0, 0],
    ['number from true', Number, true, 1, 1],
    ['absent number', Number, absent, Number.NaN, absent],
    ['number from null', Number, null, Number.NaN, absent],
    ['flag from a text', Boolean, 'false', false, false],
    ['flag', Boolean, true, true, true],
    ['flag from another text', Boolean, 'yes', '', absent],
    ['absent flag', Boolean, absent, '', absent],
    ['list', [String], ['a', 2], ['a', '2'], ['a', '2']],
    ['list from one value', [String], 'a', ['a'], ['a']],
    ['absent list', [String], absent, [], absent],
    ['list of records', [Nested], [{ id: 'a', size: '3px', x: 1 }], [{ id: 'a', size: 3 }], [{ id: 'a', size: 3 }]],
    ['list with an empty record', [Nested], [{ x: 1 }], [{ size: Number.NaN }], [{ x: 1 }]],
    ['nested record', Nested, { id: 'a' }, { id: 'a', size: Number.NaN }, { id: 'a' }],
    ['nested record from JSON', Nested, '{}', { size: Number.NaN }, absent],
    ['absent nested record', Nested, absent, { size: Number.NaN }, absent],
    ['unconverted list', Array, [1], [1], [1]],
    ['unconverted date', Date, 1700000000000, 1700000000000, 1700000000000],
    ['unconverted empty object', Object, {}, {}, absent],
  ])('%s', (_, kind, incoming, read, sent) => {
    // `toEqual` takes an undefined member for a missing one, and NaN for equal to NaN.
    expect(One(kind)({ field: incoming })).toEqual({ field: read })
    // `optimize` gets the raw input here, not the record just read: "yes" for a flag reads as an
    // empty text and is not sent.
    expect(One(kind).optimize({ field: incoming })).toEqual(sent === absent ? {} : { field: sent })
  })

  test.each([
    ['JSON text', String, '{"a":[1]}', { a: [1] }],
    ['a value that is no text', Object, { a: 1 }, { a: 1 }],
    ['a text that is no JSON', String, 'plain', 'plain'],
    ['a JSON text in a list field', [String], '["a"]', ['a']],
  ])('from JSON: %s', (_, type, incoming, value) => {
    const schema = One(type, { json: true })
    expect(schema({ field: incoming })).toEqual({ field: value })
    expect(schema.optimize({ field: incoming })).toEqual({ field: value })
  })
})

describe('a renamed field', () => {
  test.each([
    ['is read under its wire name', { id: 1, title: 'Maths' }, { id: '1', name: 'Maths' }],
    ['is read under its own name', { id: 1, name: 'Maths' }, { id: '1', name: 'Maths' }],
    ['falls through an empty wire value', { id: 1, title: '', name: 'Old' }, { id: '1', name: 'Old' }],
  ])('%s and is sent under its own name', (_, source, record) => {
    // The wire name goes first, and the own name steps in when that is missing or empty. What is
    // sent has `name`, never `title`.
    expect(Titled(source)).toEqual(record)
    expect(Titled.optimize(source)).toEqual(record)
  })

  test('keeps 0 and false', () => {
    const schema = build({
      count: { type: Number, map: 'total', default: 3 },
      open: { type: Boolean, map: 'isOpen', default: true },
    })
    // Unlike an empty text, 0 and false count as given, so neither default may replace them.
    expect(schema({ total: 0, isOpen: false })).toEqual({ count: 0, open: false })
  })

  test('of a list is read under its wire name only', () => {
    const schema = build({ names: { type: [String], map: 'titles' } })
    // The own name is no second source for a list, which therefore comes out empty.
    expect(schema({ names: ['a'] })).toEqual({ names: [] })
  })
})

test('a default fills an absent value, and each record has its own copy', () => {
  const schema = build({ count: { type: Number, default: 0 }, tags: { type: Array, default: [] } })
  // Null counts as absent here: the default 0 is used, where a number without one would be NaN.
  const first = schema({ count: null })
  // If records shared the default list, this entry would turn up in the next one.
  first.tags.push('changed')
  expect(first.count).toBe(0)
  expect(schema().tags).toEqual([])
})

test('undeclared members are dropped, or kept when asked for', () => {
  const source = { id: 'a', name: 'N', size: 3, empty: {}, nested: { id: 'b' } }
  expect(IdSchema(source)).toEqual({ id: 'a' })
  expect(IdSchema(source, true)).toEqual(source)
  // Keeping undeclared members doesn't keep empty ones: `empty` survives reading but is not sent.
  expect(IdSchema.optimize(source, true)).toEqual({ id: 'a', name: 'N', nested: { id: 'b' } })
  // `JSON.parse` makes `__proto__` an ordinary member, which an object literal would not. Copied
  // by plain assignment it would become the prototype, and `in` also sees what is inherited.
  const hostile = JSON.parse('{"id":"a","__proto__":{"isAdmin":true}}')
  expect('isAdmin' in IdSchema(hostile, true)).toBe(false)
})

test('reads a JSON text, an object with a JSON form, and nothing', () => {
  // A text has a `length` of its own: "no JSON" would fill this field with 7 if it were read like
  // a record.
  const all = build({ text: String, list: [String], number: Number, flag: Boolean, length: String })
  expect(IdSchema('{"id":"a"}')).toEqual({ id: 'a' })
  expect(IdSchema({ toJSON: () => ({ id: 'a' }) })).toEqual({ id: 'a' })
  for (const nothing of ['no JSON', null, undefined]) {
    expect(all(nothing)).toEqual({ text: undefined, list: [], number: Number.NaN, flag: '', length: undefined })
  }
})

test('extends a schema by configurations and schemas, a later field in the place of an earlier one', () => {
  // `extend` gives a configuration, which `build` has yet to turn into a schema. The later `id`
  // keeps the first place but becomes a number.
  const config = Titled.extend({ size: Number }, build({ id: Number }))
  expect(Object.keys(config)).toEqual(['id', 'name', 'size'])
  expect(build(config)({ id: '5', title: 'T', size: '1' })).toEqual({ id: 5, name: 'T', size: 1 })
  // Titled itself is unchanged by the extension: its `id` is still a text.
  expect(Titled({ id: 5 }).id).toBe('5')
})

test('an operation belongs to every record and is not sent', () => {
  const schema = build({
    id: String,
    label(this: { id: string }) {
      return `#${this.id}`
    },
  })
  const record = schema({ id: 'a' })
  expect(record.label()).toBe('#a')
  // Even with undeclared members kept, the operation is left out.
  expect(schema.optimize(record, true)).toEqual({ id: 'a' })
})

test('a record type follows from its declaration', () => {
  const schema = build(
    Titled.extend({
      price: Number,
      featured: Boolean,
      parts: [Nested],
      owner: Nested,
      kind: { type: String, default: 'NOTE' },
      styles: Object as Carries<{ color: string }>,
    }),
  )
  // Checked by the compiler, not at run time. A plain text may be missing and is optional, but
  // `id` and a text with a default are not; numbers, flags, lists and nested records are there
  // even when nothing came in.
  expectTypeOf<RecordOf<typeof schema>>().toEqualTypeOf<{
    id: string
    name?: string
    price: number
    featured: boolean
    parts: { id: string; size: number }[]
    owner: { id: string; size: number }
    kind: string
    styles?: { color: string }
  }>()
  // @ts-expect-error a misspelt field
  expect(schema({ title: 'T' }).nmae).toBeUndefined()
})
