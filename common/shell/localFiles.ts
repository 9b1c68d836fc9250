/** A picture that lies in no file, such as a pasted one. */
export interface InMemoryImage {
  /** Its bytes in base64. */
  data: string
  /** Such as "image/png". */
  type: string
}

/** A path on this computer, or a picture in memory. */
export type LocalFile = string | InMemoryImage

export const PICTURE_EXTENSIONS = ['.png', '.gif', '.jpg', '.jpeg', '.bmp']
export const VIDEO_EXTENSIONS = ['.mp4', '.avi', '.webm']
export const SOUND_EXTENSIONS = ['.mp3', '.wav', '.ogg', '.m4a']
export const DOCUMENT_EXTENSION = '.pdf'

/** All that a working copy takes as a resource. */
export const MEDIA_EXTENSIONS = [...PICTURE_EXTENSIONS, ...VIDEO_EXTENSIONS, ...SOUND_EXTENSIONS, DOCUMENT_EXTENSION]

/** With its dot and in the letters that it was written in; empty without one. */
export function extensionOf(file: LocalFile): string {
  return typeof file === 'string' ? (/\.[^./\\]+$/.exec(file)?.[0] ?? '') : file.type.replace('image/', '.')
}

/** The picture of a data address, which may stand in a style's "url(…)". */
export function readDataAddress(address: string): InMemoryImage {
  const [head, type] = /^(?:url\()?data:([^;,]+);base64,/.exec(address) ?? []
  if (!head || !type) throw new Error('This is no data address')
  return { type, data: address.slice(head.length, address.endsWith(')') ? -1 : undefined) }
}
