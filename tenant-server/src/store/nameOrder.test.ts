import { expect, test } from 'vitest'
import { compareNames } from '../http/compareNames.ts'
import { Store } from './Store.ts'

test('the database sorts names as pages do', () => {
  const names = `Øster Ångström Ó’Brien van-der-Berg ßa O'Neil Zimmermann Łukasz Adams Lund Álvarez Işık Osman Jan Smith
    Смирнов Æble Đorđe Vandal Pupil10 Pupil2 Eve`.split(/\s+/)
  const sorted = new Store().all<{ value: string }>(
    'SELECT value FROM json_each(?) ORDER BY name_key(value)',
    JSON.stringify(names),
  )
  expect(sorted.map(({ value }) => value)).toEqual(names.toSorted(compareNames))
})
