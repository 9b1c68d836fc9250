/**
 * The other computers whose files pages may show: those that keep folders of the user, and those from which the user has
 * given a file. Windows logs in at any that an address names, and a lesson from anywhere may name a stranger's.
 */
export class KnownComputers {
  private readonly names = new Set<string>()

  constructor(folders: string[]) {
    for (const folder of folders) this.add(folder)
  }

  /** Takes the computer of a path such as `\\school\home$\maya`. */
  add(path: string): void {
    const [, name] = /^[\\/]{2}([^\\/]+)/.exec(path) ?? []
    const host = name && hostOf(`file://${name}/`)
    if (host) this.names.add(host)
  }

  has(address: string): boolean {
    return this.names.has(hostOf(address))
  }
}

const hostOf = (address: string) => (URL.canParse(address) ? new URL(address).host : '')
