/*
 * Sorts the same names twice, by name_key in SQLite and by compareNames in JavaScript, and expects
 * one order for each language. The lists mix letters, accents and scripts on which alphabets
 * differ: Swedish, for one, has Å, Ä and Ö after Z.
 */
import { expect, test } from 'vitest'
import { compareNames } from '../http/compareNames.ts'
import { readerLanguage } from './readerLanguage.ts'
import { Store } from './Store.ts'

test.each([
  [
    undefined,
    `Øster Ångström Ó’Brien van-der-Berg ßa O'Neil Zimmermann Łukasz Adams Lund Álvarez Işık Osman Jan Smith
      Смирнов Æble Đorđe Vandal Pupil10 Pupil2 Eve`,
  ],
  ['ar', 'هدى أمير باسم آدم يوسف Zoe'],
  ['cs', 'Chalupa Cihla Čáp Hora Ivan Cyril Řehoř Rys Sova'],
  ['da', 'Aagaard Ærø Østergaard Zimmer Abel Ågren'],
  ['es', 'Ñandú Nube Nzara Oso'],
  ['hu', 'Csaba Cukor Cymbal Gyula Guzmán Szabó Sugár Süle'],
  ['ja', 'やまだ かわ 山川 川口 がく'],
  ['pl', 'Ćwiczenia Cyrk Łuk Lyra Luty Żaba Źrebak Zorro Sówka7 Sówka12'],
  ['ru', 'Йод Искра Яма Ёлка Ева Zoe Анна'],
  ['sv-SE', 'Åberg Ärlig Österberg Zimmer Andersson'],
  ['th', 'เกม ขา แมว กา กบ ปี ปู ไก่'],
  ['tr', 'Işık İncir Jale Hasan Çanta Cuma Şeker Su'],
  ['vi', 'Đặng Dũng Ân Ăn An Ơn Ôn On'],
  ['zh-CN', '李 张 陈 王 Anna'],
])('the database sorts names as pages in %s do', (language, list) => {
  const names = list.split(/\s+/)
  // Both sorts stay inside this call, as name_key asks for the reader's language whenever SQL
  // calls it, not when the store is opened.
  readerLanguage.run(language, () => {
    const sorted = new Store().values<string>(
      'SELECT value FROM json_each(?) ORDER BY name_key(value)',
      JSON.stringify(names),
    )
    expect(sorted).toEqual(names.toSorted(compareNames))
  })
})
