import { expect, test } from 'vitest'
import { DailyAllowance } from './DailyAllowance.ts'

test('a student sends a gigabyte a day, whatever others send, and anew the next day', () => {
  const allowance = new DailyAllowance()
  const film = 100 * 1024 ** 2
  const hour = 60 * 60_000
  const sendFilm = (student: string, hours: number) => () => allowance.spend(student, film, hours * hour)
  for (let hours = 0; hours < 10; hours++) sendFilm('kim', hours)()
  expect(sendFilm('kim', 23)).toThrow('error.too.much.sent')
  expect(sendFilm('lee', 23)).not.toThrow()
  // A short text still finds its way.
  expect(() => allowance.spend('kim', 500, 23 * hour)).not.toThrow()
  expect(sendFilm('kim', 24)).not.toThrow()
})
