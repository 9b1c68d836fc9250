// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { toBase64 } from './toBase64.ts'

// The second type holds a comma itself, so cutting at the first one would spoil the content.
test.each(['image/png', 'video/webm;codecs=avc1.42e01f,opus'])('the content of %s travels whole', async (type) => {
  expect(atob(await toBase64(new Blob(['a film'], { type })))).toBe('a film')
})
