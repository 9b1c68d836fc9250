/*
 * Hands checkBundleSize made-up bundler output and reads the sizes back from the lines it prints.
 * The code is really compressed, so the tests compare rounded numbers.
 */
import { randomBytes } from 'node:crypto'
import { expect, test } from 'vitest'
import { checkBundleSize } from './bundle-size.mjs'

type Output = Parameters<typeof checkBundleSize>[0]

function chunk(fileName: string, kilobytes: number, more: object = {}): Output[number] {
  // Random bytes written in base 64 compress to about their own number.
  const code = randomBytes(kilobytes * 1000).toString('base64')
  return { type: 'chunk', fileName, code, imports: [], moduleIds: [], ...more } as never
}

function sizes(...output: Output[number][]): number[] {
  const told: string[] = []
  checkBundleSize(output as unknown as Output, (text) => told.push(text))
  // Compressed random text is slightly larger than its bytes, so sizes are rounded to tens: a
  // printed 71.3 counts as 70.
  return told.map((text) => Math.round(Number(/([\d.]+) kB/.exec(text)?.[1]) / 10) * 10)
}

test('what is imported at once counts, what waits for another page does not', () => {
  const entry = chunk('main.js', 20, { isEntry: true, imports: ['react.js'] })
  const routes = chunk('routes.js', 30, { moduleIds: ['/plugins/orvanta/routes.tsx'] })
  const home = chunk('home.js', 40, { imports: ['react.js'], moduleIds: ['/marketplace/home/Homepage.tsx'] })
  const rest = [chunk('react.js', 50), chunk('chat.js', 60), chunk('drive.js', 70)]
  // The entry's 20 and its import's 50 make 70. Routes and home add 30 and 40, react isn't counted
  // twice, and chat and drive stay out.
  expect(sizes(entry, routes, home, ...rest)).toEqual([70, 140])
})

test('an entry above its bound fails', () => {
  expect(() => sizes(chunk('main.js', 130, { isEntry: true }))).toThrow('at most 120 kB')
})
