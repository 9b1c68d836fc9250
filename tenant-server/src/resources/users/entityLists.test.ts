/*
 * Checks that search words match folded and in any order, and across the blank only for names in
 * unspaced scripts.
 */
import { expect, test } from 'vitest'
import { matching } from './entityLists.ts'

const NAMES = ['佐藤 さくら', '김 민준', 'Irmak Işıl', 'Banks Ann']

test.each([
  ['佐藤さくら', '佐藤 さくら'],
  ['さくら 佐藤', '佐藤 さくら'],
  ['김민준', '김 민준'],
  ['ISIL irmak', 'Irmak Işıl'],
  ['sann', undefined],
])('a search for "%s" finds %s', (search, found) => {
  expect(matching(NAMES, search, (name) => name)).toEqual(found ? [found] : [])
})
