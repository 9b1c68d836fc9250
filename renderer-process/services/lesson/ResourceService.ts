import { fileAddress } from '#common/shell/fileAddress.ts'
import { i18n } from '#common/shell/i18n.ts'
import {
  DOCUMENT_EXTENSION,
  extensionOf,
  type LocalFile,
  PICTURE_EXTENSIONS,
  VIDEO_EXTENSIONS,
} from '#common/shell/localFiles.ts'
import { LARGEST_PICTURE } from '#foundation/richText/pictureData.ts'
import type { Size } from '#host/types.ts'
import { joinPath } from '../../utils/fileName.ts'
import { toBase64 } from '../../utils/toBase64.ts'
import { pdfExportService } from '../converters/pdfExportService.ts'
import { openEntity } from '../openEntity.ts'

export interface DocumentPictures {
  /** Of the document. Not all of them may have been drawn. */
  pageCount: number
  filePaths: string[]
  thumbnailPaths: string[]
}

/** The others are drawn when somebody turns to them: a PDF file of a kilobyte can have a million. */
const MOST_DRAWN = 50

export class EndlessPicture extends Error {}

const BOXES = { image: 200, document: 800 }
/** A film that the browser can't play doesn't always say so. */
const VIDEO_PATIENCE = 10_000

const COMPONENT_TYPES = new Map([
  ...PICTURE_EXTENSIONS.map((extension) => [extension, 'image'] as const),
  ...['.mp3', ...VIDEO_EXTENSIONS].map((extension) => [extension, 'video'] as const),
  [DOCUMENT_EXTENSION, 'document'],
])

/** The files that a card can show. */
export const COMPONENT_EXTENSIONS = [...COMPONENT_TYPES.keys()]

/** Tells what a local file is, and draws its thumbnails. */
export const ResourceService = {
  getResourceProperties(file: LocalFile) {
    const extension = extensionOf(file).toLowerCase()
    return {
      componentType: getComponentType(extension),
      contentType: getContentType(extension),
      resourceType: 'widget',
      extension,
    }
  },

  /** The output folder is a resource's, in a working copy. */
  async generateThumbnailImage(source: string, folder: string, baseName: string): Promise<string | DocumentPictures> {
    const extension = extensionOf(source).toLowerCase()
    if (extension === DOCUMENT_EXTENSION) return drawDocument(source, joinPath(folder, baseName), baseName)
    if (VIDEO_EXTENSIONS.includes(extension)) return drawFirstFrame(source, joinPath(folder, `${baseName}.png`))
    if (!PICTURE_EXTENSIONS.includes(extension) || extension === '.bmp') return Promise.reject('not supported')
    return resizeImage(source, joinPath(folder, `${baseName}${extension}.png`), 'image')
  },
}

export const getContentType = (extension: string): string => extension.replace('.', '').toLowerCase()

export const getComponentType = (extension: string): string => COMPONENT_TYPES.get(extension.toLowerCase()) ?? ''

/** A picture that is smaller than the square box keeps its size. */
export function fitIntoBox({ width, height }: Size, box: number): Size {
  const longer = Math.max(width, height)
  const scaled = (side: number) => (longer < box ? side : Math.max(1, Math.floor((box * side) / longer)))
  return { width: scaled(width), height: scaled(height) }
}

export function getImageDimensions(path: string): Promise<Size & { image: HTMLImageElement }> {
  return new Promise((resolve, reject) => {
    const image = new Image()
    image.onload = () => resolve({ width: image.naturalWidth, height: image.naturalHeight, image })
    image.onerror = reject
    image.src = fileAddress(path)
  })
}

export async function resizeImage(source: string, target: string, kind: keyof typeof BOXES): Promise<string> {
  const { image, ...size } = await getImageDimensions(source)
  if (size.width * size.height > LARGEST_PICTURE)
    throw new EndlessPicture(i18n.components.panels.Apps.fileErrors.damaged)
  return writeCanvasToFile(target, draw(image, fitIntoBox(size, BOXES[kind])))
}

export async function writeCanvasToFile(path: string, canvas: HTMLCanvasElement): Promise<string> {
  const picture = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/png'))
  if (!picture) return Promise.reject('Bad data from writeCanvasToFile()')
  await openEntity.writeResourcePicture(path, await toBase64(picture))
  return path
}

/** Resolves once the first frame is there, or none is to be expected: a sound has none, and a damaged film may show none. */
export function onVideoLoad(path: string): Promise<HTMLVideoElement> {
  return new Promise((resolve, reject) => {
    const video = Object.assign(document.createElement('video'), { muted: true, preload: 'auto', onerror: reject })
    video.onloadedmetadata = () => video.videoWidth || resolve(video)
    // No other event tells that there is a frame to draw: on a busy computer it can come long after the data.
    video.requestVideoFrameCallback(() => resolve(video))
    video.src = fileAddress(path)
    setTimeout(resolve, VIDEO_PATIENCE, video)
  })
}

async function drawFirstFrame(source: string, target: string): Promise<string> {
  const video = await onVideoLoad(source)
  try {
    return await writeCanvasToFile(target, draw(video, { width: video.videoWidth, height: video.videoHeight }))
  } finally {
    // On Windows a file that is held open can't be removed.
    video.removeAttribute('src')
    video.load()
  }
}

async function drawDocument(source: string, folder: string, baseName: string): Promise<DocumentPictures> {
  let pageCount = 0
  const take = async (canvas: HTMLCanvasElement, page: number) => {
    const thumbnail = draw(canvas, fitIntoBox(canvas, BOXES.document))
    return {
      file: await writeCanvasToFile(joinPath(folder, `${baseName}_${page}.png`), canvas),
      thumbnail: await writeCanvasToFile(joinPath(folder, `${baseName}_thumb_${page}.png`), thumbnail),
    }
  }
  const onProgress = (_page?: number, count = 0) => {
    pageCount = count
  }
  const pages = await pdfExportService.drawPages(fileAddress(source), take, { most: MOST_DRAWN, onProgress })
  return {
    pageCount,
    filePaths: pages.map(({ file }) => file),
    thumbnailPaths: pages.map(({ thumbnail }) => thumbnail),
  }
}

function draw(picture: CanvasImageSource, { width, height }: Size): HTMLCanvasElement {
  const canvas = Object.assign(document.createElement('canvas'), { width, height })
  Object.assign(canvas.getContext('2d')!, { imageSmoothingQuality: 'high' }).drawImage(picture, 0, 0, width, height)
  return canvas
}
