import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { root } from '../../../scripts/folders.mjs'
import { FOR_TESTS } from '../../../scripts/rooms.mjs'
import { resources } from './index.ts'

/** Routes that no page or shell of ours names, by who comes to them. */
const CALLED_BY_OTHERS = {
  'a browser, at an address that the server has handed out': ['GET /parent/invitation', 'POST /parent/invitation'],
  'a class page that was opened before an update': ['POST /assessmentEngine/getTempUser'],
  "a publisher's own site": ['GET /storeservice/subscription/publicKey'],
}

/** Addresses of pages, which only begin like a route. */
const PAGES = ['/class/tree-s=…', '/help/imports']

const routes = resources.flatMap((rows) => Object.keys(rows))
const paths = routes.map((route) => segmentsOf(route.split(' ')[1]!))
const written = readClientTexts()

// Stories find what services put together from pieces: the server complains of every path that it doesn't know.
test('every request that a client writes out has its route', () => {
  const areas = new Set(paths.map(([area]) => area))
  const requests = written.filter((text) => /^\/[\w…/=-]+$/.test(text) && !PAGES.includes(text))
  const lost = requests.filter((request) => {
    const asked = segmentsOf(request.replace(/^\/fundara/, ''))
    return areas.has(asked[0]) && !paths.some((path) => beginsWith(path, asked))
  })
  expect(lost).toEqual([])
})

test('every route is named by a client, or is known to be called by others', () => {
  const words = new Set(written.flatMap((text) => text.split(/[/…]/)))
  const unnamed = routes.filter((_, index) => paths[index]!.some((word) => !isParameter(word) && !words.has(word)))
  expect(unnamed.sort()).toEqual(Object.values(CALLED_BY_OTHERS).flat().sort())
})

/** The quoted texts of the web application and the shell, without a query, and with "…" for what is filled in. */
function readClientTexts(): string[] {
  const files = ['plugins', 'renderer-process', 'main-process', 'tenant-server/contract'].flatMap((folder) =>
    readdirSync(join(root, folder), { recursive: true, encoding: 'utf8' }).map((name) => join(root, folder, name)),
  )
  const sources = files
    .filter((file) => /\.tsx?$/.test(file) && !FOR_TESTS.test(file.slice(root.length).replaceAll('\\', '/')))
    .map((file) => readFileSync(file, 'utf8').replace(/^(import|\} from) .*/gm, ''))
  const quoted = sources.flatMap((source) => [
    ...(source.match(/'[^'\s]+'/g) ?? []),
    ...(source.replace(/\$\{[^{}]*\}/g, '…').match(/`[^`\s]+`/g) ?? []),
  ])
  return [...new Set(quoted.map((text) => text.slice(1, -1).split('?')[0]!))]
}

/** A service may add the last segments itself. */
function beginsWith(path: string[], asked: string[]): boolean {
  return asked.every((word, index) => {
    const expected = path[index]
    return expected !== undefined && (isParameter(expected) || word.includes('…') || word === expected)
  })
}

function segmentsOf(path: string): string[] {
  return path.split('/').filter(Boolean)
}

function isParameter(segment: string): boolean {
  return segment.startsWith(':')
}
