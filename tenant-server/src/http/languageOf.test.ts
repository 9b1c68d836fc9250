/*
 * Asks a running test server for help on one keyword and tells the language of the answer by how
 * its first question begins. The cookie outranks the header; one that is no language tag, such as
 * `../xx`, leads to English.
 */
import { expect, test } from 'vitest'
import { LANGUAGE_COOKIE } from '../../contract/language.ts'
import { startTestServer } from '../testServer.ts'

test('help comes in the language of the page that asks, and else in that of the browser', async () => {
  const ask = (await startTestServer()).visitor()
  const firstQuestion = async (headers: Record<string, string>) => {
    const { data } = await ask('GET /help/findByKeyword?keyword=wheel', undefined, headers)
    return (data as { description: string }[])[0]?.description
  }
  expect(await firstQuestion({ 'Accept-Language': 'de-CH' })).toMatch(/^Wo finde ich/)
  expect(await firstQuestion({ 'Accept-Language': 'de-CH', Cookie: `${LANGUAGE_COOKIE}=ar` })).toMatch(/^أين/)
  expect(await firstQuestion({ Cookie: `${LANGUAGE_COOKIE}=../xx` })).toMatch(/^Where do I/)
})
