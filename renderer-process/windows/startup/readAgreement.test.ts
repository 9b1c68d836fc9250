/*
 * Checks which agreement is chosen, with made-up files and locales passed in place of the bundled
 * ones.
 */
import { expect, test } from 'vitest'
import { readAgreement } from './readAgreement.ts'

const missing = () => Promise.reject(new Error('The disk is broken'))
/**
 * Keys must match the built path exactly: "cs" looks for eula-cs.html, so the file for "cz" isn't
 * taken and English is.
 */
const files = {
  './eula/eula-en.html': async () => 'English',
  './eula/eula-de.html': async () => 'Deutsch',
  './eula/eula-cz.html': async () => 'Česky',
  './eula/eula-fr.html': missing,
}

test.each([
  ['in the language of the system', 'de', 'Deutsch'],
  ['in English where there is no file', 'cs', 'English'],
  ['in English where the file can’t be read', 'fr', 'English'],
])('the agreement is shown %s', async (_, locale, text) => {
  expect(await readAgreement(files, locale)).toBe(text)
})

test('there is nothing to agree to when no file can be read', async () => {
  expect(await readAgreement({ './eula/eula-en.html': missing }, 'de')).toBeUndefined()
})
