// @vitest-environment jsdom
import { expect, test } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { root } from '#strings/root.ts'
import { nameSessions } from './EarlierClasses.tsx'

// The fallback 'Open Class' is read from `lang` when sessions are named, so the texts must be
// there first.
Object.assign(lang, root)

test('two sessions of one class on one day are told apart by their time', () => {
  // Months count from zero, so 4 is May: `at(11)` is 5/8/2026 11:00 AM in local time.
  const at = (hour: number) => new Date(2026, 4, 8, hour).getTime()
  expect(
    nameSessions([
      { className: null, startedAt: at(11) },
      { className: 'Maths 5B', startedAt: at(10) },
      { className: null, startedAt: at(9) },
    ]),
  ).toEqual(['Open Class, 5/8/2026 11:00 AM', 'Maths 5B, 5/8/2026', 'Open Class, 5/8/2026 9:00 AM'])
})
