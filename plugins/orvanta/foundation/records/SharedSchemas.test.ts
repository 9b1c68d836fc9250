/*
 * Reads sample answers through the shared schemas and compares both results each one gives: the
 * full record from calling the schema, and the shorter one from `optimize`. The last test compares
 * the types of two fields.
 */
import { expect, expectTypeOf, test } from 'vitest'
import { ContentItemSchema, ListSchema, ResourceItemSchema } from './SharedSchemas.ts'

test('a drive item is read under its wire names and sent under its own', () => {
  const item = { categoryObjectId: 'A', title: 'T', subject: { id: 's', title: 'Maths' } }
  const sent = { id: 'A', name: 'T', subject: { id: 's', name: 'Maths' } }
  expect(ResourceItemSchema(item)).toMatchObject(sent)
  expect(ResourceItemSchema.optimize(item)).toEqual(sent)
})

test('each generation of screens reads its own date of change', () => {
  const item = { lastUpdatedOn: 1, lastModifiedOn: 2 }
  expect(ResourceItemSchema.optimize(item)).toEqual({ lastUpdatedOn: 1 })
  expect(ContentItemSchema.optimize(item)).toEqual({ lastModifiedOn: 2 })
})

test('a list answer without paging sends no paging', () => {
  // With no paging sent, a missing number reads as NaN and a missing truth value as an empty text;
  // `optimize` counts both as empty and drops them.
  expect(ListSchema({ data: [] })).toMatchObject({ totalPages: Number.NaN, lastPage: '' })
  expect(ListSchema.optimize({ infoMsgs: ['a'] })).toEqual({ infoMsgs: ['a'] })
})

test('items keep the type of each field', () => {
  expectTypeOf(ResourceItemSchema().gradeLevels).toEqualTypeOf<{ id: string; name?: string }[]>()
  expectTypeOf(ContentItemSchema().name).toEqualTypeOf<string | undefined>()
})
