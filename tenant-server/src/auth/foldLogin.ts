import { cutTowers } from '#foundation/richText/cutTowers.ts'

/** A user name as it is compared: in one form of Unicode, and without case in any script. */
export function foldLogin(login: string): string {
  // By way of capitals ß becomes ss. A Turkish keyboard has other capitals of i than an English one.
  return cutTowers(login).normalize('NFKC').toUpperCase().toLowerCase().replaceAll('i\u0307', 'i').normalize()
}
