import { COMPONENT_TYPES, OBJECT_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { build } from '#foundation/records/Schema.ts'
import { type ComponentType, flattenTypes, objectTypesOf } from './componentTypes.ts'

/** The most megabytes of one upload. */
export const maxUploadSizeMB = 100

const OFFICE = 'application/vnd.openxmlformats-officedocument'

/** For each object type that is a file: its extensions, then its media types. */
const FILES: Record<string, [extensions: string, mediaTypes?: string]> = {
  // Pictures of the web are mostly WebP, which browsers show like any other.
  PNG: ['png webp', 'image/png image/webp'],
  // Windows ends pictures that browsers save in "jfif".
  JPG: ['jpg jpeg jfif', 'image/jpeg'],
  JPEG: ['jpeg jpg', 'image/jpeg'],
  GIF: ['gif', 'image/gif'],
  ANIMATEDGIF: ['gif', 'image/gif'],
  BMP: ['bmp', 'image/bmp'],
  SVG: ['svg', 'image/svg+xml'],
  MP3: ['mp3', 'audio/mpeg audio/mp3'],
  WAV: ['wav', 'audio/wav audio/x-wav'],
  OGG: ['ogg', 'audio/ogg'],
  M4A: ['m4a', 'audio/mp4 audio/x-m4a'],
  MP4: ['mp4', 'video/mp4'],
  WEBM: ['webm', 'video/webm'],
  AVI: ['avi', 'video/x-msvideo video/vnd.avi'],
  MOV: ['mov', 'video/quicktime'],
  FLV: ['flv', 'video/x-flv'],
  SWF: ['swf', 'application/x-shockwave-flash'],
  PDF: ['pdf', 'application/pdf'],
  DOC: ['doc', 'application/msword'],
  DOCX: ['docx', `${OFFICE}.wordprocessingml.document`],
  TXT: ['txt', 'text/plain'],
  RTF: ['rtf', 'application/rtf text/rtf'],
  PPT: ['ppt', 'application/vnd.ms-powerpoint'],
  PPTX: ['pptx', `${OFFICE}.presentationml.presentation`],
  XLS: ['xls', 'application/vnd.ms-excel'],
  XLSX: ['xlsx', `${OFFICE}.spreadsheetml.sheet`],
  CSV: ['csv', 'text/csv'],
  FLIPCHART: ['flipchart flp'],
  SMART_NOTEBOOK: ['notebook'],
}

type Types = readonly (string | readonly string[])[] | string

const wordsOf = (types: Types, column: 0 | 1) => [
  ...new Set(flattenTypes(types).flatMap((type) => FILES[type.toUpperCase()]?.[column]?.split(' ') ?? [])),
]

/** The drive's tables as the newer screens read them: each kind of item as a list of its object types. */
export const ResourceConstants = {
  COMPONENT_TYPES: Object.fromEntries(
    (Object.keys(COMPONENT_TYPES) as ComponentType[]).map((kind) => [kind, objectTypesOf(kind)]),
  ) as Record<ComponentType, string[]>,
  OBJECT_TYPES: { ...OBJECT_TYPES, ACTIVITY: OBJECT_TYPES.LEARNINGACTIVITY },

  fileToObjectType(fileName: string): string {
    const extension = /\.(\w+)$/.exec(fileName)?.[1]?.toLowerCase() ?? ''
    const named = extension.toUpperCase()
    const holder = Object.keys(FILES).find((type) => wordsOf(type, 0).includes(extension))
    return Object.hasOwn(FILES, named) ? named : (holder ?? OBJECT_TYPES.UNKNOWN)
  },

  /** Accepts the media type or the name of a file of these object types. */
  toUploadableRegex(types: Types): RegExp {
    const mediaTypes = wordsOf(types, 1).map((type) => `^${type.replace(/[.+]/g, '\\$&')}$`)
    const names = wordsOf(types, 0).map((extension) => `\\.${extension}$`)
    return new RegExp([...mediaTypes, ...names].join('|') || '(?!)', 'i')
  },

  /** With their dots, as a file input's `accept` wants them. */
  toFileExtentions: (types: Types): string[] => wordsOf(types, 0).map((extension) => `.${extension}`),
}

/** A result of the web search. */
export const WebItemSchema = build({
  id: String,
  title: String,
  description: String,
  url: String,
  thumbNailUrl: String,
  objectType: String,
  source: String,
})
