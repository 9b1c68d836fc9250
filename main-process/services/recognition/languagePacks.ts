/*
 * Finds, lists and installs the model and dictionary with which a locale's handwriting is read.
 * Nothing is remembered here: a pack counts as installed when both its files lie in the locale's
 * folder. An install downloads to a temporary folder, unpacks into a `.part` folder beside the
 * pack, and only then puts that in the pack's place. A locale is checked against the supported
 * ones before it becomes part of a path.
 */
import { join } from 'node:path'
import { FileSystemUtils } from '#common/files/FileSystemUtils.ts'
import { inTurn } from '#common/files/inTurn.ts'
import { openArchive, safeEntries } from '#common/files/openArchive.ts'
import { ServiceFailure } from '#common/files/ServiceFailure.ts'
import { unpackEntry } from '#common/files/unpackEntry.ts'
import { logService } from '#common/LogService.ts'
import { BUILT_IN_LOCALES, SUPPORTED_LOCALES } from '#common/shell/recognition/locales.ts'
import { isThere } from '#host/main/isThere.ts'
import { renamePatiently } from '#host/main/renamePatiently.ts'
import type { Shell } from '../../shell.ts'

/** The paths of a model and of its dictionary. */
export interface ModelFiles {
  model: string
  keys: string
}

const PACK: ModelFiles = { model: 'model.onnx', keys: 'keys.txt' }

/** The files of a locale's pack in the recognition folder, if both are there. */
export async function findPack(folder: string, locale: string): Promise<ModelFiles | undefined> {
  if (!SUPPORTED_LOCALES.includes(locale)) return undefined
  const files = { model: join(folder, locale, PACK.model), keys: join(folder, locale, PACK.keys) }
  return (await isThere(files.model)) && (await isThere(files.keys)) ? files : undefined
}

/** The locales that are read with all their characters. */
export async function listLocales(folder: string): Promise<string[]> {
  const packs = await Promise.all(SUPPORTED_LOCALES.map((locale) => findPack(folder, locale)))
  // `packs` has the order of SUPPORTED_LOCALES, so the same place belongs to the same locale. The
  // set drops a built-in locale that has a pack as well.
  return [...new Set([...BUILT_IN_LOCALES, ...SUPPORTED_LOCALES.filter((_, place) => packs[place])])]
}

/** Downloads a pack. One that is installed already stays until the new one is whole. */
export async function installPack(
  net: Pick<Shell['net'], 'download'>,
  { server, folder, locale }: { server: string; folder: string; locale: string },
  onProgress?: (share: number) => void,
): Promise<{ destinationFolder: string }> {
  if (!server || !SUPPORTED_LOCALES.includes(locale)) throw new Error(`There is no pack for "${locale}"`)
  const download = await FileSystemUtils.createTempDirectory()
  try {
    const archive = join(download, `${locale}.zip`)
    await net.download(`${server}/langscript/${locale}.zip`, archive, onProgress).catch((error) => {
      throw new ServiceFailure('INTERRUPTED', `The pack of ${locale} can't be downloaded`, error)
    })
    // Two installs of one locale would share the `.part` folder and the target, so they take turns
    // by that folder's path.
    await inTurn(join(folder, locale), () => replacePack(archive, folder, locale))
    return { destinationFolder: folder }
  } catch (error) {
    logService.error('Error installing language ', locale, ' to path ', folder, error)
    throw error
  } finally {
    await FileSystemUtils.removeDirectory(download)
  }
}

/** Whatever else the archive holds stays in it. */
async function replacePack(archivePath: string, folder: string, locale: string): Promise<void> {
  const [own, arriving] = [join(folder, locale), join(folder, `${locale}.part`)]
  const archive = await openArchive(archivePath)
  try {
    const entries = await safeEntries(archive, archivePath)
    // What an interrupted install left behind must not get into the new pack.
    await FileSystemUtils.emptyDirectory(arriving)
    for (const name of Object.values(PACK)) {
      // The name must match in full: for "de_DE" that is "de_DE/model.onnx", so an archive made
      // for another locale fails here.
      const entry = entries.find(({ fileName }) => fileName === `${locale}/${name}`)
      if (!entry) throw new Error(`The pack of ${locale} has no ${name}`)
      await unpackEntry(archive, archivePath, entry, join(arriving, name))
    }
    // The old pack goes only now, when both files are unpacked; an error before this line leaves
    // it as it was.
    await FileSystemUtils.removeDirectory(own)
    await renamePatiently(arriving, own)
  } finally {
    archive.close()
    // After the rename nothing is left under this name; after a failure this clears the
    // half-filled folder.
    await FileSystemUtils.removeDirectory(arriving)
  }
}
