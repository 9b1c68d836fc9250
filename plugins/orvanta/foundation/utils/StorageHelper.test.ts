// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { LocalCollection } from './LocalCollection.ts'
import { LegacyStorageHelper, StorageHelper } from './StorageHelper.ts'

beforeEach(() => localStorage.clear())

// 7 and '7' name the same entry, as keys become strings. A field set to null is kept, while
// `undefined` is stored as a text that reads back as no value.
test('keeps values, and fields of values, under keys of any kind', () => {
  StorageHelper.pushValueToObject(7, 'a', [1])
  StorageHelper.pushValueToObject('7', 'b', null)
  StorageHelper.removeValueFromObject(7, 'a')
  // Both helpers read the same local storage and differ only in how they treat broken values.
  expect(LegacyStorageHelper.getValue(7)).toEqual({ b: null })
  StorageHelper.setValue('gone', undefined)
  expect(StorageHelper.getValue('gone')).toBeUndefined()
  expect(StorageHelper.getValueFromObject('never', 'a')).toBeUndefined()
})

// The order matters: the strict helper throws and leaves the text in place, then the legacy one
// removes it.
test('a broken value fails, or is dropped for the older screens', () => {
  localStorage.setItem('broken', '{')
  expect(() => StorageHelper.getValue('broken')).toThrow(SyntaxError)
  expect(LegacyStorageHelper.getValue('broken')).toBeUndefined()
  expect(localStorage.getItem('broken')).toBeNull()
})

test('a collection finds a document at once and again after a new start', async () => {
  // A new collection has nothing in memory, so whatever it lists must have come from storage.
  const open = () => {
    const collection = new LocalCollection<{ name: string }>()
    LocalCollection.connectToLocalStorage(collection)
    collection.sync()
    return collection
  }
  const collection = open()
  // Not awaited on purpose, since the change has to be visible as soon as the call returns.
  collection.put({ name: 'Ada' })
  collection.put({ name: 'Alan' })
  const [ada] = collection.get(({ name }) => name === 'Ada')
  collection.replace({ ...ada!, name: 'Grace' })
  const names = () =>
    open()
      .list()
      .map(({ name }) => name)
  // The replaced document keeps its place in the list.
  expect(names()).toEqual(['Grace', 'Alan'])
  await collection.delete(ada!._id)
  expect(names()).toEqual(['Alan'])
  // A text cut off in the middle of its JSON counts as an empty collection.
  localStorage.setItem('ov-local-collection', '[{"_id"')
  expect(names()).toEqual([])
})

// The failed write leaves 'old' in local storage and keeps 'new' in memory, which is read first.
// Removing has to clear both, or 'old' would come back.
test('what a page has stored stays in its reach where the device is full', () => {
  StorageHelper.setValue('device', 'old')
  const full = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('', 'QuotaExceededError')
  })
  StorageHelper.setValue('device', 'new')
  full.mockRestore()
  expect(StorageHelper.getValue('device')).toBe('new')
  StorageHelper.removeValue('device')
  expect(StorageHelper.getValue('device')).toBeUndefined()
})
