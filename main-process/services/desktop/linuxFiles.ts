import { join } from 'node:path'
import { ENTITY_EXTENSIONS } from '#common/entities/RESOURCE_TYPES.ts'

export interface Program {
  /** The program and the script that it runs. */
  command: string[]
  /** What the shell was told by its first start. */
  environment: Record<string, string>
  icon: string
}

const kinds = Object.entries(ENTITY_EXTENSIONS).map(([kind, ending]) => ({
  type: `application/x-orvanta-${kind}`,
  name: `Orvanta ${kind}`,
  ending,
}))

/**
 * The files by which a Linux desktop knows the program and its kinds of files, below the user's own data folder. Their
 * low weight leaves an ending to a program that has it already. Activities share theirs with virtual machines, which are
 * no zip files: by that, desktops tell the two apart.
 */
export function linuxFiles({ command, environment, icon }: Program): Record<string, string> {
  const settings = Object.entries(environment).map(([name, value]) => `${name}=${value}`)
  const words = ['env', ...settings, ...command].map(quote).join(' ')
  return {
    [join('applications', 'orvanta.desktop')]: `[Desktop Entry]
Type=Application
Name=Orvanta
Exec=${words} %f
Icon=${icon}
Categories=Education;
MimeType=${kinds.map(({ type }) => `${type};`).join('')}
StartupWMClass=Orvanta
`,
    [join('mime', 'packages', 'orvanta.xml')]: `<?xml version="1.0" encoding="UTF-8"?>
<mime-info xmlns="http://www.freedesktop.org/standards/shared-mime-info">
${kinds
  .map(
    ({ type, name, ending }) =>
      `  <mime-type type="${type}"><comment>${name}</comment><sub-class-of type="application/zip"/><glob weight="40" pattern="*.${ending}"/></mime-type>`,
  )
  .join('\n')}
</mime-info>
`,
  }
}

/**
 * The list by which desktops find the program for a kind of file, with ours in it. It is `update-desktop-database` that
 * writes it, and not every desktop has that.
 */
export function listInCache(cache: string): string {
  if (cache.includes('orvanta.desktop')) return cache
  return `${cache || '[MIME Cache]\n'}${kinds.map(({ type }) => `${type}=orvanta.desktop;\n`).join('')}`
}

/** One word of a command line, as desktop entries write it. */
function quote(word: string): string {
  const escaped = word.replace(/["`$\\]/g, (sign) => `\\${sign}`).replace(/%/g, '%%')
  // Backslashes count twice: for the entry's text, and for the command line in it.
  return `"${escaped.replace(/\\/g, '\\\\')}"`
}
