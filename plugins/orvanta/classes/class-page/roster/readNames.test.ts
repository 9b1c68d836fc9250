import { expect, test } from 'vitest'
import { readNames } from './readNames.ts'

test.each([
  ['Ana Maria Ruiz', 'Ana Maria', 'Ruiz'],
  ['Li, Wei\r', 'Wei', 'Li'],
  ['de la Cruz,Juan Pablo', 'Juan Pablo', 'de la Cruz'],
  ['  Ben\tCastillo ', 'Ben', 'Castillo'],
  ['Anna\tvon der  Heide', 'Anna', 'von der Heide'],
  ['Anna Maria;Groß', 'Anna Maria', 'Groß'],
  ['"Eva";"Klein"', 'Eva', 'Klein'],
  ['William "Bill" Smith', 'William "Bill"', 'Smith'],
  ['Cher', 'Cher', ''],
])('%j', (line, firstName, lastName) => {
  expect(readNames(['', line, ' \r'])).toEqual([{ firstName, lastName }])
})
