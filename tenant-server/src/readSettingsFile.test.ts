/*
 * Feeds faulty and unusual settings files to the readers that operators' files go through. Each
 * faulty text is written to a temporary file, and the error must name that file and the reason
 * without the secret in it. The last test follows the metadata of ADFS, given either in the JSON
 * itself or by the name of a file beside it.
 */
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { standInAdfs } from './resources/authProviders/standIns.ts'
import { readPaymentSettings } from './resources/marketplace/payment/PaymentService.ts'
import { readSignInProviders } from './resources/signInProviders/SignInProvider.ts'
import { temporaryFolder } from './testServer.ts'

test.each([
  ['a missing comma', readPaymentSettings, '{ "clientId": "hill" "clientSecret": "s3cret" }', 'no valid JSON'],
  ['an unquoted value', readPaymentSettings, '{ "clientSecret": s3cret }', 'no valid JSON'],
  ['a missing field', readPaymentSettings, '{ "clientId": "hill", "clientSecret": "s3cret" }', 'at url'],
  ['one provider without its list', readSignInProviders, '{ "provider": "Google" }', 'expected array'],
  ['a provider that nobody knows', readSignInProviders, '[{ "provider": "google" }]', 'at [0].provider'],
])('an operator’s file with %s is named, and its secrets are not', (_, read, text, reason) => {
  const file = join(temporaryFolder(), 'settings.json')
  writeFileSync(file, text)
  // Stays empty when nothing is thrown, and then the first expectation fails.
  let told = ''
  try {
    read(file)
  } catch (error) {
    told = String(error)
  }
  expect(told).toContain(file)
  expect(told).toContain(reason)
  // JSON.parse may quote the text around a mistake in its own message, so passing that on would
  // show the secret here.
  expect(told).not.toContain('s3cret')
})

test('the file of sign-in providers may name one beside it with the metadata of ADFS, and editors may mark both', () => {
  const folder = temporaryFolder()
  const { metadata } = standInAdfs()
  const read = (named: string) => {
    writeFileSync(join(folder, 'providers.json'), `\uFEFF${JSON.stringify([{ provider: 'ADFS', metadata: named }])}`)
    return readSignInProviders(join(folder, 'providers.json')).adfs?.metadata
  }
  writeFileSync(join(folder, 'adfs.xml'), `\uFEFF${metadata}`)
  expect([read('adfs.xml'), read(metadata)]).toEqual([metadata, metadata])
  expect(() => read('other.xml')).toThrow('other.xml')
})
