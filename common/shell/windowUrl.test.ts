/*
 * Checks which address the web application gets and how paths of files become addresses. The
 * in-memory shell supplies language, tenant and folders, and must be set as the application before
 * an address is asked for.
 */
import { expect, test } from 'vitest'
import { MemoryShell } from '#main-process/testing/memoryShell.ts'
import { setApplication } from './application.ts'
import { fileAddress } from './fileAddress.ts'
import { windowUrl } from './windowUrl.ts'

test('the web application comes from the school, from this computer, or from the development server', () => {
  const { app, windows } = new MemoryShell({ locale: 'zh-TW' }).shell
  setApplication({ info: app.info, windows })
  windows.shared.set('tenant', 'https://riverside.example')
  expect(windowUrl.orvantaURL()).toBe('https://riverside.example/orvanta?lang=zh-TW')
  expect(windowUrl.orvantaURL('https://hill.example')).toBe('https://hill.example/orvanta?lang=zh-TW')
  expect(windowUrl.localURL(true)).toBe('file:///app/plugins/orvanta/index.html?lang=zh-TW')
  // The argument alone isn't enough, as the line above shows: the development server is used only
  // when the application's own flag is set too.
  setApplication({ info: { ...app.info, isDevelopment: true }, windows })
  expect(windowUrl.localURL(true)).toBe('http://localhost:3000/?lang=zh-TW')
})

// Left as they are, %, # and ? would be read as an escape, a fragment and a query. A drive follows
// three slashes, while a network share's server takes the host's place.
test.each([
  ['/home/i marin/50% #1?.ovl', 'file:///home/i%20marin/50%25%20%231%3F.ovl'],
  ['C:\\Lessons\\angles.ovl', 'file:///C:/Lessons/angles.ovl'],
  ['\\\\school\\home$\\maya\\a b.webm', 'file://school/home$/maya/a%20b.webm'],
])('%s as an address', (path, address) => {
  expect(fileAddress(path)).toBe(address)
})
