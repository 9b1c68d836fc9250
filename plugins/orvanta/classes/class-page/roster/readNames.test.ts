/*
 * Checks `readNames` on single pasted lines and on whole office lists. The first table pairs one
 * line with the name it must give. The second has lists in which headings or, without them, the
 * order of the alphabet tell first names from last names.
 */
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
  ['Ben Okoro (from 6B, sits in front, more time)', 'Ben', 'Okoro'],
  ['Okoro, Ben (6B)', 'Ben', 'Okoro'],
  ['Wei (Will) Li', 'Wei (Will)', 'Li'],
  ['7;Ana Ruiz;5b', 'Ana', 'Ruiz'],
  ['12 Ana Ruiz', 'Ana', 'Ruiz'],
  ['3. Groß, Änne', 'Änne', 'Groß'],
])('%j', (line, firstName, lastName) => {
  // The empty line before and the blank one behind must give no entries, so exactly one name is
  // left.
  expect(readNames(['', line, ' \r'])).toEqual([{ firstName, lastName }])
})

/**
 * Five is the fewest names that `readNames` accepts as sorted. The last names are in order and the
 * first names aren't (Tom stands before Eva), so only one column can pass.
 */
const PEOPLE = ['Aal Ida', 'Berg Tom', 'Cole Eva', 'Dorn Ben', 'Ek Zoe']
const rowsOf = (write: (last: string, first: string, index: number) => string) =>
  PEOPLE.map((name, index) => write(...(name.split(' ') as [string, string]), index))

test.each([
  ['headings', ['Nachname;Vorname', 'Klein;Ida'], 'Ida Klein'],
  [
    'headings in English, after a title',
    ['Class 5b;;', 'Email,First Name,Last Name'.replaceAll(',', ';'), 'a@b.example;Ida;Klein'],
    'Ida Klein',
  ],
  ['"Name" for the last name', ['Name\tVorname\tKlasse', 'Klein\tIda\tb'], 'Ida Klein'],
  ['commas', ['First Name,Last Name,Email', 'Ida,Klein,klein@home.example'], 'Ida Klein'],
  ['headings in another language', ['Imię;Nazwisko;E-mail', 'Ida;Klein;klein@home.example'], 'Ida Klein'],
  ['the order of the alphabet', rowsOf((last, first) => `${last};${first}`), 'Ida Aal'],
  ['that order in the second column', rowsOf((last, first) => `${first},${last}`), 'Ida Aal'],
  [
    'further columns',
    rowsOf((last, first, index) => `${index + 1}\t${last}\t${first}\tw\tparent${index}@home.example\t5b`),
    'Ida Aal',
  ],
])('the rows of an office list, told by %s', (_, lines, first) => {
  const names = readNames(lines, { firstName: 'Vorname', lastName: 'Nachname' })
  expect(names.map(({ firstName, lastName }) => `${firstName} ${lastName}`)[0]).toBe(first)
  // Only the lists made from PEOPLE have five lines; the others hold one student below their
  // headings.
  expect(names).toHaveLength(lines.length === PEOPLE.length ? PEOPLE.length : 1)
})
