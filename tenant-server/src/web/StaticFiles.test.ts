/*
 * Requests a script by its own name and through a symbolic link, and expects three requests to
 * cause a single gzip call.
 */
import { mkdirSync, symlinkSync, writeFileSync } from 'node:fs'
import { syncBuiltinESMExports } from 'node:module'
import { join } from 'node:path'
import zlib from 'node:zlib'
import { expect, onTestFinished, test, vi } from 'vitest'
import { startTestServer, temporaryFolder } from '../testServer.ts'

test('a file is compressed once, by however many names the disk finds it', async () => {
  const webFolder = temporaryFolder()
  mkdirSync(join(webFolder, 'assets'))
  // 15 characters, 4000 times: the 60,000 expected below.
  writeFileSync(join(webFolder, 'assets', 'index.js'), 'let lesson = 1\n'.repeat(4000))
  // As a disk does on which capitals make no other name.
  symlinkSync('index.js', join(webFolder, 'assets', 'spelling.js'))
  const compress = vi.spyOn(zlib, 'gzip')
  // Named imports of a built-in module see the spy, and later its removal, only after this sync.
  syncBuiltinESMExports()
  onTestFinished(() => {
    compress.mockRestore()
    syncBuiltinESMExports()
  })
  const { url } = await startTestServer({ webFolder })
  for (const name of ['index', 'spelling', 'index']) {
    const answer = await fetch(`${url}/orvanta/assets/${name}.js`, { headers: { 'Accept-Encoding': 'gzip' } })
    expect(await answer.text()).toHaveLength(60_000)
  }
  expect(compress).toHaveBeenCalledTimes(1)
})
