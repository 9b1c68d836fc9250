/*
 * Checks which address students are given, and hands in the lookup of the machine's own address,
 * so that no result depends on the network around it.
 */
import { expect, test } from 'vitest'
import { findStudentAddress } from './studentAddress.ts'

test.each([
  ['http://localhost:4100', { publicUrl: 'https://school.example/' }, 'https://school.example', false],
  ['https://orvanta.school.example', {}, 'https://orvanta.school.example', false],
  ['http://localhost:4100', { host: '0.0.0.0' }, 'http://192.168.1.20:4100', false],
  ['http://[::1]:4100', { host: '10.0.0.7' }, 'http://10.0.0.7:4100', false],
  ['http://localhost:4100', {}, 'http://127.0.0.1:4100', true],
])('asked at %s with %o, students are sent to %s', (origin, settings, studentUrl, localOnly) => {
  expect(findStudentAddress(origin, settings, () => '192.168.1.20')).toEqual({ studentUrl, localOnly })
})

test('a computer without a network is reached by nobody else', () => {
  expect(findStudentAddress('http://localhost:4100', { host: '0.0.0.0' }, () => undefined).localOnly).toBe(true)
})
