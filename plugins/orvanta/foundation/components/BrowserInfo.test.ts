/*
 * Reads sample user agents and compares only the fields that a row names. Many samples carry the
 * signs of several browsers or systems, so the rows also hold the order in which the signs are
 * tried.
 */
import { expect, test } from 'vitest'
import { readUserAgent } from './BrowserInfo.ts'

const webKit = 'AppleWebKit/537.36 (KHTML, like Gecko)'

const MAC =
  'Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7) AppleWebKit/605.1.15 (KHTML, like Gecko) Version/16.6 Safari/605.1.15'

// Edge's row names Chrome 124.0.0 too, but Edge's sign is tried first and gives 124.0.2. Likewise
// Windows Phone wins over Android. An Android device without the word Mobile is a tablet, and an
// agent without any sign counts as a computer.
test.each([
  [
    `Mozilla/5.0 (Windows NT 10.0; Win64; x64) ${webKit} Chrome/124.0.1 Safari/537.36`,
    { browserName: 'chrome', browserVersion: '124.0.1', isDesktop: true, isOptimalForDesktop: true },
  ],
  [
    `Mozilla/5.0 (Windows NT 10.0; Win64; x64) ${webKit} Chrome/124.0.0 Safari/537.36 Edg/124.0.2`,
    { browserName: 'edge', browserVersion: '124.0.2', isDesktop: true, isOptimalBrowser: false },
  ],
  [
    `Mozilla/5.0 (Windows Phone 10.0; Android 6.0.1; Microsoft) ${webKit} Chrome/52.0 Mobile Safari/537.36 Edge/15.1`,
    { isWindowPhone: true, isAndroid: false, isPhone: true, isDesktop: false, browserName: 'edge' },
  ],
  [
    'Mozilla/5.0 (iPad; CPU OS 12_2 like Mac OS X) AppleWebKit/605.1 (KHTML, like Gecko) Version/12.1 Mobile/15E148 Safari/604.1',
    { isIOS: true, isTablet: true, isPhone: false, browserName: 'safari', isOptimalForDesktop: false },
  ],
  [
    `Mozilla/5.0 (Linux; Android 13; SM-X700) ${webKit} Chrome/124.0.0 Safari/537.36`,
    { isAndroid: true, isTablet: true, isMobile: true },
  ],
  [MAC, { isDesktop: true, isMobile: false, isOptimalForDesktop: true }],
  ['Mozilla/5.0 (Windows NT 10.0; Trident/7.0; rv:11.0) like Gecko', { browserName: 'ie', browserVersion: '11.0' }],
  ['', { browserName: '', isDesktop: true, isOptimalBrowser: false }],
])('%s', (agent, expected) => {
  expect(readUserAgent(agent)).toMatchObject(expected)
})

test('an iPad that calls itself a Mac is a tablet, and is advised no other browser', () => {
  // The same text as in the table, where no touch points are given; five of them turn the Mac into
  // an iPad.
  expect(readUserAgent(MAC, 5)).toMatchObject({
    isTablet: true,
    isMobile: true,
    isIOS: true,
    isOptimalForDesktop: true,
  })
})
