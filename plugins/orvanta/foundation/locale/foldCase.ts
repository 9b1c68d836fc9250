import { cutTowers } from '../richText/cutTowers.ts'

/** The same for texts that differ only in case, with the capitals of any language's keyboard. Accents count. */
export function foldCase(text: string): string {
  // By way of the capitals "ς" meets "σ", "ß" meets "ss" and "ı" meets "i"; the Turkish "İ" leaves a dot too many.
  return cutTowers(text).toLowerCase().toUpperCase().normalize('NFD').replaceAll('I\u0307', 'I').normalize()
}
