/*
 * Turns the ids of pictures into addresses, one by one or throughout a document. Ids of the
 * school's resources are first put to the desktop shell and otherwise become download addresses;
 * ids of the library are looked up in its list. An unknown library picture or theme gives an empty
 * text, which the background functions take as a sign to fall back to blue. A document should pass
 * through `addImageUrls` once, as a second pass would take the addresses for ids.
 */
import { downloadPath } from '#drive/services/fileAddresses.ts'
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { Environment } from '#foundation/rest/Environment.ts'
import { isPlainObject } from '#foundation/utils/isPlainObject.ts'
import { ACTIVITY_LIBRARY } from '../assets/ACTIVITY_LIBRARY.ts'
import type { LearningActivityDocument } from './LearningActivity.ts'
import { findPreviousBackground } from './records.ts'

/**
 * A field is recognised by its name alone, at any depth, so a new field with a resource id has to
 * be added here.
 */
const RESOURCE_FIELDS = ['image', 'customBackground', 'backgroundResourceId']

/** A copy with the address of each picture in the place of its id, however deep that lies. */
export function addImageUrls<Document extends object>(document: Document, base?: string): Document {
  function resolve(value: unknown, field = ''): unknown {
    // Entries lose the field's name, so plain texts in a list stay as they are, while objects in
    // it are searched by their own names.
    if (Array.isArray(value)) return value.map((inner) => resolve(inner))
    if (isPlainObject(value)) {
      return Object.fromEntries(Object.entries(value).map(([name, inner]) => [name, resolve(inner, name)]))
    }
    // Null and the empty text mean no picture and must not become an address.
    if (!value) return value
    if (RESOURCE_FIELDS.includes(field)) return imageUrlFromObjectId(String(value), base)
    return field === 'libraryBackground' ? imageUrlFromActivityObjectId(String(value)) : value
  }
  return resolve(document) as Document
}

export function imageUrlFromObjectId(id: string, base?: string): string {
  // Only null or undefined from the shell leads on to the school's address.
  return askShell('imageUrlFromObjectId', id, base) ?? schoolAddress(id, base)
}

export function thumbUrlFromObjectId(id: string, base?: string): string {
  return askShell('thumbUrlFromObjectId', id, base) ?? `${schoolAddress(id, base)}&resourceFileType=THUMBNAIL`
}

/** For the address of any picture of an activity: that of a small one, which the school has drawn whatever its file holds. */
export function smallAddress(address: string): string {
  // Other addresses, such as those of library pictures, come back unchanged.
  return address.includes(downloadPath('')) ? `${address}&resourceFileType=THUMBNAIL` : address
}

export function imageUrlFromActivityObjectId(libraryId: string): string {
  return libraryAddress(libraryId, 'filename')
}

export function imageThumbnailUrlFromActivityObjectId(libraryId: string): string {
  return libraryAddress(libraryId, 'thumbnail')
}

export function defaultBackgroundFromTheme(theme?: string | null): string {
  return ACTIVITY_LIBRARY.DEFAULT_THEME_THUMBNAILS.find(({ value }) => value === theme)?.filename ?? ''
}

/** The background of an activity of which only the stored fields are known. */
export function getMarketplaceActivityBackgroundUrl(
  theme?: string | null,
  blob?: { themeMode?: string; libraryBackground?: string | null },
  backgroundResourceId?: string | null,
  base = '',
): string {
  const mode = blob?.themeMode ?? 'THEME'
  // A theme may be a former one that is now a library picture, so BEACH gives that picture's
  // thumbnail. It is tried before the theme's own picture, and in the other modes the theme isn't
  // consulted at all.
  const libraryId = mode === 'THEME' ? findPreviousBackground(theme) : mode === 'LIBRARY' && blob?.libraryBackground
  return (
    (libraryId && imageThumbnailUrlFromActivityObjectId(libraryId)) ||
    (mode === 'THEME' && defaultBackgroundFromTheme(theme)) ||
    (mode === 'CUSTOM' && backgroundResourceId && thumbUrlFromObjectId(backgroundResourceId, base)) ||
    defaultBackgroundFromTheme('BLUE')
  )
}

/**
 * Takes a document that has been through `addImageUrls`: the two picture fields are returned as
 * they stand, so an id left there would come out as an address.
 */
export function getActivityBackgroundUrlImageUrlsAlreadyAdded(document: LearningActivityDocument): string {
  const { blob, theme, backgroundResourceId } = document
  const byMode = {
    THEME: defaultBackgroundFromTheme(theme),
    LIBRARY: blob?.libraryBackground,
    CUSTOM: backgroundResourceId,
  }
  // Blue also stands in for a mode that isn't in the table and for a chosen picture that is
  // missing.
  return byMode[blob?.themeMode ?? 'THEME'] || defaultBackgroundFromTheme('BLUE')
}

/** The shell knows the pictures of its open files and of the school, not those of a marketplace. */
function askShell(question: 'imageUrlFromObjectId' | 'thumbUrlFromObjectId', id: string, base?: string) {
  // A `base` names another server, so the shell is passed over even in the desktop app.
  if (base || !DesktopBridge.isDesktopApp()) return undefined
  return DesktopBridge.activityService?.[question](id) as string | undefined
}

function schoolAddress(id: string, base?: string): string {
  // An empty `base` counts as none, and the school's own server is used.
  return (base || Environment.url) + downloadPath(id)
}

function libraryAddress(libraryId: string, file: 'filename' | 'thumbnail'): string {
  const picture = ACTIVITY_LIBRARY.IMAGES.find(({ id }) => id === libraryId)
  return picture ? ACTIVITY_LIBRARY.PATH + picture[file] : ''
}
