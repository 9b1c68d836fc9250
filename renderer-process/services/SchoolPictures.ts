import { Turns } from '#host/Turns.ts'

/** The school's pictures as data addresses, for pages from files, which can't load them. Each is read once, one after the other. */
export class SchoolPictures {
  private readonly known = new Map<string, Promise<string>>()
  private readonly turns = new Turns()
  private readonly readPicture: (address: string) => Promise<string>

  constructor(readPicture: (address: string) => Promise<string>) {
    this.readPicture = readPicture
  }

  read(address: string): Promise<string> {
    const known = this.known.get(address)
    if (known) return known
    const reading = this.turns.take(() => this.readPicture(address))
    this.known.set(address, reading)
    reading.catch(() => this.known.delete(address))
    return reading
  }
}
