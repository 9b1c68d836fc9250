import { execFileSync, execSync } from 'node:child_process'

const KEY = 'HKCU\\Software\\Microsoft\\Windows\\CurrentVersion\\Explorer\\User Shell Folders'

/** Under these names Windows keeps the places of the user's folders. */
const NAMES = { DESKTOP: 'Desktop', DOCUMENTS: 'Personal', DOWNLOAD: '{374DE290-123F-4565-9164-39C4925E467B}' }

/** In milliseconds. */
const PATIENCE = 5000

let list: string | undefined

/** Where the school or a cloud's program has moved the folder, or where it has always been. */
export function windowsFolder(name: keyof typeof NAMES): string | undefined {
  list ??= readList()
  return placeIn(list, NAMES[name])
}

/** As `reg query` lists it, unless the console couldn't spell it. */
export function placeIn(list: string, name: string, environment: NodeJS.ProcessEnv = process.env): string | undefined {
  const line = list.split(/\r?\n/).find((line) => line.startsWith(`    ${name}    `))
  const place = /^ {4}.+? {4}REG_(?:EXPAND_)?SZ {4}([^\uFFFD]+)$/.exec(line ?? '')?.[1]
  return place?.replace(/%([^%]+)%/g, (whole, variable) => environment[variable] ?? whole)
}

function readList(): string {
  const options = { encoding: 'utf8', windowsHide: true, timeout: PATIENCE } as const
  const ways = [
    // Without the first command, letters beyond English ones would come in the console's old alphabet.
    () => execSync(`chcp 65001 >nul & reg query "${KEY}"`, options),
    // Schools often lock the command prompt, which may then wait for a key.
    () => execFileSync('reg', ['query', KEY], options),
  ]
  for (const ask of ways) {
    try {
      return ask()
    } catch {
      // The next way may be open.
    }
  }
  return ''
}
