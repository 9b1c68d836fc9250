// @vitest-environment jsdom
import type { ClipboardEvent } from 'react'
import { expect, test, vi } from 'vitest'
import { keepSmallSigns } from './keepSmallSigns.ts'

// An undefined result means that the paste was left to the browser: nothing written, the default
// not prevented. In the third case the raised letter stays a plain "e", yet the field is still
// written by hand.
test.each([
  ['<!--StartFragment--><p>E = mc<sup style="color: black">2</sup></p>', 'E = mc²'],
  ['10<span style="vertical-align: super">−3</span> m', '10⁻³ m'],
  ['XIX<sup>e</sup> siècle', 'XIXe siècle'],
  ['<p>plain <b>text</b></p>', undefined],
])('a pasted %s is written as %s', (html, written) => {
  const write = vi.fn()
  // jsdom has no `execCommand` of its own, so the mock is put on the document. Its third argument
  // is the text.
  Object.assign(document, { execCommand: write })
  const preventDefault = vi.fn()
  const event = { clipboardData: { getData: () => html }, preventDefault }
  keepSmallSigns(event as unknown as ClipboardEvent<HTMLInputElement>)
  expect([write.mock.calls[0]?.[2], preventDefault.mock.calls.length]).toEqual([written, written ? 1 : 0])
})
