import { basename } from 'node:path'

/** What Windows keeps for its devices. */
export const reservedNames = /^(con|prn|aux|nul|com\d|lpt\d)(\.|$)/i
/** File systems take 255 bytes; a number may have to follow, or the mark of an unfinished file. */
const longest = 240

/** The name alone, whatever path the server puts before it, in a form that every file system takes. */
export function safeName(suggested: string): string {
  const name = basename(suggested.replaceAll('\\', '/'))
    // biome-ignore lint/suspicious/noControlCharactersInRegex: these are what file systems refuse
    .replace(/[<>:"|?*\u0000-\u001f]/g, '-')
    .replace(/[. ]+$/, '')
  if (!name) return 'download'
  const ending = /\.\w{1,10}$/.exec(name)?.[0] ?? ''
  const stem = shortened(name.slice(0, name.length - ending.length), longest - ending.length)
  return (reservedNames.test(name) ? '-' : '') + stem + ending
}

/** As much of the name as fits into so many bytes, for letters of some scripts take three. */
export function shortened(name: string, bytes: number): string {
  const letters = [...name.slice(0, bytes)]
  while (Buffer.byteLength(letters.join('')) > bytes) letters.pop()
  return letters.join('')
}
