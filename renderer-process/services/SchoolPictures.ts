import { logService } from '#common/LogService.ts'
import { downloadPath, thumbnailPath } from '#drive/services/fileAddresses.ts'
import { Turns } from '#host/Turns.ts'

/** Pictures on their way. Main holds each several times meanwhile. */
const AT_ONCE = 4
/**
 * Characters of one answer's pictures, and of all that the page has read. Beyond them pictures come small, which photos from
 * phones are in any case.
 */
const MOST_WHOLE = { ofAnswer: 20_000_000, ofPage: 150_000_000 }
const FILES = new URL(downloadPath(), 'http://school').pathname

/**
 * The school's pictures as data addresses, for pages from files, which can't load them. Each is read once, however often a class
 * has it in its drawings, and all of these share its text.
 */
export class SchoolPictures {
  private readonly known = new Map<string, Promise<string>>()
  private readonly turns = new Turns()
  private readonly readPicture: (address: string) => Promise<string>
  private asked = 0
  private length = 0

  constructor(readPicture: (address: string) => Promise<string>) {
    this.readPicture = readPicture
  }

  /** Those of one answer, by their paths. One that can't be read is missing. */
  async readAll(tenant: string, paths: Iterable<string>): Promise<Map<string, string>> {
    const pictures = new Map<string, string>()
    let length = 0
    for (const path of new Set(paths)) {
      try {
        const { whole, small } = findAddresses(path)
        const known = this.known.get(tenant + whole)
        const picture = await (known ?? this.read(tenant, whole, length > MOST_WHOLE.ofAnswer, small))
        pictures.set(path, picture)
        if (!known) length += picture.length
      } catch (error) {
        logService.warn('SchoolPictures -> readAll', error)
      }
    }
    return pictures
  }

  private read(tenant: string, whole: string, isTooMuch: boolean, small?: string): Promise<string> {
    const reading = this.turns.take(
      async () => {
        const address = isTooMuch || this.length > MOST_WHOLE.ofPage ? small : whole
        if (!address) throw new Error(`${whole} would be too much`)
        const picture = await this.readPicture(tenant + address)
        this.length += picture.length
        return picture
      },
      String(this.asked++ % AT_ONCE),
    )
    this.known.set(tenant + whole, reading)
    reading.catch(() => this.known.delete(tenant + whole))
    return reading
  }
}

/** A file has one address here, as a script can give it any number of them. */
function findAddresses(path: string): { whole: string; small?: string } {
  const { pathname, search, searchParams } = new URL(path, 'http://school')
  const id = searchParams.get('resourceId')
  if (!id || pathname !== FILES) return { whole: pathname + search }
  const small = thumbnailPath(id)
  return { whole: searchParams.has('resourceFileType') ? small : downloadPath(id), small }
}
