import { ENTITY_EXTENSIONS } from '#common/entities/RESOURCE_TYPES.ts'

const classes = 'HKCU\\Software\\Classes'

/** What the user's own part of the Windows registry says of the program's files: keys with their main value. */
export function windowsKeys(command: string[]): Array<{ key: string; value: string; isShared?: boolean }> {
  const words = [...command, '%1'].map((word) => `"${word}"`).join(' ')
  return Object.entries(ENTITY_EXTENSIONS).flatMap(([kind, ending]) => [
    { key: `${classes}\\Orvanta.${kind}`, value: `Orvanta ${kind}` },
    { key: `${classes}\\Orvanta.${kind}\\shell\\open\\command`, value: words },
    // Another program may have the ending already.
    { key: `${classes}\\.${ending}`, value: `Orvanta.${kind}`, isShared: true },
  ])
}
