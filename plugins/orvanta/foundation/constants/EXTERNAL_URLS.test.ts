/*
 * Checks that the addresses are worked out at each read: the same object gives a bare path before
 * `init` and the full address after it.
 */
import { expect, test } from 'vitest'
import { AppConfig } from '../users/AppConfig.ts'
import { EXTERNAL_URLS } from './EXTERNAL_URLS.ts'

test('the legal pages follow the content site, also when it is known late', async () => {
  expect(EXTERNAL_URLS.PRIVACY_POLICY).toBe('/privacy-policy')
  await AppConfig.init({ dotCMSbaseURL: 'https://content.example' })
  expect(EXTERNAL_URLS.PRIVACY_POLICY).toBe('https://content.example/privacy-policy')
})
