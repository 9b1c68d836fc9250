import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import drive from '#strings/en-US/drive.json'
import security from '#strings/en-US/security.json'

const PROJECT = join(import.meta.dirname, '../../..')

/** No person causes these: they tell a programmer that a client is wrong. */
const FOR_PROGRAMMERS = ['error.origin.not.allowed', 'error.analytics.event.unknown', 'error.reference.type.unknown']

/** The form of a sign-in provider finds the text for each of its fields by the end of such a key. */
const OF_PROVIDER_FORM = /^error\.(auth\.provider|tenant\.config\.authentication)\./

test('every key that the server refuses with has a sentence, or is one that screens act on', () => {
  const worded = Object.keys({ ...security.errorCodes, ...drive.uploader.reasons })
  const screens = readSources('plugins', 'renderer-process', 'tenant-server/contract')
  const keys = new Set(readSources('tenant-server/src').match(/(?<=')error\.[\w.]+(?=')/g))
  const silent = [...keys].filter(
    (key) => !worded.includes(key) && !FOR_PROGRAMMERS.includes(key) && !screens.includes(`'${key}'`),
  )
  expect(keys.size).toBeGreaterThan(50)
  expect(silent.filter((key) => !OF_PROVIDER_FORM.test(key))).toEqual([])
})

function readSources(...folders: string[]): string {
  return folders
    .flatMap((folder) => readdirSync(join(PROJECT, folder), { recursive: true, withFileTypes: true }))
    .filter(({ name }) => /(?<!\.test)\.tsx?$/.test(name))
    .map(({ parentPath, name }) => readFileSync(join(parentPath, name), 'utf8'))
    .join('\n')
}
