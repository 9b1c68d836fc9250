/*
 * Feeds made-up browser strings to both readers and compares the fields that they derive, leaving
 * out the constant ones.
 */
import { expect, test } from 'vitest'
import { readBrowserDevice, readContainerDevice } from './readDevice.ts'

// Safari's version comes from `Version/17.4`, not from the 605.1 after its name. With no known
// browser in the user agent, `appName` supplies the name and the version stays `-?`.
test.each([
  [
    'Safari names its version apart',
    'Version/17.4 Safari/605.1',
    '5.0 (Macintosh; Intel Mac OS X)',
    ['OS X', 'Safari', '17.4'],
  ],
  ['a browser on Linux', 'Chrome/126.0 Safari/537.36', '5.0 (X11; Linux x86_64)', ['unix', 'Chrome', '126.0']],
  ['an unknown browser', 'Reader 7', '7', ['unknown os', 'Netscape', '-?']],
])('%s', (_, userAgent, appVersion, [os, browserName, browserVersion]) => {
  const device = readBrowserDevice({ userAgent, appVersion, appName: 'Netscape' })
  expect(device).toMatchObject({ containerType: 'web', machineType: 'desktop', os, browserName, browserVersion })
})

// On iOS the word iPad alone makes a tablet, and the browser is `safari` whatever the user agent
// says.
test.each([
  ['iOS', 'iPad; CPU OS 17', 'tablet', 'safari'],
  ['iOS', 'iPhone', 'mobile-phone', 'safari'],
  ['Android', 'Chrome', 'tablet', 'Chrome'],
  ['Android', 'Chrome mobile', 'mobile-phone', 'Chrome'],
])('%s in %s is a %s', (platform, userAgent, machineType, browserName) => {
  const device = readContainerDevice({ platform, model: 'T1', version: '9', uuid: 'u' }, userAgent)
  expect(device).toMatchObject({ containerType: platform, machineType, browserName, osVersion: '9' })
})
