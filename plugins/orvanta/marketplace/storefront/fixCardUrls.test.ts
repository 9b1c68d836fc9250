/*
 * Checks which addresses on a card `fixCardUrls` moves to the marketplace and which it leaves
 * alone, first in the background style and then in the components. Each test sets the marketplace
 * address through `AppConfig` before the call.
 */
import { expect, test } from 'vitest'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { fixCardUrls } from './fixCardUrls.ts'

const BASE = 'https://market.example'

test.each([
  ['url(/fundara/file?id=1)', `url(${BASE}/fundara/file?id=1)`],
  ['url("/fundara/file?id=1")', `url("${BASE}/fundara/file?id=1")`],
  ['url(http://old.example:81/fundara/file?id=1)', `url(${BASE}/fundara/file?id=1)`],
  ['url("http://old.example/fundara/file?id=1")', `url("${BASE}/fundara/file?id=1")`],
  ['url(https://pictures.example/sky.png)', 'url(https://pictures.example/sky.png)'],
  ['', ''],
])('a background of %s', async (backgroundImage, fixed) => {
  // The configured address ends in a slash, yet the expected ones have just one slash before
  // "fundara".
  await AppConfig.init({ marketplaceUrl: `${BASE}/` })
  expect(fixCardUrls({ styles: { backgroundImage } }).styles).toEqual({ backgroundImage: fixed })
})

test('pictures on a card come from the marketplace, unless they bring their own place', async () => {
  await AppConfig.init({ marketplaceUrl: BASE })
  // Only `imageUrl` is relative, so it alone changes; the data address and the full one stay.
  const blob = { imageUrl: '/fundara/a', thumbnail: 'data:image/png;base64,AA', url: 'https://b.example/c' }
  const components = [{ type: 'IMAGE', blob }, { type: 'image' }, { type: 'video', blob: { url: '/fundara/d' } }]
  expect(fixCardUrls({ components }).components).toEqual([
    { type: 'IMAGE', blob: { ...blob, imageUrl: `${BASE}/fundara/a` } },
    { type: 'image' },
    { type: 'video', blob: { url: '/fundara/d' } },
  ])
})
