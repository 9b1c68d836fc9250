import { expect, test } from 'vitest'
import { isMediaAddress, mayLoadByItself } from './addresses.ts'

test.each([
  'https://example.org/a.png',
  '/fundara/resource/downloadResourceFile?resourceId=7',
  '/fundara/feed/avatar/7?size=S',
  'images/fundara.png',
  'data:image/png;base64,//8=',
  'file:///C:/lessons/a.png',
])('a page may show %s', (address) => {
  expect([isMediaAddress(address), mayLoadByItself(address)]).toEqual([true, true])
})

test.each([
  '//spy/share/a.png',
  '\\\\spy\\share\\a.png',
  '/\n/spy/a.png',
  'file://spy/share/a.png',
  'file:////spy/share/a.png',
  'FILE:\\\\spy\\a.png',
  '/fundara/drive/google/logout',
  'fundara/resource/../login/logout',
  'https://school.example/fundara/drive/google/logout?a=/fundara/resource/',
])('no page asks for %s by itself', (address) => {
  expect([isMediaAddress(address), mayLoadByItself(address)]).toEqual([false, false])
})
