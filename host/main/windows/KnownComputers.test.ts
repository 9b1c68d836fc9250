/*
 * Checks that a file address passes by its computer's name alone.
 */
import { expect, test } from 'vitest'
import { KnownComputers } from './KnownComputers.ts'

test('pages may show files of the computers on which the user keeps or has chosen some', () => {
  // The first two paths name no computer and add nothing; `School` matches `school` because URL
  // lowercases the host.
  const computers = new KnownComputers(['C:\\Users\\maya', '/home/maya', '\\\\School\\home$\\maya'])
  computers.add('\\\\SRV_2\\scans\\leaf.pdf')
  const addresses = [
    'school/home$/maya/a%20b.webm',
    'srv_2/scans/leaf.pdf',
    'stranger/share/a.png',
    'school.example/a.png',
  ]
  expect(addresses.map((address) => computers.has(`file://${address}`))).toEqual([true, true, false, false])
})
