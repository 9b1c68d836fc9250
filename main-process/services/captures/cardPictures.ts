import { readFile, realpath } from 'node:fs/promises'
import { extname, sep } from 'node:path'
import { fileURLToPath } from 'node:url'
import { ENTITY_FOLDERS } from '#common/entities/ENTITY_FILES.ts'
import { pathInside } from '#common/entities/entityNames.ts'
import type { EntityKind } from '#common/entities/RESOURCE_TYPES.ts'
import type { Shell } from '../../shell.ts'
import { getExtractedEntityContainer } from '../entities/entityPaths.ts'

const TYPES = new Map([
  ['.png', 'image/png'],
  ['.jpg', 'image/jpeg'],
  ['.jpeg', 'image/jpeg'],
  ['.gif', 'image/gif'],
  ['.webp', 'image/webp'],
  ['.bmp', 'image/bmp'],
  ['.svg', 'image/svg+xml'],
])

/** The pictures of this computer that a card may take along to students. */
export interface CardPictureService {
  /** The data address of a file address. */
  read(address: string): Promise<string>
}

export function serveCardPictures({ services }: Pick<Shell, 'services'>, capturesFolder: string): void {
  const kinds = Object.keys(ENTITY_FOLDERS) as EntityKind[]
  services.provide<CardPictureService>('card-pictures', ['shell'], () => ({
    read: (address) => readCardPicture(address, [capturesFolder, ...kinds.map(getExtractedEntityContainer)]),
  }))
}

/** A lesson from anywhere may name any file of the teacher's: only pictures inside these folders are given. */
export async function readCardPicture(address: string, folders: readonly string[]): Promise<string> {
  const named = fileURLToPath(address)
  // Windows logs in at another computer as soon as one of its files is looked for.
  const folder = folders.find((one) => pathInside(one, named))
  const [path = '', place = ''] = folder ? await Promise.all([named, folder].map((one) => realpath(one))) : []
  const type = TYPES.get(extname(path).toLowerCase())
  if (!type || !path.startsWith(place + sep)) {
    throw new Error('A card names a file that is no picture of a lesson or of the captures')
  }
  return `data:${type};base64,${await readFile(path, 'base64')}`
}
