/*
 * Checks over in-memory pipes that a text above `LONGEST_TEXT` is rejected before a byte of it is
 * written.
 */
import { PassThrough } from 'node:stream'
import { expect, test } from 'vitest'
import { DevTools } from './DevTools.ts'

test('a text that would end the browser is refused, and those after it still come', async () => {
  const output = new PassThrough()
  const { browser } = new DevTools(output, new PassThrough())
  const expression = 'x'.repeat(101_000_000)
  await expect(browser.send('Runtime.evaluate', { expression })).rejects.toThrow('too long')
  void browser.send('Browser.getVersion')
  // The refused call has used up id 1, so the output starts with
  // `{"id":2,"method":"Browser.getVersion"`. A brace before that name would betray an earlier
  // text.
  expect(`${output.read()}`).toMatch(/^\{[^{]*Browser.getVersion/)
})
